#pragma once

#include "datamaker/Lines.h"

#include <filesystem>
#include <vector>

namespace datamaker {

// Reads a sub-level's source and returns its plain lines: settings are read in, defined words and
// repeats are unfolded, and named values and sums are replaced by what they stand for. The place of an
// unfolded line also names the line that called for it.
std::vector<Line> readLevelSource(const std::filesystem::path& file,
                                  const std::filesystem::path& settingsFolder, Problems& problems);

}
