#pragma once

#include "profile/LevelKey.h"
#include "support/Play.h"

#include <functional>
#include <set>
#include <string>
#include <vector>

namespace pilot {

struct Trial {
    std::string level;
    int players = 1;
    int difficulty = 1;
    unsigned seed = 1;
    int control = Options::touch; // a control method of the options
    std::string resumeIn; // a sub-level, as if the game had been saved there; empty for the start
};

struct Outcome {
    struct Part { // one sub-level
        std::string name;
        double seconds = 0;
        std::vector<BGUI::Vector2d> track; // of the first player
    };

    bool isWon() const { return fault.empty(); }

    std::string fault; // why the level was not won, or what went wrong on the way
    double seconds = 0;
    int meals = 0;
    int bites = 0; // that the players took
    std::vector<Part> parts;
    std::set<std::string> strays; // kinds of which a placed creature left the level
};

// Starts the level and lets pilots play it to its end, or until it has clearly taken too long.
// `afterUpdate` may look at the game and draw it; `beforeUpdate` runs when the pilots have steered.
Outcome playThrough(support::Play& game, const Trial& trial,
                    const std::function<void()>& afterUpdate = {},
                    const std::function<void()>& beforeUpdate = {});

// The same for a level that is running already. It ignores the seed and does not watch the log.
Outcome playToTheEnd(support::Play& game, const Trial& trial,
                     const std::function<void()>& afterUpdate = {},
                     const std::function<void()>& beforeUpdate = {});

std::vector<LevelKey> allLevels(int players); // of both pages of the map

// The level as its button on the map starts it, which for some is the deadly variant.
LevelKey keyOf(const Trial& trial);

// The time of a good player's clean run. A level that is on no map has one of 100 seconds.
double baseTimeOf(const Trial& trial);

}
