#pragma once

#include "datamaker/Look.h"

#include <filesystem>
#include <string>
#include <vector>

namespace datamaker {

class Problems;

// A whole drawing, named after its file, or one named part of a drawing.
struct CellSource {
    std::filesystem::path file;
    std::string part;

    std::string name() const { return part.empty() ? file.stem().string() : part; }
};

// A folder of drawings that share one sheet.
struct Theme {
    std::filesystem::path folder;
    std::vector<CellSource> cells; // in the order of their files' names
    bool alwaysNeeded = false;     // loaded at start-up, not with a level

    std::string name() const { return folder.filename().string(); }
};

// The folder gamedata/pictures:
//   look.svg      what all drawings share
//   whole/        drawings that become pictures of their own, such as the title page
//   always/NAME/  themes of menus and effects
//   levels/NAME/  themes of what swims and stands in levels
struct PictureSources {
    std::filesystem::path look;
    std::vector<std::filesystem::path> whole;
    std::vector<Theme> themes;
};

// Finds all drawings, and checks that the names of pictures and of cells are unique.
PictureSources findPictures(const std::filesystem::path& gamedata, Problems& problems);

struct Cell {
    std::string name;
    Drawing drawing;
};

std::vector<Cell> drawCells(const Theme& theme, const Look& look, Problems& problems);

}
