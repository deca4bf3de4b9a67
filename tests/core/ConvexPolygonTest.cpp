/*
 * Checks convex outlines from their corners up to whole groups of polygons. An outline accepts
 * only corners that keep it convex; a polygon adds a surrounding circle and an owner whose
 * position and angle place it in the world; a group asks each of its polygons and combines the
 * answers. The computed place is kept for the frame, so tests that move a polygon or change its
 * owner have to declare it shared or force a new computation. Y grows downwards, which decides
 * what counts as clockwise and where a turn leads.
 */
#include "core/math/ConvexPolygon.h"
#include "core/files/XmlElement.h"
#include "core/math/ConvexPolygons.h"
#include "core/math/Placed.h"
#include "support/ExpectNear.h"

#include <gtest/gtest.h>

#include <cmath>

// In the level editor, createRect and intersect find what a click or a selection covers.

using namespace BGUI;
using support::expectNear;

namespace {

// Polygons are given its address and ask it for its place later, so it has to outlive their use,
// and a test may move it after setElement().
struct Owner : Placed {
    Vector2d pos;
    double angle = 0;

    Vector2d getPos() const override { return pos; }
    double getAngle() const override { return angle; }
};

ConvexPolygon rect(double x1, double y1, double x2, double y2)
{
    ConvexPolygon polygon;
    polygon.createRect(x1, y1, x2, y2);
    return polygon;
}

ConvexPolygon square(double x, double y, double size = 1)
{
    return rect(x, y, x + size, y + size);
}

// The order and the first corner count too. The sizes are compared with an ASSERT because the loop
// would otherwise index past the end of expected.
void expectPoints(const ConvexPolygon& polygon, const Outline& expected)
{
    ASSERT_EQ(polygon.getNumPoints(), static_cast<int>(expected.size()));
    for (int i = 0; i < polygon.getNumPoints(); ++i)
        EXPECT_TRUE(polygon.getPoint(i).roughlyEqual(expected[i], 1e-9)) << "point " << i;
}

}

// The collision shapes of creatures are such outlines; with a dent, contacts are computed wrongly.
TEST(Outline, RefusesDents)
{
    Outline points;
    // Joined in this order, the sides would cross: one runs from (10, 10) to (0, 0), another from
    // (10, 0) to (0, 10). So new corners have to be sorted into the outline, not just appended.
    for (const Vector2d& p : {Vector2d(10, 10), Vector2d(0, 0), Vector2d(10, 0), Vector2d(0, 10)})
        EXPECT_TRUE(addConvexPoint(points, p));
    const Outline clockwise = {{0, 0}, {10, 0}, {10, 10}, {0, 10}};
    EXPECT_EQ(points, clockwise);

    EXPECT_FALSE(addConvexPoint(points, {5, 2})) << "a point inside was added";
    EXPECT_FALSE(addConvexPoint(points, {5, 0})) << "a point on an edge was added";
    // Corner 1 would move from (10, 0) across the diagonal to (2, 4) and leave a dent. The next
    // line names a corner that doesn't exist.
    EXPECT_FALSE(setConvexPoint(points, 1, {2, 4}));
    EXPECT_FALSE(setConvexPoint(points, 7, {0, 0}));
    // Comparing NAN with < or > is always false, so a test that merely looks for a wrong turn
    // would let it pass.
    EXPECT_FALSE(setConvexPoint(points, 1, {NAN, 0}));
    EXPECT_FALSE(addConvexPoint(points, {NAN, 0}));
    EXPECT_EQ(points, clockwise);

    EXPECT_FALSE(isConvex({{0, 0}, {5, 5}, {10, 10}})) << "a line counts as convex";
    EXPECT_TRUE(isConvex({{0, 10}, {10, 10}, {10, 0}, {0, 0}}))
        << "the other way round, it isn't convex";
    EXPECT_FALSE(isConvex({{0, 0}, {10, 10}, {10, 0}, {0, 10}})) << "crossed sides count as convex";
}

// For the circle around a ConvexPolygon, which is compared first to save time. Rectangles don't need this.
TEST(Outline, ATriangleHasACircleThroughItsCorners)
{
    Vector2d centre;
    double radius;
    // The angle at (0, 0) is a right one, so the centre is the middle of the longest side, which
    // is 5 long: (2, 1.5) with a radius of 2.5.
    circumscribeTriangle({0, 0}, {4, 0}, {0, 3}, centre, radius);
    expectNear(centre, {2, 1.5});
    EXPECT_NEAR(radius, 2.5, 1e-9);

    constexpr double farTooLarge = 500'000; // stands for a circle that doesn't exist
    // A real circle through these would have a radius of about 4,500; so thin a triangle is
    // already treated as having none.
    circumscribeTriangle({0, 0}, {4, 4}, {8, 8.01}, centre, radius);
    EXPECT_EQ(radius, farTooLarge) << "three points almost on a line have a circle";
}

