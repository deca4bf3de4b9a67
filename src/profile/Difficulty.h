#pragma once

#include <string>

// Difficulties are numbers from 0 to 4 in the game and words in its files: "veryeasy", "easy",
// "normal", "hard" and "veryhard". Any other value counts as "veryeasy".
constexpr int numDifficulties = 5;

int difficultyToInt(const std::string& name);
std::string difficultyToString(int difficulty);
