#pragma once

#include <filesystem>

namespace datamaker {

class Problems;

// Each maker turns the folder of its kind in `gamedata` into the files that the game reads below
// `data`. A new kind is a source file, a line here, a line in a main.cpp and one in CMakeLists.txt.
using Maker = void (*)(const std::filesystem::path& gamedata, const std::filesystem::path& data,
                       Problems& problems);

void makePictures(const std::filesystem::path& gamedata, const std::filesystem::path& data,
                  Problems& problems);
void makeLetters(const std::filesystem::path& gamedata, const std::filesystem::path& data,
                 Problems& problems);
void makeStrings(const std::filesystem::path& gamedata, const std::filesystem::path& data,
                 Problems& problems);
void makeScripts(const std::filesystem::path& gamedata, const std::filesystem::path& data,
                 Problems& problems);
void makeSounds(const std::filesystem::path& gamedata, const std::filesystem::path& data,
                Problems& problems);
void makeMusic(const std::filesystem::path& gamedata, const std::filesystem::path& data,
               Problems& problems);
void makeSkeletons(const std::filesystem::path& gamedata, const std::filesystem::path& data,
                   Problems& problems);
void makeGeometry(const std::filesystem::path& gamedata, const std::filesystem::path& data,
                  Problems& problems);
void makeLevels(const std::filesystem::path& gamedata, const std::filesystem::path& data,
                Problems& problems);

// For artists: writes a page for each sheet to the folder `pages`, showing every cell with its
// name.
void makeContactSheets(const std::filesystem::path& gamedata, const std::filesystem::path& pages,
                       Problems& problems);

}
