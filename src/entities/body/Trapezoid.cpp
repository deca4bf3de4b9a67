/*
 * Tests points against a four-cornered shape, first by a circle about the mean of its corners and
 * then by the side of each edge, and draws the shape.
 */
#include "entities/body/Trapezoid.h"

#include "core/math/Outline.h"
#include "graphics/Shapes.h"

#include <algorithm>

using BGUI::Vector2d;

Trapezoid::Trapezoid(const std::array<Vector2d, 4>& corners) : corners(corners)
{
    setBroadPhase();
}

void Trapezoid::setBroadPhase()
{
    centre = (corners[0] + corners[1] + corners[2] + corners[3]) / 4;
    for (const Vector2d& corner : corners)
        radiusSquared = std::max(radiusSquared, BGUI::sqVecHelper(corner - centre));
}

double Trapezoid::pointSideOfLine(const Vector2d& a, const Vector2d& b, const Vector2d& q)
{
    // For a (0, 0), b (10, 0) and q (5, 3) this is 30: q is below the line on the screen, which is
    // its right.
    return (b.x - a.x) * (q.y - a.y) - (b.y - a.y) * (q.x - a.x);
}

bool Trapezoid::contains(const Vector2d& point) const
{
    if (BGUI::sqVecHelper(point - centre) > radiusSquared)
        return false;

    // Corners in anticlockwise order would make every point fail.
    for (std::size_t i = 0; i < corners.size(); ++i)
        if (pointSideOfLine(corners[i], corners[(i + 1) % corners.size()], point) <= 0)
            return false;
    return true;
}

void Trapezoid::draw(const BGUI::Colour& colour) const
{
    BGUI::Shapes::instance().addDelayDrawPoly(true, {corners.begin(), corners.end()}, colour.r,
                                              colour.g, colour.b, colour.a);
}
