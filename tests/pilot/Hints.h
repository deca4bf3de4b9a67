#pragma once

#include "core/math/Vector2d.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace pilot {

// What the Lua files in hints/ tell the pilot about one sub-level; gamedata/levels/README.md lists it.
struct Hints {
    struct Goal {
        BGUI::Vector2d point;
        bool isForFinger = false; // the finger goes there, whatever lies between
    };

    // Runs all files in the game's Lua state. Errors are logged.
    static void loadAll();

    explicit Hints(const std::string& subLevel);

    // Asks the sub-level's function `steer`. Returns nothing if the pilot is to decide.
    std::optional<Goal> steer(int player) const;

    std::string subLevel;
    std::set<std::string> ignore, prefer, fear, dare; // names of definitions
    std::vector<BGUI::Vector2d> route;
    bool loop = false;
};

}
