/*
 * Places, tests and draws a rectangle that may be turned. computeAbs derives the world position,
 * half sizes and angle; the test against another rectangle and draw read only these, so it has to
 * run after a change and before them.
 */
#include "core/math/RotRect.h"

#include "core/Canvas.h"
#include "core/math/Circle.h"

#include <cmath>

namespace BGUI {

RotRect::RotRect(const Vector2d& localPos, double width, double height, double localAngle)
    : Shape(Type::rotRect, localPos),
      localAngle(localAngle)
{
    setSize(width, height);
}

void RotRect::computeAbs()
{
    absHalf = localHalf * scale;
    Shape::computeAbs();
    absAngle = localAngle + angle;
}

bool RotRect::intersect(const Circle* other) const
{
    // The circle has to do this test itself; handing it back would recurse without end.
    return other->intersect(this);
}

// They are apart when there is a gap along a side of either.
bool RotRect::intersect(const RotRect* other) const
{
    const auto hasGapAlongSides = [](const RotRect& a, const RotRect& b) {
        // Turns the offset into a's own axes, in which a spans its half sizes to either side of
        // the origin.
        Vector2d away = b.absPos - a.absPos;
        away.rotatePoint(-a.absAngle);

        const double turn = (b.absAngle - a.absAngle) * radiansPerDegree<double>;
        const double cosine = std::abs(std::cos(turn));
        const double sine = std::abs(std::sin(turn));
        // Half the extent of b along a's axes. Halves of 2 and 1, turned by 90 degrees, reach 1
        // and 2.
        const Vector2d reach(b.absHalf.x * cosine + b.absHalf.y * sine,
                             b.absHalf.x * sine + b.absHalf.y * cosine);
        // The comparison is strict, so rectangles that just touch count as intersecting.
        return std::abs(away.x) > a.absHalf.x + reach.x || std::abs(away.y) > a.absHalf.y + reach.y;
    };
    return !hasGapAlongSides(*this, *other) && !hasGapAlongSides(*other, *this);
}

void RotRect::draw(Canvas& canvas, bool, const Colour& colour) const
{
    const auto corner = [&](double x, double y) {
        Vector2d p(x, y);
        p.rotatePoint(absAngle);
        return toPixel(canvas, absPos + p);
    };
    const Vector2d corners[] = {corner(-absHalf.x, -absHalf.y), corner(absHalf.x, -absHalf.y),
                                corner(absHalf.x, absHalf.y), corner(-absHalf.x, absHalf.y)};
    for (int i = 0; i < 4; ++i)
        canvas.drawLine(corners[i], corners[(i + 1) % 4], colour);
}

}
