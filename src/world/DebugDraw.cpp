/*
 * Draws the shapes that Box2D asks for when it shows its world for debugging. Each callback scales
 * from physics to sprite units by one factor, and hands the result to Shapes together with
 * mapping. The solid versions draw a translucent fill and leave the outline to their plain
 * counterparts.
 */
#include "world/DebugDraw.h"

#include "core/Vector2d.h"
#include "graphics/Shapes.h"
#include "gui/Palette.h"

#include <vector>

namespace BGUI {

namespace {

Vector2d toSprite(const b2Vec2& point)
{
    return Vector2d(point) * Palette::box2dToSpriteMult;
}

std::vector<Vector2d> toSprite(const b2Vec2* vertices, int32 count)
{
    std::vector<Vector2d> points;
    for (int32 i = 0; i < count; ++i)
        points.push_back(toSprite(vertices[i]));
    return points;
}

}

void DebugDraw::DrawPolygon(const b2Vec2* vertices, int32 count, const b2Color& colour)
{
    Shapes::instance().drawPoly(mapping, toSprite(vertices, count), colour.r, colour.g, colour.b,
                                1);
}

void DebugDraw::DrawSolidPolygon(const b2Vec2* vertices, int32 count, const b2Color& colour)
{
    Shapes::instance().drawFillPoly(mapping, toSprite(vertices, count), colour.r, colour.g,
                                    colour.b, 0.4);
    // Comes after the fill so that the opaque edge lies on top. It takes the unscaled vertices, as
    // DrawPolygon scales them itself.
    DrawPolygon(vertices, count, colour);
}

void DebugDraw::DrawCircle(const b2Vec2& centre, float radius, const b2Color& colour)
{
    const Vector2d c = toSprite(centre);
    Shapes::instance().drawCircleEdge(mapping, c.x, c.y, radius * Palette::box2dToSpriteMult,
                                      colour.r, colour.g, colour.b, 1);
}

// The unnamed axis is ignored, so the rotation of a circle does not show.
void DebugDraw::DrawSolidCircle(const b2Vec2& centre, float radius, const b2Vec2&,
                                const b2Color& colour)
{
    const Vector2d c = toSprite(centre);
    Shapes::instance().drawFillCircle(mapping, c.x, c.y, radius * Palette::box2dToSpriteMult,
                                      colour.r, colour.g, colour.b, 0.5);
    DrawCircle(centre, radius, colour);
}

}
