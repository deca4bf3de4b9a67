/*
 * Declares a collision shape that stores half sizes, the distances from its centre to its sides.
 * The setters change local values only. The getters with Abs in their names return what the last
 * computeAbs derived, so they lag behind until it runs again.
 */
#pragma once

#include "core/math/Shape.h"

namespace BGUI {

// A rectangle around its anchor, at any angle.
class RotRect : public Shape {
public:
    RotRect(const Vector2d& localPos, double width, double height, double localAngle);

    void setSize(double width, double height) { localHalf = {width / 2, height / 2}; }
    void setLocalAngle(double degrees) { localAngle = degrees; }
    double getLocalAngle() const { return localAngle; }
    double getAbsAngle() const { return absAngle; }
    double getWidth() const { return localHalf.x * 2; }
    double getHeight() const { return localHalf.y * 2; }
    double getAbsWidth() const { return absHalf.x * 2; }
    double getAbsHeight() const { return absHalf.y * 2; }
    double getAbsHalfWidth() const { return absHalf.x; }
    double getAbsHalfHeight() const { return absHalf.y; }

    void computeAbs() override;

    using Shape::intersect;
    bool intersect(const Circle* other) const override;
    bool intersect(const AARect*) const override { return false; }
    bool intersect(const RotRect* other) const override;

    void draw(Canvas& canvas, bool filled, const Colour& colour) const override;

private:
    Vector2d localHalf; // half width, half height
    // localHalf times the scale; zero until the first computeAbs.
    Vector2d absHalf;
    double localAngle; // degrees
    // The local angle plus the owner's, in degrees. The sum is not wrapped: 300 and 90 give 390.
    double absAngle = 0;
};

}
