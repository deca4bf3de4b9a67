/*
 * Finds out from the opacity of a picture's pixels how much of it is visible and which convex
 * outline encloses that. A mask is filled from a cell of a sheet, or starts transparent and has
 * others painted over it. Counting and outlining look at one box at a time, so that a caller can
 * cut a box whose hull is too empty and try again with the halves.
 */
#include "datamaker/world/Mask.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace datamaker {

using BGUI::Outline;
using BGUI::Vector2d;

namespace {

constexpr int opaque = 255;

// Half the cross product of two sides. As y grows downwards, a clockwise turn is positive: (0, 0),
// (1, 0), (1, 1) give 0.5.
double areaOf(const Vector2d& a, const Vector2d& b, const Vector2d& c)
{
    return ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)) / 2;
}

// Adds the points of one side to the outline, in their order, and leaves out those that lie in dents.
void wrap(Outline& outline, const Outline& side)
{
    const std::size_t start = outline.size();
    for (const Vector2d& point : side) {
        // The last point goes if the way through it runs straight or turns anticlockwise: after
        // (4, 0) and (2, 1), the point (4, 2) gives -2 and removes (2, 1). Points before `start`
        // belong to the other side and stay.
        while (outline.size() > start + 1 && areaOf(outline.end()[-2], outline.back(), point) <= 0)
            outline.pop_back();
        outline.push_back(point);
    }
}

}

std::array<Mask::Box, 2> Mask::Box::cut(bool sideBySide, double shareOfFirst) const
{
    Box first = *this, second = *this;
    if (sideBySide)
        first.right = second.left = left + int(width() * shareOfFirst);
    else
        first.bottom = second.top = top + int(height() * shareOfFirst);
    return {first, second};
}

Mask::Mask(int width, int height)
    : width(width),
      height(height),
      centre(width / 2.0, height / 2.0),
      opacity(std::size_t(width) * height)
{}

Mask::Mask(const host::Image& sheet, const BGUI::Cell& cell)
    : Mask(cell.x2 - cell.x1, cell.y2 - cell.y1)
{
    // Counted from the cell's corner, not the artwork's: with a width of 100 and 10 pixels cropped
    // on the left, the centre is at 40.
    centre = {cell.origWidth / 2.0 - cell.cropOffsetX, cell.origHeight / 2.0 - cell.cropOffsetY};
    const bool hasOpacity = sheet.channels == 4 && !sheet.pixels.empty();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            opacity[y * width + x] =
                hasOpacity ? sheet.pixels[((cell.y1 + y) * sheet.width + cell.x1 + x) * 4 + 3]
                           : opaque;
}

int Mask::at(int x, int y) const
{
    return x < 0 || y < 0 || x >= width || y >= height ? 0 : opacity[y * width + x];
}

void Mask::paint(const Mask& other, const BGUI::Matrix2d& otherToThis)
{
    // Leads from a pixel of this mask to the one it shows of the other. Going backwards like this
    // leaves no gaps when the other is enlarged. The 0.5 aims at the pixel's middle.
    BGUI::Matrix2d m;
    m.translate(other.centre);
    m *= otherToThis.getInverse();
    m.translate(0.5 - centre.x, 0.5 - centre.y);

    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const int over = other.at(int(std::floor(m.a * x + m.b * y + m.tx)),
                                      int(std::floor(m.c * x + m.d * y + m.ty)));
            std::uint8_t& pixel = opacity[y * width + x];
            pixel = std::uint8_t(over + pixel * (opaque - over) / opaque);
        }
}

// Takes the least of five pixels, and those outside count as 0. With a distance of 3, a strip 6
// pixels wide vanishes and one 7 wide keeps its middle pixel.
Mask Mask::eroded(int distance) const
{
    Mask inner = *this;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            inner.opacity[y * width + x] =
                std::uint8_t(std::min({at(x, y), at(x - distance, y), at(x + distance, y),
                                       at(x, y - distance), at(x, y + distance)}));
    return inner;
}

int Mask::count(const Box& box, int limit) const
{
    int visible = 0;
    for (int y = box.top; y < box.bottom; ++y)
        for (int x = box.left; x < box.right; ++x)
            visible += opacity[y * width + x] > limit;
    return visible;
}

Outline Mask::hull(const Box& box, int limit) const
{
    Outline leftSide, rightSide;
    for (int y = box.top; y < box.bottom; ++y) {
        const std::uint8_t* row = opacity.data() + y * width;
        int first = box.left, end = box.right;
        while (first < end && row[first] <= limit)
            ++first;
        while (first < end && row[end - 1] <= limit)
            --end;
        if (first < end) {
            // The sides follow the outer edges of the pixels, but the height runs between the
            // middles of rows: 10 full rows of 10 pixels give an area of 90.
            leftSide.emplace_back(first - centre.x, y + 0.5 - centre.y);
            rightSide.emplace_back(end - centre.x, y + 0.5 - centre.y);
        }
    }

    Outline outline;
    wrap(outline, rightSide);
    std::ranges::reverse(leftSide);
    wrap(outline, leftSide);
    return outline;
}

double areaOf(const Outline& corners)
{
    double area = 0;
    for (std::size_t i = 2; i < corners.size(); ++i)
        area += areaOf(corners[0], corners[i - 1], corners[i]);
    return area;
}

Outline simplified(Outline outline, std::size_t mostCorners)
{
    while (outline.size() > mostCorners) {
        std::size_t least = 0;
        double leastArea = std::numeric_limits<double>::max();
        for (std::size_t i = 0, count = outline.size(); i < count; ++i) {
            // Cutting off a corner loses the triangle it forms with its neighbours. Each removal
            // changes those triangles, so they are measured anew in each round.
            const double area =
                areaOf(outline[(i + count - 1) % count], outline[i], outline[(i + 1) % count]);
            if (area < leastArea) {
                least = i;
                leastArea = area;
            }
        }
        outline.erase(outline.begin() + least);
    }
    return outline;
}

}
