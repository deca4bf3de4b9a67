/*
 * Keeps a rectangle's extents around its anchor and derives those in the world from them. The
 * setters change only the local extents, so computeAbs() has to run before the intersection tests
 * and draw() see a change.
 */
#include "core/math/AARect.h"

#include "core/Canvas.h"
#include "core/math/Circle.h"
#include "core/math/Geometry.h"

namespace BGUI {

AARect::AARect(const Vector2d& localPos, double x1, double y1, double x2, double y2)
    : Shape(Type::aaRect, localPos),
      local{x1, y1, x2, y2},
      abs(local)
{}

void AARect::computeAbs()
{
    abs = local;
    // Picks the nearest quarter turn; exactly 45 still counts as none. Corners are swapped as well
    // as negated to keep x1 <= x2: at 90, {0, 0, 4, 2} becomes {0, -4, 2, 0}.
    if (angle > 45 && angle <= 135)
        abs = {local.y1, -local.x2, local.y2, -local.x1};
    else if (angle > 135 && angle <= 225)
        abs = {-local.x2, -local.y2, -local.x1, -local.y1};
    else if (angle > 225 && angle <= 315)
        abs = {-local.y2, local.x1, -local.y1, local.x2};

    if (flipX)
        abs = {-abs.x2, abs.y1, -abs.x1, abs.y2};
    if (flipY)
        abs = {abs.x1, -abs.y2, abs.x2, -abs.y1};

    Shape::computeAbs();
    abs = {absPos.x + abs.x1 * scale, absPos.y + abs.y1 * scale, absPos.x + abs.x2 * scale,
           absPos.y + abs.y2 * scale};
}

bool AARect::intersect(const Circle* other) const
{
    // Circle has the only test for this pair, so both orders of the shapes agree.
    return other->intersect(this);
}

bool AARect::intersect(const AARect* other) const
{
    return rectIntersect(abs.x1, abs.y1, abs.x2, abs.y2, other->abs.x1, other->abs.y1,
                         other->abs.x2, other->abs.y2);
}

void AARect::draw(Canvas& canvas, bool filled, const Colour& colour) const
{
    const Vector2d corner = toPixel(canvas, {abs.x1, abs.y1});
    const Vector2d opposite = toPixel(canvas, {abs.x2, abs.y2});
    if (filled)
        canvas.drawFillRect(corner, opposite, colour);
    else
        canvas.drawRectEdge(corner, opposite, colour);
}

}
