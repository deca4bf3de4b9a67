#pragma once

#include <string>
#include <vector>

// Passes over every level file, one level at a time. Each returns the lines of its report.

// Loads and saves each level. Reports those that it skips or can't write.
std::vector<std::string> resaveAllLevels();

// For each named cell that isn't part of the game itself: the levels that use it, most used first.
std::vector<std::string> listEntityUseFrequency();

// For each cell that a level draws: whether it has the right number of pixels for its widest use.
std::vector<std::string> listEntityUseSize();
std::string getSharpnessVerdict(double drawnWidth, int pixelWidth);
