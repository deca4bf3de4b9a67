#pragma once

#include "datamaker/Lines.h"

#include <filesystem>
#include <vector>

namespace datamaker {

// Reads a sub-level's source and returns its plain lines. Settings, defined words and repeats are
// replaced by the lines that they stand for, and named values and sums by their results. The place of
// such a line, which error messages show, also names the line of the sub-level that it comes from.
std::vector<Line> readLevelSource(const std::filesystem::path& file,
                                  const std::filesystem::path& settingsFolder, Problems& problems);

}
