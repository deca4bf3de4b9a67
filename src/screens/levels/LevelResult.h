#pragma once

#include "profile/LevelDefinitions.h"

// The active profile's result in a level at the current difficulty.
struct LevelResult {
    explicit LevelResult(const LevelKey& level);

    bool completed = false;
    int bestTime = 0; // ms
    int medal = LevelDefinitions::noMedal;
    int goldTime = 0; // ms; all three are 0 for an unknown level
    int silverTime = 0;
    int bronzeTime = 0;
};
