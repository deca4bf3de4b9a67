/*
 * Answers questions about outlines by cutting them with vertical lines, and turns points into the
 * game's paths and shapes. One helper finds where the line at some x crosses the edges; the inside
 * test counts these crossings, the spans pair them, and the convex pieces join the spans at both
 * sides of a slice. No state is kept between calls. An outline needs at least one corner before it
 * is cut.
 */
#include "datamaker/world/levels/Plane.h"

#include "world/elements/ShapedElement.h"
#include "world/physics/ShapeDefConPoly.h"

#include <algorithm>
#include <cmath>

namespace datamaker {

using BGUI::Outline;
using BGUI::Vector2d;

namespace {

// Calls `action` with the y of each edge that the vertical line at x crosses.
void forEachCrossing(const Outline& outline, double x, const auto& action)
{
    const Vector2d* a = &outline.back();
    for (const Vector2d& b : outline) {
        // An edge counts if just one of its ends is at or left of x. At x = 5 an edge from 0 to 5
        // does not count but the next, from 5 to 10, does, so passing through a corner counts
        // once. Vertical edges never count, so the division is never by zero.
        if ((a->x <= x) != (b.x <= x))
            action(std::lerp(a->y, b.y, (x - a->x) / (b.x - a->x)));
        a = &b;
    }
}

}

Vector2d turned(Vector2d v, double degrees)
{
    v.rotatePoint(degrees);
    return v;
}

Outline cornersOf(const WorldBox& box)
{
    return {
        {box.left, box.top}, {box.right, box.top}, {box.right, box.bottom}, {box.left, box.bottom}};
}

WorldBox boundsOf(const std::vector<Outline>& outlines)
{
    // Starts inside out, so that the first point sets all four sides. Without points it stays so.
    WorldBox box = {HUGE_VAL, HUGE_VAL, -HUGE_VAL, -HUGE_VAL};
    for (const Outline& outline : outlines)
        for (const Vector2d& p : outline)
            box = {std::min(box.left, p.x), std::min(box.top, p.y), std::max(box.right, p.x),
                   std::max(box.bottom, p.y)};
    return box;
}

bool holds(const Outline& outline, const Vector2d& point)
{
    bool inside = false;
    // An odd number of crossings above the point means that it is inside.
    forEachCrossing(outline, point.x, [&](double y) { inside ^= y < point.y; });
    return inside;
}

std::vector<Span> spansAt(const Outline& outline, double x)
{
    std::vector<double> crossings;
    forEachCrossing(outline, x, [&](double y) { crossings.push_back(y); });
    std::ranges::sort(crossings);

    std::vector<Span> spans;
    for (std::size_t i = 0; i + 1 < crossings.size(); i += 2)
        spans.push_back({crossings[i], crossings[i + 1]});
    return spans;
}

std::vector<Outline> convexPieces(const Outline& outline)
{
    constexpr double thinnest = 2; // the physics library merges corners that are closer together
    constexpr double inside = 0.001;

    std::vector<double> cuts;
    for (const Vector2d& corner : outline)
        cuts.push_back(corner.x);
    std::ranges::sort(cuts);

    std::vector<Outline> pieces;
    for (std::size_t i = 0; i + 1 < cuts.size(); ++i) {
        const double left = cuts[i], right = cuts[i + 1];
        if (right - left < thinnest)
            continue;
        // No corner lies between neighbouring cuts, so both sides have the same spans in the same
        // order. At the cut itself a corner or a vertical edge could change their number.
        const std::vector<Span> atLeft = spansAt(outline, left + inside);
        const std::vector<Span> atRight = spansAt(outline, right - inside);
        for (std::size_t j = 0; j < atLeft.size(); ++j)
            pieces.push_back({{left, atLeft[j].top},
                              {right, atRight[j].top},
                              {right, std::max(atRight[j].bottom, atRight[j].top + thinnest)},
                              {left, std::max(atLeft[j].bottom, atLeft[j].top + thinnest)}});
    }
    return pieces;
}

BGUI::Path pathThrough(const Outline& points, bool straight, bool loop)
{
    const int count = static_cast<int>(points.size());
    const auto at = [&](int i) {
        return points[loop ? (i + count) % count : std::clamp(i, 0, count - 1)];
    };

    BGUI::Path path;
    // A loop takes one more round, which adds the first point again at the end.
    for (int i = 0; i < count + loop; ++i) {
        Vector2d in = (at(i - 1) - at(i)) / 3, out = (at(i + 1) - at(i)) / 3;
        if (!straight) {
            // Both handles follow the line from the previous point to the next, so the curve has
            // no kink, but each keeps its own length.
            Vector2d direction = out - in;
            direction.normalize();
            in = direction * -in.getR();
            out = direction * out.getR();
        }
        path.addPoint({at(i), in, out});
    }
    path.segmentPath();
    return path;
}

void setShapes(ShapedElement& element, const std::vector<Outline>& outlines)
{
    const auto [left, top, right, bottom] = boundsOf(outlines);
    const Vector2d centre((left + right) / 2, (top + bottom) / 2);
    element.setPos(centre);
    element.setWidth(right - left);
    element.setHeight(bottom - top);

    for (const Outline& outline : outlines) {
        const auto shape = std::make_shared<ShapeDefConPoly>();
        // Both coordinates are divided by the width: in a box of 200 by 100 the top left corner
        // becomes (-0.5, -0.25).
        for (const Vector2d& corner : outline)
            shape->addPoint((corner - centre) / (right - left), true);
        element.getShapeDefs()->getShapes().push_back(shape);
    }
}

}
