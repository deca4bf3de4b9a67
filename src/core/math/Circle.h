/*
 * Holds a circle's radius before and after scaling; setLocalRadius() changes only the first, so
 * computeAbs() must follow before the tests and draw() use the new size.
 */
#pragma once

#include "core/math/Shape.h"

namespace BGUI {

class Circle : public Shape {
public:
    Circle(const Vector2d& localPos, double radius);

    void setLocalRadius(double radius) { localRadius = radius; }
    double getLocalRadius() const { return localRadius; }
    double getAbsRadius() const { return absRadius; }

    void computeAbs() override;

    using Shape::intersect;
    bool intersect(const Circle* other) const override;
    bool intersect(const AARect* other) const override;
    bool intersect(const RotRect* other) const override;

    void draw(Canvas& canvas, bool filled, const Colour& colour) const override;

private:
    double localRadius;
    /* Equal to localRadius until the first computeAbs(). */
    double absRadius;
};

}
