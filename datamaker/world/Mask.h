#pragma once

#include "core/math/Matrix2d.h"
#include "core/math/Outline.h"
#include "graphics/images/Cell.h"
#include "host/Image.h"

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

    Mask(int width, int height);                            // clear
    Mask(const host::Image& sheet, const BGUI::Cell& cell); // full when the sheet has no opacity

    // Lays another mask over this one.
    void paint(const Mask& other, const BGUI::Matrix2d& otherToThis);

    // Returns a copy without what is nearer than `distance` to an edge, and so without thin parts.
    Mask eroded(int distance) const;

    Box all() const { return {0, 0, width, height}; }

    // Both take the pixels in the box whose opacity is above the limit. The hull is convex and runs
    // clockwise; it is empty without such pixels.
    int count(const Box& box, int limit = halfOpaque) const;
    BGUI::Outline hull(const Box& box, int limit = halfOpaque) const;

private:
    int at(int x, int y) const; // 0 outside

    int width, height;
    BGUI::Vector2d centre;
    std::vector<std::uint8_t> opacity;
};

double areaOf(const BGUI::Outline& corners); // above 0 when they run clockwise on the screen

// Leaves out the corners of a convex outline that matter least.
BGUI::Outline simplified(BGUI::Outline outline, std::size_t mostCorners);

}
