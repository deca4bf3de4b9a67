#pragma once

#include "core/math/Outline.h"
#include "core/math/Path.h"
#include "world/WorldBox.h"

#include <vector>

class ShapedElement;

// The plane geometry that the building of levels needs. Outlines need not be convex unless a comment
// says so.
namespace datamaker {

struct Span {
    double top;
    double bottom;

    bool operator==(const Span&) const = default;
};

BGUI::Vector2d turned(BGUI::Vector2d v, double degrees);
BGUI::Outline cornersOf(const WorldBox& box);
WorldBox boundsOf(const std::vector<BGUI::Outline>& outlines);
bool holds(const BGUI::Outline& outline, const BGUI::Vector2d& point);

// Returns where the vertical line at x is inside the outline, from the top down.
std::vector<Span> spansAt(const BGUI::Outline& outline, double x);

// Cuts an outline into convex pieces that stand side by side.
std::vector<BGUI::Outline> convexPieces(const BGUI::Outline& outline);

// A path through the points, in a curve or in straight lines. A loop returns to the first point.
BGUI::Path pathThrough(const BGUI::Outline& points, bool straight, bool loop);

// Gives a wall or an area its place, size and shapes. The outlines are convex.
void setShapes(ShapedElement& element, const std::vector<BGUI::Outline>& outlines);

}
