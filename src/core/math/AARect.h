#pragma once

#include "core/math/Shape.h"

namespace BGUI {

// An axis-aligned rectangle. Its owner's angle rotates it in quarter turns only. It never
// intersects a RotRect.
class AARect : public Shape {
public:
    AARect(const Vector2d& localPos, double x1, double y1, double x2, double y2);

    void setLocalSize(double x1, double y1, double x2, double y2) { local = {x1, y1, x2, y2}; }
    void setLocalX1(double x1) { local.x1 = x1; }
    void setLocalY1(double y1) { local.y1 = y1; }
    void setLocalX2(double x2) { local.x2 = x2; }
    void setLocalY2(double y2) { local.y2 = y2; }
    double getLocalX1() const { return local.x1; }
    double getLocalY1() const { return local.y1; }
    double getLocalX2() const { return local.x2; }
    double getLocalY2() const { return local.y2; }
    double getAbsX1() const { return abs.x1; }
    double getAbsY1() const { return abs.y1; }
    double getAbsX2() const { return abs.x2; }
    double getAbsY2() const { return abs.y2; }

    void computeAbs() override;

    using Shape::intersect;
    bool intersect(const Circle* other) const override;
    bool intersect(const AARect* other) const override;
    bool intersect(const RotRect*) const override { return false; }

    void draw(Canvas& canvas, bool filled, const Colour& colour) const override;

private:
    struct Extents {
        double x1, y1, x2, y2; // x1 <= x2, y1 <= y2
    };
    Extents local; // around the anchor
    Extents abs;   // in the world
};

}
