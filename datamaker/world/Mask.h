#pragma once

#include "core/math/Matrix2d.h"
#include "core/math/Outline.h"
#include "graphics/images/Cell.h"
#include "host/drawing/Image.h"

#include <array>
#include <cstdint>
#include <vector>

namespace datamaker {

// The opacity of a picture, pixel by pixel. Boxes count pixels from the top left corner; outlines and
// matrices measure from the centre of the artwork.
class Mask {
public:
    static constexpr int halfOpaque = 128;

    struct Box {
        int left, top, right, bottom; // the last two are exclusive

        int width() const { return right - left; }
        int height() const { return bottom - top; }
        std::array<Box, 2> cut(bool sideBySide, double shareOfFirst) const;
    };

    Mask(int width, int height);                            // transparent
    Mask(const host::Image& sheet, const BGUI::Cell& cell); // opaque if the sheet has no alpha

    // Lays another mask over this one.
    void paint(const Mask& other, const BGUI::Matrix2d& otherToThis);

    // Returns a copy that has lost this many pixels along every edge, and with them all thin parts.
    Mask eroded(int distance) const;

    Box all() const { return {0, 0, width, height}; }

    // Both consider only the pixels in the box whose opacity is above the limit. The hull is convex and
    // runs clockwise; it is empty if there are no such pixels.
    int count(const Box& box, int limit = halfOpaque) const;
    BGUI::Outline hull(const Box& box, int limit = halfOpaque) const;

private:
    int at(int x, int y) const; // 0 outside

    int width, height;
    BGUI::Vector2d centre;
    std::vector<std::uint8_t> opacity;
};

double areaOf(const BGUI::Outline& corners); // positive if they run clockwise on the screen

// Removes corners from a convex outline until it has no more than `mostCorners`. Each time it removes
// the one that costs the least area.
BGUI::Outline simplified(BGUI::Outline outline, std::size_t mostCorners);

}
