#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"

namespace BGUI {
class ImageMap;
struct Cell;
struct ImageMapCellPair;
}

// A named cell that an effect draws. The name is looked up once, at the first draw, so effects can
// be made and updated without any pictures. A missing cell draws nothing.
class EffectCell {
public:
    EffectCell(const char* name = nullptr) : name(name) {}

    // Both are null if the cell can't be drawn or has no width.
    struct Found {
        BGUI::ImageMap* map = nullptr;
        const BGUI::Cell* cell = nullptr;
    };
    Found select() const; // also makes the cell its map's current one

    // Draws the cell around a screen point, scaled to a width in pixels.
    void drawCentred(const BGUI::Vector2d& centre, double width, float angle,
                     const BGUI::Colour& colour, float opacity, bool additive = false) const;

private:
    const char* name;
    mutable const BGUI::ImageMapCellPair* pair = nullptr;
};
