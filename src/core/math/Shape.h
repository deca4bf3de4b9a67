#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"

namespace BGUI {

class AARect;
class Canvas;
class Circle;
class RotRect;

// A collision shape at an offset from its owner. The owner places the shape, calls computeAbs on it
// and its opponent, and then asks whether they intersect.
class Shape {
public:
    enum class Type { circle = 1, aaRect = 2, rotRect = 3 };

    virtual ~Shape() = default;

    virtual void setLocalPos(const Vector2d& pos) { localPos = pos; }
    virtual Vector2d getLocalPos() const { return localPos; }
    virtual void setWorldPos(const Vector2d& pos) { worldPos = pos; }
    virtual void setAngle(double degrees);
    virtual void setScale(double factor) { scale = factor; }
    virtual void setFlip(bool x, bool y);
    virtual void computeAbs();
    virtual Vector2d getAbsPos() const { return absPos; }

    virtual bool intersect(const Shape* other) const;
    virtual bool intersect(const Circle* other) const = 0;
    virtual bool intersect(const AARect* other) const = 0;
    virtual bool intersect(const RotRect* other) const = 0;

    virtual void draw(Canvas& canvas, bool filled, const Colour& colour) const = 0;

protected:
    Shape(Type type, const Vector2d& localPos) : localPos(localPos), absPos(localPos), type(type) {}

    static Vector2d toPixel(const Canvas& canvas, const Vector2d& world); // the nearest whole one

    Vector2d localPos;
    Vector2d worldPos; // of the owner
    double angle = 0;  // degrees, in [0, 360)
    double scale = 1;
    bool flipX = false;
    bool flipY = false;
    Vector2d absPos; // of the shape, in the world

private:
    Type type;
};

}
