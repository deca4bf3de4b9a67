#pragma once

#include "core/Vector2d.h"
#include "host/Image.h"

#include <map>
#include <string>
#include <vector>

namespace BGUI {
struct ImageMapCellPair;
}

namespace datamaker {

// What the pictures of cells look like from outside, so that walls can follow what the player sees.
class Silhouettes {
public:
    // At most eight corners around the visible part, in picture pixels from the artwork's centre.
    std::vector<BGUI::Vector2d> cornersOf(const BGUI::ImageMapCellPair& pair);

private:
    const host::Image& sheet(const std::string& name);

    std::map<std::string, host::Image> sheets; // by file name
};

}
