#include "world/physics/LookAhead.h"

#include "support/LevelStandIns.h"
#include "world/physics/ShapeDefConPoly.h"

#include <gtest/gtest.h>

using BGUI::Vector2d;

namespace {

// 100 long, and with 10 above and 30 below its middle.
struct Whale : support::Fish {
    Whale()
    {
        pos = {1000, 500};
        side = 100;
        const auto box = std::make_shared<ShapeDefConPoly>();
        for (const Vector2d& corner : {Vector2d(-0.5, -0.1), {0.5, -0.1}, {0.5, 0.3}, {-0.5, 0.3}})
            box->addPoint(corner, true);
        shape.getShapes().push_back(box);
        body = shape.createB2Body(ocean, pos, 0, false, 0, 0, *this, side, false, false, false, 1,
                                  0, 0);
    }
    double getAngle() const override { return angle; }
    bool getFlipY() const override { return flipY; }
    const ShapeDefs& getCollisionShapes() const override { return shape; }

    const std::shared_ptr<b2World> ocean = std::make_shared<b2World>(b2Vec2(0, 0));
    ShapeDefs shape;
    double angle = 0;
    bool flipY = false;
};

}

// Creatures see what lies in their way by three rays: from their middle, and along both sides of their outline. The
// rays reach as far beyond the outline as the creature gets in a second at the mean of its speed and its highest one.
TEST(LookAhead, CoversTheWholeWidthOfTheCreatureAlongItsHeading)
{
    const struct {
        const char* what;
        bool directed; // it heads where it points, not where it moves
        double angle;
        bool flipY;
        Vector2d vel;       // world units a second
        double maxSpeed;    // in widths of the creature, which is 100 wide
        Vector2d heading;   // one unit
        double left, right; // of the middle, where the outer rays run
        double reach;       // from the middle: to the front of the outline, and on
    } cases[] = {
        {"ahead", true, 0, false, {}, 2, {1, 0}, 10, 30, 50 + 100},
        {"up the screen", true, 90, false, {}, 2, {0, -1}, 10, 30, 50 + 100},
        {"mirrored", true, 90, true, {}, 2, {0, -1}, 30, 10, 50 + 100},
        {"drifting up", false, 0, false, {0, -100}, 2, {0, -1}, 50, 50, 10 + 150},
        {"pointing ahead, drifting up", true, 0, false, {0, -100}, 2, {1, 0}, 10, 30, 50 + 150},
        {"as good as still", false, 90, false, {0.3, 0}, 0, {0, -1}, 10, 30, 50 + 1},
        {"with a senseless speed", true, 0, false, {}, 1e9, {1, 0}, 10, 30, 50 + 1e6},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Whale whale;
        whale.directedTravel = c.directed;
        whale.angle = c.angle;
        whale.flipY = c.flipY;
        whale.body->SetLinearVelocity(units::toPhysics(c.vel));
        support::Searcher searcher(&whale);
        searcher.maxSpeed = c.maxSpeed;

        const LookAhead ahead(searcher, 1, 0);
        const Vector2d toTheRight(-c.heading.y, c.heading.x);
        const auto along = [&](const Vector2d& p, const Vector2d& direction) {
            const Vector2d way = p - whale.pos;
            return way.x * direction.x + way.y * direction.y;
        };
        const double sides[] = {0, -c.left, c.right};
        for (int i = 0; i < 3; ++i) {
            SCOPED_TRACE(i);
            EXPECT_NEAR(along(ahead.rays[i].from, toTheRight), sides[i], 1e-3);
            EXPECT_NEAR(along(ahead.rays[i].to, toTheRight), sides[i], 1e-3);
            EXPECT_NEAR(along(ahead.rays[i].to, c.heading), c.reach, 1e-3);
        }
        EXPECT_NEAR(ahead.distanceTo(whale.pos + c.heading * 7), 7, 1e-6);
    }
}
