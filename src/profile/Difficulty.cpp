/*
 * Converts both ways through one table, in which a word's position is its number.
 */
#include "profile/Difficulty.h"

#include <algorithm>
#include <iterator>

// The order fixes the numbers: moving a word would change the difficulty that saved files load as.
static constexpr const char* names[numDifficulties] = {"veryeasy", "easy", "normal", "hard",
                                                       "veryhard"};

int difficultyToInt(const std::string& name)
{
    const auto found = std::find(std::begin(names), std::end(names), name);
    return found == std::end(names) ? 0 : static_cast<int>(found - std::begin(names));
}

std::string difficultyToString(int difficulty)
{
    return names[difficulty >= 0 && difficulty < numDifficulties ? difficulty : 0];
}