// A click has no width, and would find nothing.
TEST(ConvexPolygon, ARectangleWithoutAWidthGetsALittle)
{
    ConvexPolygon polygon;
    // The corners may come in either order. Only the missing width is filled in, by 0.01 to each
    // side; the height stays 10, so the circle reaches from the middle (0, 5) to a corner.
    polygon.createRect(0, 10, 0, 0);
    expectPoints(polygon, {{-0.01, 0}, {0.01, 0}, {0.01, 10}, {-0.01, 10}});
    EXPECT_NEAR(polygon.getLocalRadius(), std::hypot(0.01, 5), 1e-9);
}

TEST(ConvexPolygon, ARegularOneHasItsCornersOnACircle)
{
    ConvexPolygon polygon;
    polygon.createNSided({3, 4}, 10, 5);
    EXPECT_EQ(polygon.getNumPoints(), 5);
    expectNear(polygon.getLocalCenterPos(), {3, 4});
    EXPECT_NEAR(polygon.getLocalRadius(), 10, 1e-9);

    // No sides also means that the five corners from before are gone.
    polygon.createNSided({}, 10, 0);
    EXPECT_EQ(polygon.getNumPoints(), 0);
}

TEST(ConvexPolygon, FollowsItsOwner)
{
    Owner owner;
    owner.pos = {100, 50};
    owner.angle = 90; // what was right is now up
    // It covers x 1 to 2 and y 0 to 1 beside its owner. The turn makes (x, y) into (y, -x), so it
    // then covers x 0 to 1 and y -2 to -1, to which the owner's (100, 50) is added.
    ConvexPolygon polygon = square(1, 0);
    polygon.setElement(&owner);

    double minX, maxX, minY, maxY;
    polygon.getExtents(minX, maxX, minY, maxY);
    EXPECT_NEAR(minX, 100, 1e-9);
    EXPECT_NEAR(maxX, 101, 1e-9);
    EXPECT_NEAR(minY, 50 - 2, 1e-9);
    EXPECT_NEAR(maxY, 50 - 1, 1e-9);
}

// Its place is computed once a frame, which saves time. One that several owners share can't do so.
TEST(ConvexPolygon, OnlyASharedOneFollowsWithinTheFrame)
{
    Owner owner;
    owner.pos = {100, 50};
    ConvexPolygon polygon = square(0, 0);
    polygon.setElement(&owner);
    const auto left = [&] {
        double minX, maxX, minY, maxY;
        polygon.getExtents(minX, maxX, minY, maxY);
        return minX;
    };
    // This first question computes the place and keeps it. No new frame begins in this test, so
    // moving the owner has no effect until the polygon is declared shared.
    EXPECT_NEAR(left(), 100, 1e-9);
    owner.pos = {0, 0};
    EXPECT_NEAR(left(), 100, 1e-9) << "its place is computed twice in a frame";
    polygon.setMultipleUsers(true);
    EXPECT_NEAR(left(), 0, 1e-9) << "a shared one stays at an earlier place";
}

