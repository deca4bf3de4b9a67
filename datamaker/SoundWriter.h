#pragma once

#include "datamaker/Synth.h"

#include <filesystem>

namespace datamaker {

class Problems;

constexpr const char* soundsFolder = "game/built/sounds"; // in the game's data

// Short sounds are written as WAV files, because these have an exact length and need no decoding.
// Songs are written as OGG files, which are much smaller.
void writeWav(const Samples& samples, const std::filesystem::path& file, Problems& problems);
void writeOgg(const Samples& left, const Samples& right, const std::filesystem::path& file,
              Problems& problems);

}
