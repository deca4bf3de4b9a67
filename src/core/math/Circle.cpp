/*
 * Tests a circle against other shapes by its position and radius in the world, as the last
 * computeAbs() left them. Both rectangle tests end in meetsRect(), which knows upright rectangles
 * only, so a rotated one is handled in its own frame.
 */
#include "core/math/Circle.h"

#include "core/Canvas.h"
#include "core/math/AARect.h"
#include "core/math/Geometry.h"
#include "core/math/Numbers.h"
#include "core/math/RotRect.h"

namespace BGUI {

namespace {

// Beside a side the distance to that side counts, beyond a corner the distance to the corner.
bool meetsRect(const Vector2d& centre, double radius, double x1, double y1, double x2, double y2)
{
    // Level with the rectangle, only x matters. Touching a side counts as meeting it, unlike
    // touching a corner below.
    if (y1 < centre.y && centre.y < y2)
        return centre.x + radius >= x1 && x2 >= centre.x - radius;
    if (x1 < centre.x && centre.x < x2)
        return centre.y + radius >= y1 && y2 >= centre.y - radius;

    const Vector2d corner(centre.x > x2 ? x2 : x1, centre.y < y1 ? y1 : y2);
    // A centre 3 across and 4 down from the corner is 5 away, so a radius of 5 just misses.
    return distanceBetweenPoints(corner, centre) < radius;
}

}

Circle::Circle(const Vector2d& localPos, double radius)
    : Shape(Type::circle, localPos),
      localRadius(radius),
      absRadius(radius)
{}

void Circle::computeAbs()
{
    // Starts from localRadius each time, so repeated calls don't add up the scale.
    absRadius = localRadius * scale;
    Shape::computeAbs();
}

bool Circle::intersect(const Circle* other) const
{
    return distanceBetweenPoints(absPos, other->absPos) < absRadius + other->absRadius;
}

bool Circle::intersect(const AARect* other) const
{
    return meetsRect(absPos, absRadius, other->getAbsX1(), other->getAbsY1(), other->getAbsX2(),
                     other->getAbsY2());
}

bool Circle::intersect(const RotRect* other) const
{
    // In the rectangle's own frame, around its centre.
    Vector2d centre = absPos - other->getAbsPos();
    // Turning the centre back by the rectangle's angle makes the rectangle upright without
    // changing any distance.
    centre.rotatePoint(-other->getAbsAngle());
    const double x = other->getAbsHalfWidth();
    const double y = other->getAbsHalfHeight();
    return meetsRect(centre, absRadius, -x, -y, x, y);
}

void Circle::draw(Canvas& canvas, bool filled, const Colour& colour) const
{
    const Vector2d centre = toPixel(canvas, absPos);
    const int radius = truncateToInt(absRadius);
    if (filled)
        canvas.drawFillCircle(centre, radius, colour);
    else
        canvas.drawCircleEdge(centre, radius, colour);
}

}