TEST(ConvexPolygon, PushesTheShortestWayOut)
{
    // The push is what moves a out of b. In the first case they overlap by 0.25 across and 0.5
    // down, so the way to the left is the shortest. From inside the large square, the ways out are
    // 3 to the left, 9 to the right, 7 up and 6 down.
    const struct {
        const char* what;
        ConvexPolygon a, b;
        bool meet;
        Vector2d push;
    } cases[] = {
        {"side by side", square(0, 0), square(0.75, 0.5), true, {-0.25, 0}},
        {"from the other side", square(0.75, 0.5), square(0, 0), true, {0.25, 0}},
        {"inside", rect(1, 4, 3, 7), square(0, 0, 10), true, {-3, 0}},
        {"around", square(0, 0, 10), rect(1, 4, 3, 7), true, {3, 0}},
        {"inside, with a common side", rect(0, 1, 3, 9), square(0, 0, 10), true, {-3, 0}},
        {"touching", square(0, 0), square(1, 0), false, {}},
        {"within the circles only", square(0, 0, 10), square(10.5, 10.5, 10), false, {}},
        {"far apart", square(0, 0), square(3, 0), false, {}},
        {"empty", ConvexPolygon(), square(0, 0), false, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ConvexPolygon a = c.a, b = c.b;
        Vector2d push;
        EXPECT_EQ(a.intersect(&b, push), c.meet);
        expectNear(push, c.push);
    }
}

TEST(ConvexPolygon, TestsPointsAndSegments)
{
    ConvexPolygon polygon = square(0, 0, 10);
    EXPECT_TRUE(polygon.isPointInside({5, 5}));
    EXPECT_TRUE(polygon.isPointInside({9.9, 0.1}));
    EXPECT_FALSE(polygon.isPointInside({10, 5})) << "the edge counts as inside";
    EXPECT_FALSE(polygon.isPointInside({11, 5}));

    EXPECT_TRUE(polygon.intersectLineSegment(2, 2, 3, 3)) << "a line wholly inside was missed";
    EXPECT_TRUE(polygon.intersectLineSegment(-5, 5, 15, 6));
    // It passes the corner (0, 10) closely: at x = 0 it is already at y = 10.5.
    EXPECT_FALSE(polygon.intersectLineSegment(-5, 5, 5, 16));
    EXPECT_FALSE(ConvexPolygon().isPointInside({0, 0}));
    EXPECT_FALSE(ConvexPolygon().intersectLineSegment(0, 0, 0, 0));
}

TEST(ConvexPolygon, SweepsTheAreaItCovers)
{
    ConvexPolygon polygon = square(0, 0, 2);
    polygon.sweepPoly({10, 0});
    double minX, maxX, minY, maxY;
    polygon.getExtents(minX, maxX, minY, maxY);
    EXPECT_EQ(minX, 0);
    EXPECT_EQ(maxX, 12);
    // The area is a rectangle of 12 by 2, but the outline keeps two points more than that needs.
    EXPECT_EQ(polygon.getNumPoints(), 6);
    EXPECT_TRUE(polygon.isPointInside({6, 1}));
    EXPECT_FALSE(polygon.isPointInside({6, 2.5}));
}

// Without the circle around it, which is compared first, nothing meets a polygon.
TEST(ConvexPolygon, IsStoredWithItsCircle)
{
    const ConvexPolygon original = square(3, 4, 10);
    XmlElement element("convexpoly");
    original.writeXML(element);
    ConvexPolygon copy;
    copy.readXML(element);
    expectPoints(copy, {{3, 4}, {13, 4}, {13, 14}, {3, 14}});
    EXPECT_TRUE(copy.isPointInside({8, 9}));
}

TEST(ConvexPolygon, ADentedOneInAFileMeetsNothingAndIsNotWritten)
{
    // Built as bare XML, since an outline refuses such a corner: (2, 2) lies inside the triangle
    // of the other three.
    XmlElement dented("convexpoly");
    for (const Vector2d& p : {Vector2d(0, 0), Vector2d(10, 0), Vector2d(2, 2), Vector2d(0, 10)}) {
        XmlElement point("point");
        point.setDoubleAttribute("x", p.x);
        point.setDoubleAttribute("y", p.y);
        dented.insertEndChild(point);
    }
    ConvexPolygon unchecked;
    unchecked.readXML(dented);
    // The corners are kept as read, but the polygon answers no even for (1, 1), which lies within
    // them.
    EXPECT_EQ(unchecked.getNumPoints(), 4);
    EXPECT_FALSE(unchecked.isPointInside({1, 1}));
    XmlElement refused("convexpoly");
    unchecked.writeXML(refused);
    EXPECT_FALSE(refused.iterateChildren().isValid());
}

TEST(ConvexPolygons, AddUpTheirPushes)
{
    ConvexPolygons row, block;
    row.add(square(0, 0));
    row.add(square(0, 2));
    block.add(square(0.75, 0, 10));
    // Has the places computed anew before the polygons are asked.
    row.forceAbsRecompute();

    Owner here, there;
    Vector2d push;
    EXPECT_TRUE(row.checkIntersection(&block, &here, &there, push));
    // Each square of the row reaches 0.25 into the block, and the two pushes are summed.
    expectNear(push, {-0.25 - 0.25, 0});
}

TEST(ConvexPolygons, HoldThePointsOfEachButNotTheGapBetweenThem)
{
    ConvexPolygons row;
    row.add(square(0, 0));
    row.add(square(0, 2));
    row.forceAbsRecompute();

    const Owner here;
    EXPECT_TRUE(row.checkPointIntersection(&here, {0.5, 2.5}));
    EXPECT_FALSE(row.checkPointIntersection(&here, {0.5, 1.5}));
    // The lower square starts at 2 and is 1 high. A group without polygons has the extent 0.
    EXPECT_EQ(row.getLocalMaxExtentY(), 3);
    EXPECT_EQ(ConvexPolygons().getLocalMaxExtentY(), 0);
}

TEST(ConvexPolygons, AreStoredTogether)
{
    ConvexPolygons original;
    original.add(square(0, 0));
    original.add(square(5, 5, 2));
    XmlElement element("shape");
    element.insertEndChild(XmlElement("circle")); // no polygon, so it is passed over
    original.writeXML(element);

    ConvexPolygons copy;
    // Reading adds to what is there, so the smallest x is still -9 from this square.
    copy.add(square(-9, 0)); // stays
    // Makes the polygons that are read shared, so that they follow whichever owner is passed with
    // a question. Both owners are asked within one frame, where a kept place would miss the
    // second.
    constexpr bool haveSeveralOwners = true;
    copy.readXML(element, haveSeveralOwners);
    EXPECT_EQ(copy.getLocalMinExtentX(), -9);
    EXPECT_EQ(copy.getLocalMaxExtentX(), 5 + 2);

    Owner here, there;
    there.pos = {100, 0};
    EXPECT_TRUE(copy.checkPointIntersection(&here, {6, 6}));
    EXPECT_TRUE(copy.checkPointIntersection(&there, {100 + 6, 6}))
        << "they stay with their first owner";
}
