/*
 * Lets core code draw without depending on the graphics module. A caller converts its world points
 * with toScreen() and hands the results to the drawing calls, which take pixels. Lengths such as a
 * radius have no conversion here, so the caller must bring them to pixels as well.
 */
#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"

namespace BGUI {

// A view on which paths, polygons and shapes draw themselves. The graphics module implements it.
class Canvas {
public:
    virtual Vector2d toScreen(const Vector2d& world) const = 0;

    // All in screen pixels.
    virtual void drawLine(const Vector2d& from, const Vector2d& to, const Colour& colour) = 0;
    // Takes two opposite corners, not a corner and a size: a box 30 wide and 20 high at (10, 10)
    // is passed as (10, 10) and (40, 30).
    virtual void drawFillRect(const Vector2d& corner, const Vector2d& opposite,
                              const Colour& colour) = 0;
    virtual void drawRectEdge(const Vector2d& corner, const Vector2d& opposite,
                              const Colour& colour) = 0;
    virtual void drawFillTriangle(const Vector2d& p, const Vector2d& q, const Vector2d& r,
                                  const Colour& colour) = 0;
    virtual void drawFillCircle(const Vector2d& centre, double radius, const Colour& colour) = 0;
    virtual void drawCircleEdge(const Vector2d& centre, double radius, const Colour& colour) = 0;
    virtual void plotPixel(const Vector2d& point, const Colour& colour) = 0;

protected:
    // Protected and not virtual, so nothing can delete an implementation through a Canvas pointer.
    // Whoever owns one must hold it by its concrete type.
    ~Canvas() = default;
};

}
