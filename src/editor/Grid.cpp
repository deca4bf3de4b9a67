/*
 * Computes grid lines along each axis and uses them to draw the visible ones, to shift a box or a
 * moved selection onto them, and to place copies for a paint drag. The axes are handled
 * separately, so one may snap while the other has no lines. Snapping relies on an offset that
 * normalise() has brought within half a size.
 */
#include "editor/Grid.h"

#include "core/math/Numbers.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteToScreen.h"

using BGUI::Vector2d;

namespace {

// Calls `drawLine` for each line between two visible edges, unless they would merge into a haze.
template <class DrawLine>
void forEachLine(const Grid::Axis& axis, double from, double to, double pixelsApart,
                 DrawLine drawLine)
{
    constexpr double leastPixelsApart = 4;
    // The negated test turns away NaN as well as lines that are too close.
    if (!(pixelsApart >= leastPixelsApart))
        return;
    // Starts at least one line early to leave room for the offset: from 13 with size 10 and offset
    // 0, the first line is at 0.
    const double first = from - std::fmod(from, axis.size) - axis.size + axis.offset;
    // A negative offset can need one line more than other offsets.
    const int count = BGUI::truncateToInt((to - from) / axis.size) + 4;
    for (int i = 0; i < count; ++i)
        drawLine(first + double(i) * axis.size);
}

}

void Grid::Axis::normalise()
{
    size = BGUI::truncateToInt(std::abs(double(size)));
    if (size == 0)
        return;
    // With size 10, an offset of 17 becomes 7 and then -3, which describes the same lines.
    offset %= size;
    if (offset > size / 2)
        offset -= size;
    else if (offset < -(size / 2))
        offset += size;
}

double Grid::Axis::getSnapAdjust(double firstEdge, double secondEdge) const
{
    if (size <= 0)
        return 0;
    const auto toLineBefore = [this](double exactEdge) {
        const double edge = std::trunc(exactEdge);
        // fmod keeps the sign of the edge, so a negative edge needs one more size to reach the
        // line before it: with size 10 and offset 0, -3 gives -7, which leads to -10.
        return offset - std::fmod(edge, size) - (edge < 0 ? size : 0);
    };
    const double first = toLineBefore(firstEdge);
    const double second = toLineBefore(secondEdge);
    // With size 10 and offset 0, edges at 13 and 28 give the shifts -3, 7, -8 and 2, so the result
    // is 2.
    return std::min({first, first + size, second, second + size},
                    [](double a, double b) { return std::abs(a) < std::abs(b); });
}

Vector2d Grid::getGridSnapAdjust(const WorldBox& box) const
{
    return {x.getSnapAdjust(box.left, box.right), y.getSnapAdjust(box.top, box.bottom)};
}

Vector2d Grid::snapMove(const Selection& elements, const Vector2d& offset) const
{
    if (elements.empty())
        return offset;
    // The box is snapped where the move would put it, and all elements share one shift, which
    // keeps their distances.
    const WorldBox box = getElementExtents(elements);
    return offset + getGridSnapAdjust({box.left + offset.x, box.top + offset.y,
                                       box.right + offset.x, box.bottom + offset.y});
}

std::vector<Vector2d> Grid::getDragCreationPoints(Vector2d start, const Vector2d& end,
                                                  const Vector2d& size, double heldSeconds) const
{
    constexpr double leastDrag = 6;
    constexpr double leastSeconds = 0.5;
    // Measured before snapping, so that the snap's own shift can't turn a click into a drag.
    const Vector2d drag = end - start;
    const bool isMultiple =
        std::max(std::abs(drag.x), std::abs(drag.y)) > leastDrag && heldSeconds > leastSeconds;

    if (snap)
        start += getGridSnapAdjust({start.x - size.x / 2, start.y - size.y / 2,
                                    start.x + (size.x + 1) / 2, start.y + (size.y + 1) / 2});

    // Both ends count: 95 units with a step of 20 give 5.75, rounded to 6 copies. A step of 0
    // gives one copy instead of a division by zero.
    const auto count = [&](double distance, double step, int most) {
        return isMultiple && step > 0
                   ? std::clamp(BGUI::roundToInt(std::abs(distance) / step + 1), 1, most)
                   : 1;
    };
    const int columns = count(end.x - start.x, size.x, mostDragCopies);
    // The columns use up part of the limit: 100 columns leave at most 25 rows.
    const int rows = count(end.y - start.y, size.y, mostDragCopies / columns);
    const Vector2d step = {size.x * BGUI::getSign(drag.x), size.y * BGUI::getSign(drag.y)};

    std::vector<Vector2d> points;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            points.push_back(start + Vector2d(column * step.x, row * step.y));
    return points;
}

void Grid::draw(const SpriteToScreen& view) const
{
    const auto line = [&](double x1, double y1, double x2, double y2) {
        BGUI::Shapes::instance().drawLine(&view, x1, y1, x2, y2, 0.5, 0.5, 1, 0.5);
    };
    const WorldBox seen = {view.getSpriteLeft(), view.getSpriteTop(), view.getSpriteRight(),
                           view.getSpriteBottom()};
    forEachLine(x, seen.left, seen.right, view.spriteToScreenWidth(x.size),
                [&](double at) { line(at, seen.top, at, seen.bottom); });
    forEachLine(y, seen.top, seen.bottom, view.spriteToScreenHeight(y.size),
                [&](double at) { line(seen.left, at, seen.right, at); });
}
