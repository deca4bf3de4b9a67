/*
 * Reduces the alpha of a picture to a coarse grid of blocks, and finds in that grid the rectangles
 * that can hide what lies behind them. The constructor reads the texels and keeps run lengths;
 * findRectangles later works from those alone, without the picture. It takes the longest run of a
 * row from longestRun and stretches it downwards over the rows that share it.
 */
#include "host/drawing/OpaqueMap.h"

#include <algorithm>
#include <cmath>

namespace host {

namespace {

constexpr int blockSide = 8; // texels

// Rounds up, so that a partial block at the end counts: 17 texels make 24 / 8 = 3 blocks.
int blocksFor(int texels)
{
    return (texels + blockSide - 1) / blockSide;
}

bool isBlockOpaque(Size size, const std::uint8_t* rgba, int column, int row)
{
    const int right = std::min((column + 1) * blockSide, size.width);
    const int bottom = std::min((row + 1) * blockSide, size.height);
    for (int y = row * blockSide; y < bottom; ++y)
        for (int x = column * blockSide; x < right; ++x)
            if (rgba[(std::size_t(y) * size.width + x) * 4 + 3] != 255)
                return false;
    return true;
}

}

OpaqueMap::OpaqueMap(Size size, std::span<const std::uint8_t> rgba)
    : columns(blocksFor(size.width)),
      rows(blocksFor(size.height)),
      runs(columns * rows)
{
    std::vector<std::uint8_t> opaque(runs.size());
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            opaque[row * columns + column] = isBlockOpaque(size, rgba.data(), column, row);
    isAllOpaque = std::ranges::find(opaque, 0) == opaque.end();

    // A filter also reads the texels around a block, so its eight neighbours must be opaque too.
    const auto isSafe = [&](int column, int row) {
        // A block on the rim lacks neighbours and counts as not opaque. A picture that is opaque
        // throughout escapes this through isAllOpaque.
        if (column == 0 || row == 0 || column == columns - 1 || row == rows - 1)
            return false;
        for (int i = 0; i < 9; ++i)
            if (!opaque[(row + i / 3 - 1) * columns + column + i % 3 - 1])
                return false;
        return true;
    };
    for (int row = 0; row < rows; ++row) {
        int run = 0;
        // Goes from right to left, as a run builds on the one to its right; a change of kind
        // restarts at 1 or -1. Two opaque blocks followed by another kind give 2, 1, -1.
        for (int column = columns - 1; column >= 0; --column) {
            run = isSafe(column, row) ? std::max(run, 0) + 1 : std::min(run, 0) - 1;
            runs[row * columns + column] = std::int16_t(run);
        }
    }
}

// Hops over whole runs, which ends because a stored run is never 0. A negative run gives a
// negative length and so never wins; of equal runs the leftmost stays.
OpaqueMap::Run OpaqueMap::longestRun(int row, Run within) const
{
    Run longest;
    for (int column = within.begin; column < within.end;) {
        const int run = runs[row * columns + column];
        const Run found = {column, std::min(column + run, within.end)};
        if (found.length() > longest.length())
            longest = found;
        column += std::abs(run);
    }
    return longest;
}

// Cuts the opaque part into horizontal bands. A band goes on while its rows are about equally wide.
void OpaqueMap::findRectangles(const Rect& area, std::vector<Rect>& found) const
{
    if (isAllOpaque)
        return found.push_back(area);

    // Rounds inwards to whole blocks: from 5 with length 30 gives block 1 up to 35 / 8 = 4. An
    // area within one block may end before it begins, which the loops treat as empty.
    const auto blocksInside = [](float from, float length, int count) {
        const auto clamped = [&](float block) {
            return int(std::clamp(block, 0.0f, float(count)));
        };
        return Run{clamped(std::ceil(from / blockSide)), clamped((from + length) / blockSide)};
    };
    const Run across = blocksInside(area.x, area.width, columns);
    const Run down = blocksInside(area.y, area.height, rows);

    for (int top = down.begin, bottom; top < down.end; top = bottom) {
        Run band = longestRun(top, across);
        int widest = band.length();
        for (bottom = top + 1; bottom < down.end && widest > 0; ++bottom) {
            const Run shared = longestRun(bottom, band);
            widest = std::max(widest, longestRun(bottom, across).length());
            // With a widest row of 16 blocks, a shared run of 14 goes on (112 against 112) and one
            // of 13 ends the band (104).
            if (shared.length() * 8 < widest * 7)
                break;
            band = shared;
        }
        if (band.length() > 0)
            found.push_back({float(band.begin * blockSide), float(top * blockSide),
                             float(band.length() * blockSide), float((bottom - top) * blockSide)});
    }
}

}
