#pragma once

#include "datamaker/Synth.h"

#include <filesystem>

namespace datamaker {

class Problems;

constexpr const char* soundsFolder = "game/built/sounds"; // in the game's data

// Short sounds as WAV, whose length is exact and which need no decoding; songs as OGG.
void writeWav(const Samples& samples, const std::filesystem::path& file, Problems& problems);
void writeOgg(const Samples& left, const Samples& right, const std::filesystem::path& file,
              Problems& problems);

}
