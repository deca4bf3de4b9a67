#pragma once

#include "graphics/images/ImageMapCellPair.h"

#include <string_view>

namespace BGUI {

struct Cell;

// One frame of a flip-book animation. The animation editor reads and writes the fields directly.
struct AnimationFrame {
    const ImageMapCellPair* pair = nullptr; // when the frame was made from a cell name
    ImageMap* imageMap = nullptr;
    int cell = 0;
    double share = 0;  // of the definition's total time; see AnimationDef::normalizeTimes
    double length = 0; // relative to the other frames
    bool flipX = false;
    bool flipY = false;
    double offsetX = 0; // from the drawing position, in pixels of the picture
    double offsetY = 0;
    float angle = 0; // degrees, added to the sprite's
    float scale = 1;
    float opacity = 1;
    bool interpolate = false; // blend towards the next frame
    bool smoothIn = false;
    bool smoothOut = false;
    int priority = -1; // -1 for the definition's

    void setCell(std::string_view cellName);

    // Returns `pair` if it is set, otherwise the registered pair of the frame's map and cell, or
    // null.
    const ImageMapCellPair* registeredPair() const;
    const Cell* getCell() const; // or none
};

}
