#pragma once

#include <string>

// Difficulties are numbers from 0 to 4 in the game and words in its files: "veryeasy", "easy",
// "normal", "hard" and "veryhard". Whatever is none of them counts as the first.
constexpr int numDifficulties = 5;

int difficultyToInt(const std::string& name);
std::string difficultyToString(int difficulty);
