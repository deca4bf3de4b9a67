#include "world/physics/DebugDraw.h"

#include "graphics/SpriteToScreen.h"
#include "support/Stage.h"

#include <gtest/gtest.h>

// With a developer switch, the game shows what collides.
TEST(DebugDraw, ShowsShapesOfThePhysicsWorldInTheView)
{
    support::Stage stage({200, 200});
    SpriteToScreen view;
    view.set(100, 100, 200, 200, 0, 0, 200, 200); // 2 pixels a unit

    BGUI::DebugDraw draw;
    draw.setSpriteToScreen(&view);
    // The upper right half of the picture. A unit of the physics world is 33 1/3 units of a level.
    const b2Vec2 triangle[] = {{3.3f, 3.3f}, {5.4075f, 3.3f}, {5.4075f, 5.4f}};
    stage.draw([&] {
        draw.DrawSolidPolygon(triangle, 3, b2Color(1, 0, 0));
        draw.DrawSegment(triangle[0], triangle[2], b2Color(0, 1, 0));
    });
    EXPECT_EQ(stage.headless.pixel(120, 60), (support::Pixel{102, 0, 0, 255})) << "its inside";
    EXPECT_EQ(stage.headless.pixel(60, 120), (support::Pixel{0, 0, 0, 255})) << "beside it";
    EXPECT_GT(stage.headless.pixel(160, 100)[0], 200) << "its outline is no brighter";
}
