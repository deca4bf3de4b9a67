/*
 * Derives a shape's world position from its owner's placement and picks the test for a pair of
 * shapes. The virtual call settles the type of this shape and the switch that of the other.
 */
#include "core/math/Shape.h"

#include "core/Canvas.h"
#include "core/math/AARect.h"
#include "core/math/Circle.h"
#include "core/math/Numbers.h"
#include "core/math/RotRect.h"

namespace BGUI {

void Shape::setAngle(double degrees)
{
    angle = wrapAngle(degrees);
}

void Shape::setFlip(bool x, bool y)
{
    flipX = x;
    flipY = y;
}

void Shape::computeAbs()
{
    // The order matters: flip, scale, turn, then move. An offset of (3, 0) with flipX, scale 2 and
    // angle 90 becomes (-3, 0), (-6, 0) and (0, 6) before worldPos is added.
    absPos = {flipX ? -localPos.x : localPos.x, flipY ? -localPos.y : localPos.y};
    absPos *= scale;
    absPos.rotatePoint(angle);
    absPos += worldPos;
}

bool Shape::intersect(const Shape* other) const
{
    // The casts are unchecked, so each class has to pass its own Type to the constructor.
    switch (other->type) {
    case Type::circle:
        return intersect(static_cast<const Circle*>(other));
    case Type::aaRect:
        return intersect(static_cast<const AARect*>(other));
    case Type::rotRect:
        return intersect(static_cast<const RotRect*>(other));
    }
    return false;
}

Vector2d Shape::toPixel(const Canvas& canvas, const Vector2d& world)
{
    const Vector2d mapped = canvas.toScreen(world);
    return Vector2d(roundToInt(mapped.x), roundToInt(mapped.y));
}

}
