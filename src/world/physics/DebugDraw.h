#pragma once

#include <box2d/b2_draw.h>

class SpriteToScreen;

namespace BGUI {

// Shows the collision shapes of a physics world through a view, for developers. The element engine
// hands it the view around each draw.
class DebugDraw : public b2Draw {
public:
    void setSpriteToScreen(const SpriteToScreen* newMapping) { mapping = newMapping; }

    void DrawPolygon(const b2Vec2* vertices, int32 count, const b2Color& colour) override;
    void DrawSolidPolygon(const b2Vec2* vertices, int32 count, const b2Color& colour) override;
    void DrawCircle(const b2Vec2& centre, float radius, const b2Color& colour) override;
    void DrawSolidCircle(const b2Vec2& centre, float radius, const b2Vec2& axis,
                         const b2Color& colour) override;

    void DrawSegment(const b2Vec2&, const b2Vec2&, const b2Color&) override {}
    void DrawTransform(const b2Transform&) override {}
    void DrawPoint(const b2Vec2&, float, const b2Color&) override {}

private:
    const SpriteToScreen* mapping = nullptr; // not owned
};

}
