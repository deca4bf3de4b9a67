/*
 * Forwards each drawing call to the shared Shapes object with a null mapping, so the coordinates
 * count as screen pixels. The stored mapping is used in toScreen alone. A caller with world
 * coordinates therefore converts each point with toScreen first and passes the results to the draw
 * methods.
 */
#include "graphics/ShapesCanvas.h"

#include "graphics/Shapes.h"

namespace BGUI {

// Without a mapping the point comes back unchanged. With one, a view whose left edge is at 100 and
// whose scale is 0.5 puts world x 300 at pixel 100, if the display starts at 0.
Vector2d ShapesCanvas::toScreen(const Vector2d& world) const
{
    return mapping ? Vector2d(mapping->spriteToScreenX(world.x), mapping->spriteToScreenY(world.y))
                   : world;
}

void ShapesCanvas::drawLine(const Vector2d& from, const Vector2d& to, const Colour& colour)
{
    Shapes::instance().drawLine(nullptr, from.x, from.y, to.x, to.y, colour.r, colour.g, colour.b,
                                colour.a);
}

void ShapesCanvas::drawFillRect(const Vector2d& corner, const Vector2d& opposite,
                                const Colour& colour)
{
    Shapes::instance().drawFillRect(nullptr, corner.x, corner.y, opposite.x, opposite.y, colour.r,
                                    colour.g, colour.b, colour.a);
}

void ShapesCanvas::drawRectEdge(const Vector2d& corner, const Vector2d& opposite,
                                const Colour& colour)
{
    Shapes::instance().drawRectEdge(nullptr, corner.x, corner.y, opposite.x, opposite.y, colour.r,
                                    colour.g, colour.b, colour.a);
}

void ShapesCanvas::drawFillTriangle(const Vector2d& p, const Vector2d& q, const Vector2d& r,
                                    const Colour& colour)
{
    Shapes::instance().drawFillTriangle(nullptr, p.x, p.y, q.x, q.y, r.x, r.y, colour.r, colour.g,
                                        colour.b, colour.a);
}

// The radius is in pixels too. toScreen converts points only, so a world radius must be scaled by
// the caller.
void ShapesCanvas::drawFillCircle(const Vector2d& centre, double radius, const Colour& colour)
{
    Shapes::instance().drawFillCircle(nullptr, centre.x, centre.y, radius, colour.r, colour.g,
                                      colour.b, colour.a);
}

void ShapesCanvas::drawCircleEdge(const Vector2d& centre, double radius, const Colour& colour)
{
    Shapes::instance().drawCircleEdge(nullptr, centre.x, centre.y, radius, colour.r, colour.g,
                                      colour.b, colour.a);
}

void ShapesCanvas::plotPixel(const Vector2d& point, const Colour& colour)
{
    Shapes::instance().plotPixel(nullptr, point.x, point.y, colour.r, colour.g, colour.b, colour.a);
}

}
