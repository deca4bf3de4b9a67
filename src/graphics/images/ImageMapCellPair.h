#pragma once

#include <map>

namespace BGUI {

class ImageMap;

// Names one image: a cell of an image map. To draw it, call setCell, then set the map's colour and
// blending, then draw with the map.
struct ImageMapCellPair {
    ImageMap* imageMap = nullptr; // not owned
    int cell = 0;

    void setCell() const; // makes the cell the map's current one
};

// What the elements of a level draw: how many times, and how wide at most in world units.
using CellPairCounts = std::map<const ImageMapCellPair*, int>;
using CellPairWidths = std::map<const ImageMapCellPair*, double>;

}
