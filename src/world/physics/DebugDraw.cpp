/*
 * Turns Box2D's drawing callbacks into Shapes calls, converting physics units to world units on
 * the way. The view has to be set before the world is drawn, because it starts as null and is
 * passed on with every call.
 */
#include "world/physics/DebugDraw.h"

#include "graphics/Shapes.h"
#include "world/physics/Units.h"

#include <vector>

namespace BGUI {

namespace {

std::vector<Vector2d> toWorld(const b2Vec2* vertices, int32 count)
{
    std::vector<Vector2d> points;
    for (int32 i = 0; i < count; ++i)
        points.push_back(units::toWorld(vertices[i]));
    return points;
}

}

void DebugDraw::DrawPolygon(const b2Vec2* vertices, int32 count, const b2Color& colour)
{
    Shapes::instance().drawPoly(mapping, toWorld(vertices, count), colour.r, colour.g, colour.b, 1);
}

void DebugDraw::DrawSolidPolygon(const b2Vec2* vertices, int32 count, const b2Color& colour)
{
    // The fill is translucent so that the sprites beneath stay visible; the opaque outline goes on
    // top of it.
    Shapes::instance().drawFillPoly(mapping, toWorld(vertices, count), colour.r, colour.g, colour.b,
                                    0.4);
    DrawPolygon(vertices, count, colour);
}

void DebugDraw::DrawCircle(const b2Vec2& centre, float radius, const b2Color& colour)
{
    const Vector2d c = units::toWorld(centre);
    Shapes::instance().drawCircleEdge(mapping, c.x, c.y, radius * units::box2dToSpriteMult,
                                      colour.r, colour.g, colour.b, 1);
}

void DebugDraw::DrawSolidCircle(const b2Vec2& centre, float radius, const b2Vec2&,
                                const b2Color& colour)
{
    const Vector2d c = units::toWorld(centre);
    // A radius is a length, so it is only scaled, while the centre is converted as a point. The
    // unused axis means that a circle's rotation is not shown.
    Shapes::instance().drawFillCircle(mapping, c.x, c.y, radius * units::box2dToSpriteMult,
                                      colour.r, colour.g, colour.b, 0.5);
    DrawCircle(centre, radius, colour);
}

}
