#pragma once

#include <string>

// What tells one playable level from another: the name of its multi-level file, for how many
// players it is, and whether it is the deadly variant. Results and positions add the difficulty.
struct LevelKey {
    std::string name;
    int numPlayers = 1;
    bool deadly = false;

    bool operator==(const LevelKey&) const = default;
};
