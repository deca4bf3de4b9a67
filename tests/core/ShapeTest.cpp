/*
 * Checks how circles and rectangles follow their owner and whether two of them meet. A shape keeps
 * its place relative to its owner, and after the owner's position, angle, scale and flip are set,
 * computeAbs works out the absolute values that the getters return. The intersection tests ask
 * each pair in both orders.
 */
#include "core/math/AARect.h"
#include "core/math/Circle.h"
#include "core/math/RotRect.h"
#include "support/ExpectNear.h"

#include <gtest/gtest.h>

// Creatures collide with the shapes of the physics, not with these.

using namespace BGUI;

// The angle is rounded to a quarter turn: 45 stays at 0, 100 becomes 90 and 316 a full turn. The
// rectangle turns about its owner, not its own middle. For 100, the corners {1, 2} and {3, 5} go
// to {2, -1} and {5, -3}, and are then sorted again so that x1 and y1 are the smaller ones.
TEST(Shape, RectanglesTurnInQuarters)
{
    const struct {
        double angle, x1, y1, x2, y2;
    } cases[] = {
        {45, 1, 2, 3, 5},    {100, 2, -3, 5, -1}, {180, -3, -5, -1, -2},
        {-90, -5, 1, -2, 3}, {316, 1, 2, 3, 5},   {720, 1, 2, 3, 5},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.angle);
        AARect rect({}, 1, 2, 3, 5);
        rect.setAngle(c.angle);
        rect.setWorldPos({10, 20});
        rect.setScale(2);
        rect.computeAbs();
        EXPECT_EQ(rect.getAbsX1(), 10 + 2 * c.x1);
        EXPECT_EQ(rect.getAbsY1(), 20 + 2 * c.y1);
        EXPECT_EQ(rect.getAbsX2(), 10 + 2 * c.x2);
        EXPECT_EQ(rect.getAbsY2(), 20 + 2 * c.y2);
    }
}

TEST(Shape, TurnsGrowsAndFlipsWithItsOwner)
{
    // The order of flip and turn matters: turning first and flipping afterwards would put the
    // circle above its owner, at {100, 94}.
    Circle circle({3, 0}, 1); // beside its owner, on the right
    circle.setWorldPos({100, 100});
    circle.setAngle(90);
    circle.setScale(2);
    circle.setFlip(true, false);
    circle.computeAbs();
    // The flip puts it on the left, and a quarter turn counter-clockwise then puts it below.
    support::expectNear(circle.getAbsPos(), {100, 100 + 2 * 3});
    EXPECT_EQ(circle.getAbsRadius(), 2);
}

TEST(Shape, MeetsOthersOfEveryKindWhereTheyOverlap)
{
    const Circle unit({}, 1);
    const AARect square({}, -1, -1, 1, 1);
    // The turned corners have to be worked out by computeAbs before the rectangle is compared.
    const auto turned = [](Vector2d pos, double width, double height, double angle) {
        RotRect rect(pos, width, height, angle);
        rect.computeAbs();
        return rect;
    };
    // The references keep the temporary shapes alive as long as the array, because braces
    // initialize this plain struct directly. With a constructor that took the shapes, they would
    // dangle.
    const struct {
        const char* what;
        const Shape& a;
        const Shape& b;
        bool meet;
    } cases[] = {
        {"circles that touch", unit, Circle({2, 0}, 1), false},
        {"circles", unit, Circle({1.9, 0}, 1), true},
        {"a circle beside a rectangle", unit, AARect({}, 0.9, -5, 3, 5), true},
        {"a circle beyond a corner", unit, AARect({}, 0.8, 0.8, 3, 3), false},
        {"a circle at a corner", unit, AARect({}, 0.7, 0.7, 3, 3), true},
        {"rectangles with a common edge", square, AARect({}, 1, -1, 3, 1), true},
        {"rectangles apart", square, AARect({}, 1.1, -1, 3, 1), false},
        {"a circle at the side of a tilted one", unit, turned({2, 0}, 2, 2, 45), true},
        {"a circle off a tilted one", unit, turned({2, -2}, 2, 2, 45), false},
        {"a circle along a tilted one", unit, turned({2, -2}, 4, 1, 45), true},
        {"a circle across a tilted one", unit, turned({2, 2}, 4, 1, 45), false},
        {"tilted ones", turned({}, 2, 2, 0), turned({2.3, 0}, 2, 2, 45), true},
        {"tilted ones apart", turned({}, 2, 2, 0), turned({2.5, 0}, 2, 2, 45), false},
        {"long ones side by side", turned({}, 10, 1, 45), turned({2, 2}, 10, 1, 45), false},
        {"long ones in a row", turned({}, 10, 1, 45), turned({2, -2}, 10, 1, 45), true},
        {"an upright and a tilted rectangle", square, turned({}, 2, 2, 45), false},
    };
    // Two borders are fixed by the cases: circles whose distance equals the sum of their radii
    // don't meet, but rectangles that share an edge do. At a corner the true distance counts: 0.8
    // both ways is 1.13 from the middle, beyond the radius of 1, and 0.7 is 0.99.
    for (const auto& c : cases) {
        EXPECT_EQ(c.a.intersect(&c.b), c.meet) << c.what;
        EXPECT_EQ(c.b.intersect(&c.a), c.meet) << c.what << ", the other way round";
    }
}
