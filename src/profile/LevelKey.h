#pragma once

#include <string>

// Identifies a playable level: the name of its multi-level file, the number of players, and whether
// it is the deadly variant. Results and saved positions add the difficulty.
struct LevelKey {
    std::string name;
    int numPlayers = 1;
    bool deadly = false;

    bool operator==(const LevelKey&) const = default;
};
