#pragma once

#include "profile/LevelDefinitions.h"
#include "screens/levels/GraphicButtonHoverText.h"

#include <memory>

// One level on the map: its button, and what the active profile has reached in it.
struct LevelButton {
    // Reads the progress at the current difficulty.
    LevelButton(const LevelDefinition& definition, int numPlayers, double pathPosition);

    bool lockedButtonUnlocked() const; // whether the profile has the medals that the lock asks for

    const LevelDefinition& definition;
    LevelKey level;      // for the number of players of the map
    double pathPosition; // 0 to 1
    std::unique_ptr<GraphicButtonHoverText> button = std::make_unique<GraphicButtonHoverText>();

    bool completed = false;
    bool completedHarder = false; // at this difficulty or above, by one player or by two
    int medal = LevelDefinitions::noMedal;
};
