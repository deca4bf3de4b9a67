/*
 * A Canvas whose toScreen converts world points and whose draw methods take points already
 * converted, so that a shape is mapped only once.
 */
#pragma once

#include "core/Canvas.h"
#include "graphics/SpriteToScreen.h"

namespace BGUI {

// Lets paths and polygons draw themselves with Shapes, through a mapping or, without one, in screen
// pixels.
class ShapesCanvas : public Canvas {
public:
    explicit ShapesCanvas(const SpriteToScreen* mapping) : mapping(mapping) {}

    Vector2d toScreen(const Vector2d& world) const override;
    void drawLine(const Vector2d& from, const Vector2d& to, const Colour& colour) override;
    void drawFillRect(const Vector2d& corner, const Vector2d& opposite,
                      const Colour& colour) override;
    void drawRectEdge(const Vector2d& corner, const Vector2d& opposite,
                      const Colour& colour) override;
    void drawFillTriangle(const Vector2d& p, const Vector2d& q, const Vector2d& r,
                          const Colour& colour) override;
    void drawFillCircle(const Vector2d& centre, double radius, const Colour& colour) override;
    void drawCircleEdge(const Vector2d& centre, double radius, const Colour& colour) override;
    void plotPixel(const Vector2d& point, const Colour& colour) override;

private:
    // Not owned, and null for plain screen pixels. toScreen reads it at each call, so it must
    // outlive the canvas, and setting the view anew affects the points converted afterwards.
    const SpriteToScreen* mapping;
};

}
