#pragma once

#include "host/Geometry.h"

#include <cstdint>
#include <span>
#include <vector>

namespace host {

// Knows where a picture is opaque, so that what lies behind those parts need not be painted. It errs
// on the safe side: an opaque part is still opaque when it is filtered or reduced.
class OpaqueMap {
public:
    static constexpr float largestReduction = 4; // texels per pixel, up to which the answers hold

    OpaqueMap(Size size, std::span<const std::uint8_t> rgba);

    // Appends a few large rectangles that are opaque and lie inside `area`. All are in texels.
    void findRectangles(const Rect& area, std::vector<Rect>& found) const;

private:
    struct Run {
        int begin = 0;
        int end = 0;

        int length() const { return end - begin; }
    };

    Run longestRun(int row, Run within) const;

    int columns;
    int rows;
    bool isAllOpaque = false;

    // For each block of texels, how many blocks of its kind follow in its row, itself included:
    // positive for opaque blocks, negative for the others.
    std::vector<std::int16_t> runs;
};

}
