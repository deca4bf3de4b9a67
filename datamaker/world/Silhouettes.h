#pragma once

#include "core/math/Outline.h"
#include "datamaker/world/Mask.h"
#include "host/drawing/Image.h"

#include <map>
#include <string>
#include <vector>

namespace BGUI {
struct ImageMapCellPair;
}

namespace datamaker {

// The outlines of the cells' visible parts, so that walls can follow what the player sees.
class Silhouettes {
public:
    // Returns convex outlines of at most eight corners, which together cover the visible part. They
    // are in art units from the artwork's centre. A picture with deep dents or holes has several.
    const std::vector<BGUI::Outline>& outlinesOf(const BGUI::ImageMapCellPair& pair);

    const Mask& maskOf(const BGUI::ImageMapCellPair& pair);

private:
    const host::Image& sheet(const std::string& name);

    std::map<std::string, host::Image> sheets; // by file name
    std::map<const BGUI::ImageMapCellPair*, Mask> masks;
    std::map<const BGUI::ImageMapCellPair*, std::vector<BGUI::Outline>> outlines;
};

}
