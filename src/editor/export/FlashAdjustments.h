#pragma once

#include "entities/control/EntityController.h"

#include <optional>
#include <string>
#include <vector>

// Where the Flash export differs from the game, by the names of levels and definitions. In a pattern,
// a "*" at the end stands for any rest of the name. In each table the first row that matches counts.
struct FlashAdjustments {
    struct ReactShape {
        std::string shape;
        std::vector<std::string> patterns;
    };

    struct RenamedReaction {
        std::string definition;
        std::string target;
        std::string writtenAs;
    };

    // Picks the controllers of one kind of entity in one level.
    struct Controllers {
        std::string level;
        std::string entity;
        std::optional<EntityController::Type> type; // any, if there is none
    };

    struct Speed {
        Controllers of;
        double speed;
        double accel;
    };

    struct ExtraRules {
        Controllers of;
        bool affect;
        std::vector<std::string> targets;
    };

    struct Rename {
        std::string pattern;
        std::string writtenAs; // empty leaves the rule out
    };

    struct LevelRenames {
        std::string level;
        bool
            areChained; // each works on the result of the one before, instead of the first deciding
        std::vector<Rename> renames;
    };

    std::vector<ReactShape> reactShapes;
    RenamedReaction renamedReaction;
    std::vector<Speed> speeds;
    std::vector<ExtraRules> extraRules;
    std::vector<LevelRenames> renames;
};

const FlashAdjustments& flashAdjustments(); // those of the export's own levels
