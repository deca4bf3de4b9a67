/*
 * Checks collision shapes from their corners to the Box2D bodies that are made of them. Small
 * helpers build circles and polygons and join them into a ShapeDefs, which the tests then measure,
 * draw, write to files and read back, or turn into a body. Level units go in, and sizes in the
 * body come out multiplied by the scale and by physicsUnits. A body is made either by createB2Body
 * in one call, or in steps that must keep their order: createB2BodyNoAdd, then addShapesToBody,
 * then postAddB2Body.
 */
#include "world/physics/ShapeDefs.h"
#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "graphics/SpriteToScreen.h"
#include "support/ExpectNear.h"
#include "support/FinerLevel.h"
#include "support/GameFolders.h"
#include "support/LevelStandIns.h"
#include "support/Stage.h"
#include "world/physics/ShapeDefCircle.h"
#include "world/physics/ShapeDefConPoly.h"
#include "world/physics/Units.h"

#include <gtest/gtest.h>

#include <box2d/b2_circle_shape.h>
#include <box2d/b2_fixture.h>
#include <box2d/b2_polygon_shape.h>

#include <cmath>
#include <random>

using BGUI::Vector2d;
using support::expectNear;

namespace {

// Adds the points one by one, with no limit to their number. The shape keeps itself convex as it
// grows, so it can end up with fewer corners than were given, and in another order.
std::shared_ptr<ShapeDefConPoly> polygon(const std::vector<Vector2d>& points)
{
    auto shape = std::make_shared<ShapeDefConPoly>();
    for (const Vector2d& point : points)
        shape->addPoint(point, false);
    return shape;
}

// Takes half sizes: box(5, 6, 10, 2) reaches from -5 to 15 and from 4 to 8. The corners run
// clockwise on a screen where y points down.
std::shared_ptr<ShapeDefConPoly> box(double x, double y, double halfWidth, double halfHeight)
{
    return polygon({{x - halfWidth, y - halfHeight},
                    {x + halfWidth, y - halfHeight},
                    {x + halfWidth, y + halfHeight},
                    {x - halfWidth, y + halfHeight}});
}

std::shared_ptr<ShapeDefCircle> circle(double x, double y, double radius)
{
    auto shape = std::make_shared<ShapeDefCircle>();
    shape->setCenter({x, y});
    shape->setRadius(radius);
    return shape;
}

// The list shares the shapes with the caller and doesn't copy them. It has no simple outline until
// generateSmallScale is called.
ShapeDefs listOf(const std::vector<std::shared_ptr<ShapeDef>>& shapes)
{
    ShapeDefs defs;
    defs.getShapes() = shapes;
    return defs;
}

void expectSame(const ShapeDefs& got, const ShapeDefs& expected)
{
    // A failed ASSERT in here leaves just this lambda, so the shapes that follow are still
    // compared. It keeps the loop from reading past the shorter list of corners.
    const auto expectSameShape = [](const ShapeDef& a, const ShapeDef& b) {
        EXPECT_EQ(a.getTypeName(), b.getTypeName());
        const std::vector<Vector2d> corners = a.getCorners();
        const std::vector<Vector2d> expectedCorners = b.getCorners();
        ASSERT_EQ(corners.size(), expectedCorners.size());
        for (std::size_t i = 0; i < corners.size(); ++i)
            expectNear(corners[i], expectedCorners[i], 1e-5); // XML keeps six digits
    };
    // The lists must be equally long before they are compared by index.
    ASSERT_EQ(got.getShapes().size(), expected.getShapes().size());
    for (std::size_t i = 0; i < got.getShapes().size(); ++i)
        expectSameShape(*got.getShapes()[i], *expected.getShapes()[i]);
    // Either both have a simple outline or neither has. After this, one check for null is enough
    // for the two.
    ASSERT_EQ(got.getSmallShape() != nullptr, expected.getSmallShape() != nullptr);
    if (got.getSmallShape())
        expectSameShape(*got.getSmallShape(), *expected.getSmallShape());
}

constexpr double physicsUnits = units::spriteToBox2dMult; // for each unit of a level

class BodyTest : public testing::Test {
protected:
    // The place, the angle and the friction of 0.5 and restitution of 0.25 are fixed, so that the
    // tests can check them in the finished body.
    PhysicsBody make(const ShapeDefs& shapes, double scale = 1, bool mirror = false)
    {
        return shapes.createB2Body(world, {100, 200}, 90, mirror, 0, 0, owner, scale, false, false,
                                   false, 1, 0.5, 0.25);
    }

    // It has no gravity, so a body changes its speed through damping alone.
    const std::shared_ptr<b2World> world = std::make_shared<b2World>(b2Vec2(0, 0));
    // Bodies point back to it, so it must outlive those that the tests make.
    support::Stone owner;
};

}

TEST(ShapeDef, KeepsPolygonsConvexAndClockwise)
{
    // Four of the points are the corners of a square. (5, 5) lies on the diagonal of the first
    // three and (5, 2) inside the square, so neither stays. Clockwise from (0, 0), corner 2 is
    // (10, 10), whatever the order in which they came.
    const auto shape = polygon({{10, 10}, {0, 0}, {10, 0}, {5, 5}, {0, 10}, {5, 2}});
    expectNear(shape->getPoint(0), {0, 0});
    expectNear(shape->getPoint(2), {10, 10});
    EXPECT_EQ(shape->getNumPoints(), 4);
    // An index past the end doesn't wrap around: 9 modulo 4 would give corner 1, which is (10, 0).
    expectNear(shape->getPoint(9), {0, 0});
    EXPECT_EQ(shape->getArea(), 100);
}

// The physics library takes no more.
TEST(ShapeDef, HasEightCornersAtMostIfLimited)
{
    ShapeDefConPoly limited, free;
    for (int i = 0; i < 12; ++i) {
        Vector2d corner;
        // The corners stand on a circle, 30 degrees apart, so all twelve are needed for a convex
        // outline and none is dropped as lying inside.
        corner.setPolar(10, i * 30);
        limited.addPoint(corner, true);
        free.addPoint(corner, false);
    }
    EXPECT_EQ(limited.getNumPoints(), 8);
    EXPECT_EQ(free.getNumPoints(), 12);
}

// The files of creatures and things name the kind of each collision shape.
TEST(ShapeDef, AnUnknownKindMakesNoShape)
{
    EXPECT_EQ(ShapeDef::createShape("star"), nullptr);
}

// Creatures look ahead from the front and both sides of their shape.
TEST(ShapeDef, TellsItsFrontAndSidesForAHeading)
{
    // The box reaches from x = 0 to 20 and 2 up and down, the circle 5 in all directions. So the
    // front comes from one shape and the sides from the other.
    const ShapeDefs shapes = listOf({box(10, 0, 10, 2), circle(0, 0, 5)});

    // The front is a distance along the heading, while top and bottom are the points farthest to
    // its left and right.
    ShapeEdges edges = shapes.getEdges(0, false);
    expectNear(edges.top, {0, -5});
    expectNear(edges.bottom, {0, 5});
    EXPECT_NEAR(edges.front, 20, 1e-9);

    edges = shapes.getEdges(90, false); // up the screen, where only the circle reaches
    // Heading up, the left side is the circle's edge at x = -5, and the right side is the far end
    // of the box at 20. The tolerance is for the sine and cosine of 90 degrees, which are not
    // quite exact.
    EXPECT_NEAR(edges.front, 5, 1e-9);
    EXPECT_NEAR(edges.top.x, -5, 1e-9);
    EXPECT_NEAR(edges.bottom.x, 20, 1e-9);

    expectNear(shapes.getMaxPointY(), {0, 5});
}

TEST(ShapeDef, WithoutShapesTheOwnersMiddleCounts)
{
    // An empty list has no farthest point and no area to choose from, but callers still get a
    // usable point.
    expectNear(ShapeDefs().getEdges(30, true).top, {0, 0});
    expectNear(ShapeDefs().getRandomPoint(), {0, 0});
}

// Creatures that roam in an area swim to such points.
TEST(ShapeDef, RandomPointsLieWithinAndFavourTheLarge)
{
    // The areas are 5000 and about 314, so the triangle should get about 1880 of the 2000 points.
    // The limits below are so far from this that chance doesn't reach them.
    const auto triangle = polygon({{0, 0}, {100, 0}, {0, 100}});
    const auto small = circle(500, 0, 10);
    const ShapeDefs shapes = listOf({triangle, small});
    int inTriangle = 0;
    for (int i = 0; i < 2000; ++i) {
        const Vector2d p = shapes.getRandomPoint();
        // The small margin lets points on an edge count when rounding puts them just outside.
        const bool isInTriangle = p.x > -1e-9 && p.y > -1e-9 && p.x + p.y < 100 + 1e-9;
        EXPECT_TRUE(isInTriangle || (p - Vector2d(500, 0)).getR() <= 10) << p.x << ", " << p.y;
        inTriangle += isInTriangle;
    }
    EXPECT_GT(inTriangle, 1700) << "the triangle gets too little for 94 % of the area";
    EXPECT_LT(inTriangle, 2000) << "the circle gets nothing";
}

// With a developer switch, the game shows the shapes of walls and areas.
TEST(ShapeDef, IsDrawnMirroredThenTurnedThenScaled)
{
    support::Stage stage({60, 60});
    SpriteToScreen view;
    view.set(0, 0, 60, 60, 0, 0, 60, 60);
    // Tells whether the shape covers one chosen pixel. For (10, 4) the steps lead to (-4, -10),
    // doubled to (-8, -20), and from the middle (30, 30) to pixel (22, 10). Turning before
    // mirroring would end elsewhere.
    const auto drawn = [&](const ShapeDef& shape) {
        stage.draw([&] { shape.draw(view, {30, 30}, 90, 2, true, {1, 1, 1, 1}, true); });
        // (10, 4) goes to (10, -4), then to (-4, -10), and away from the middle
        return stage.headless.pixel(22, 10)[0] == 255;
    };
    EXPECT_TRUE(drawn(*circle(10, 4, 1.5)));
    EXPECT_TRUE(drawn(*box(10, 4, 3, 3)));
    // This one is mirrored to (10, 4) and comes out at (38, 10), so the pixel stays dark.
    EXPECT_FALSE(drawn(*circle(10, -4, 1.5)));
}

// Play has moved on into a level twice as fine, in which the last one began at (100, 0).
TEST(ShapeDef, ConvertsIntoTheLevelThatWasLeft)
{
    // The offset has to go before the halving: (110 - 100) / 2 is 5. The radius is a length
    // without a place, so it is just halved.
    const auto shape = circle(100 + 10, 20, 8);
    shape->convertOldToCurrent(support::FinerLevel({100, 0}));
    expectNear(shape->getCenter(), {10 / 2, 20 / 2});
    EXPECT_EQ(shape->getRadius(), 8 / 2);
}

TEST(ShapeDefs, HaveOneSimpleOutlineForSmallOwners)
{
    // Together these reach from x = -10 to 40. The outline has few corners, so it may cut the
    // round ends a little, hence the tolerance of 1.
    ShapeDefs shapes = listOf({circle(0, 0, 10), circle(30, 0, 10), box(15, 0, 15, 10)});
    shapes.generateSmallScale();
    ASSERT_TRUE(shapes.getSmallShape());
    EXPECT_LE(shapes.getSmallShape()->getCorners().size(), 7u);
    EXPECT_NEAR(shapes.getSmallShape()->getExtentX2(), 40, 1);

    // A single shape needs no simpler form. Generating again must also drop the outline of the
    // earlier three, which would no longer fit.
    shapes.getShapes().resize(1);
    shapes.generateSmallScale();
    EXPECT_FALSE(shapes.getSmallShape());
}

TEST(ShapeDefs, ReadBackFromXmlAndBinary)
{
    support::GameFolders folders;
    const std::string path = folders.prefs.path() + "shapes.bin";
    ShapeDefs original = listOf({circle(1, 2, 3.5), box(15, 0, 15, 10)});
    original.generateSmallScale();

    BGUI::XmlElement element("shapes");
    original.writeXML(element);
    ShapeDefs copy;
    copy.readXML(element, true);
    expectSame(copy, original);
    // Reading adds to what is there, so the two shapes become four. To replace a list, read into
    // an empty one.
    copy.readXML(element, true);
    EXPECT_EQ(copy.getShapes().size(), 4u) << "the reader replaced the shapes that were there";

    BGUI::BinaryFile file;
    ASSERT_TRUE(file.openWriteFile(path));
    original.writeBinary(file);
    ASSERT_TRUE(file.close());
    const std::string whole = host::files::read(path);
    // Tries the file cut off after each byte. A reader that trusted a count or a length in a
    // damaged file could run past its end, and here each such place gets its turn.
    for (std::size_t length = 1; length <= whole.size(); ++length) {
        ASSERT_TRUE(host::files::writeAtomic(path, whole.substr(0, length)));
        ASSERT_TRUE(file.openReadFile(path));
        ShapeDefs read;
        read.readBinary(file, true);
        // Errors in reading are gathered and told by close, so the result of readBinary can be
        // relied on only after this has returned true.
        EXPECT_EQ(file.close(), length == whole.size()) << "cut to " << length;
        if (length == whole.size())
            expectSame(read, original);
    }
}

TEST(ShapeDefs, PolygonsKeepEveryCornerInAFile)
{
    std::mt19937 random(1);
    // Few values and a step of 0.1, which a double can't hold exactly, give many points that
    // coincide or are in line but for rounding. The generator is captured by reference, or each
    // call would not advance the shared sequence.
    const auto onAGrid = [&random] { return double(random() % 7) * 0.1; }; // often in line
    for (int i = 0; i < 300; ++i) {
        std::vector<Vector2d> points(6);
        for (Vector2d& point : points)
            point = {onAGrid(), onAGrid()};
        const auto original = polygon(points);
        // The polygon may have fewer than six corners by now, so some of these indexes lie past
        // its end, and setPoint must cope with that. Moving a corner can also bring three of them
        // into line.
        for (int drag = 0; drag < 5; ++drag)
            original->setPoint(int(random() % 6), {onAGrid(), onAGrid()});

        BGUI::XmlElement element("shape");
        original->writeXML(element);
        ShapeDefConPoly copy;
        // The file rounds its numbers, so a corner that just stood out may look in line when it is
        // read. The reader must keep it all the same, or the shape would change each time it is
        // saved.
        copy.readXML(element, true);
        EXPECT_EQ(copy.getNumPoints(), original->getNumPoints()) << "polygon " << i;
    }
}

TEST(ShapeDefs, AnUnknownKindIsSkippedOrEndsTheFile)
{
    BGUI::XmlElement element("shapes");
    // The unknown kind comes first, to show that the reader goes on to the next child after it.
    for (const char* type : {"star", "circle"}) {
        BGUI::XmlElement child("shape");
        child.setAttribute("type", type);
        element.insertEndChild(child);
    }
    ShapeDefs shapes;
    shapes.readXML(element, true);
    ASSERT_EQ(shapes.getShapes().size(), 1u);
    // Neither a centre nor a radius was written, so the circle lies at the origin with its usual
    // radius of 10.
    EXPECT_EQ(shapes.getShapes()[0]->getExtentX2(), 10) << "the radius of a circle without one";

    support::GameFolders folders;
    BGUI::BinaryFile file;
    ASSERT_TRUE(file.openWriteFile(folders.prefs.path() + "shapes.bin"));
    // Announces one shape and names a kind that doesn't exist. In XML such a child can be stepped
    // over, but here nothing tells how many bytes it takes, so reading can't go on and close
    // reports it.
    file.writeInt(1);
    file.writeString("star");
    file.writeBoolean(false);
    ASSERT_TRUE(file.close());
    ASSERT_TRUE(file.openReadFile(folders.prefs.path() + "shapes.bin"));
    ShapeDefs none;
    none.readBinary(file, true);
    EXPECT_FALSE(file.close());
    EXPECT_TRUE(none.getShapes().empty());
}

// Flash knows no polygons.
TEST(ShapeDefs, ExportPolygonsToFlashAsRectanglesOfAboutTheirSize)
{
    // The hexagon first loses (20, 0), as the edge from there to (21, 1) is the shortest. Now the
    // edge from (-1, 4) to (0, 0) is, and (-1, 4) goes. With (0, 0), (21, 1), (21, 10) and (0, 10)
    // left, the middle is 42 / 4 = 10.5 and the height (9 + 10) / 2 = 9.5. For the triangle, the
    // doubled corner makes one side 0 long, so its width is 10 / 2 = 5.
    const struct {
        const char* what;
        std::shared_ptr<ShapeDefConPoly> shape;
        double centreX, width, height;
    } cases[] = {
        {"a box", box(5, 6, 10, 2), 5, 20, 4},
        // The last corner counts twice, and opposite sides are averaged.
        {"a triangle", polygon({{0, 0}, {10, 0}, {0, 10}}), (0 + 10 + 0 + 0) / 4.0, (10 + 0) / 2.0,
         (std::hypot(10, 10) + 10) / 2},
        // The corner before the shortest edge goes, until four are left.
        {"a hexagon", polygon({{0, 0}, {20, 0}, {21, 1}, {21, 10}, {0, 10}, {-1, 4}}),
         (0 + 21 + 21 + 0) / 4.0, (std::hypot(21, 1) + 21) / 2, (9 + 10) / 2.0},
    };
    for (const auto& [what, shape, centreX, width, height] : cases) {
        SCOPED_TRACE(what);
        BGUI::XmlElement element("shapes");
        listOf({shape}).writeFlashXML(element);
        const BGUI::XmlElement rectangle = element.iterateChildren("rotrect");
        const auto attribute = [&rectangle](const char* name) {
            // A missing attribute leaves this as it is, and then no comparison can succeed.
            double value = NAN;
            rectangle.queryDoubleAttribute(name, value);
            return value;
        };
        EXPECT_NEAR(attribute("posx"), centreX, 1e-5);
        EXPECT_NEAR(attribute("width"), width, 1e-5);
        EXPECT_NEAR(attribute("height"), height, 1e-5);
    }
}

TEST(ShapeDefs, ExportAnUprightBoxToFlashWithoutTurningIt)
{
    BGUI::XmlElement element("shapes");
    listOf({box(5, 6, 10, 2)}).writeFlashXML(element);
    // Starts at a wrong value, so that a missing attribute can't pass for an angle of 0.
    double angle = 1;
    element.iterateChildren("rotrect").queryDoubleAttribute("angle", angle);
    // A rectangle that is turned by 180 degrees looks the same, so this is accepted too.
    EXPECT_NEAR(std::fmod(angle, 180), 0, 1e-5);
}

TEST_F(BodyTest, IsPlacedInPhysicsUnits)
{
    constexpr double scale = 2;
    const PhysicsBody body = make(listOf({box(10, 2, 10, 1), circle(0, 4, 5)}), scale, true);
    EXPECT_NEAR(body->GetPosition().x, 100 * physicsUnits, 1e-6);
    EXPECT_NEAR(body->GetPosition().y, 200 * physicsUnits, 1e-6);
    // The sign changes because a heading of 90 points up the screen, where y gets smaller.
    EXPECT_NEAR(body->GetAngle(), -M_PI / 2, 1e-6);
    EXPECT_EQ(elementOf(*body), &owner);

    // Box2D puts each new fixture at the head of its list, so the circle comes before the box. The
    // casts below rely on this order.
    const b2Fixture* fixture = body->GetFixtureList(); // the last one first
    const auto& round = static_cast<const b2CircleShape&>(*fixture->GetShape());
    // Mirroring and scale go into the shape itself, while the turn of 90 degrees is left to the
    // body. So the centre (0, 4) becomes (0, -8) in level units, and not a point to the side.
    EXPECT_NEAR(round.m_p.y, -4 * scale * physicsUnits, 1e-6) << "it isn't mirrored";
    EXPECT_NEAR(round.m_radius, 5 * scale * physicsUnits, 1e-6);
    EXPECT_EQ(fixture->GetFriction(), 0.5f);
    EXPECT_EQ(fixture->GetRestitution(), 0.25f);

    const auto& flat = static_cast<const b2PolygonShape&>(*fixture->GetNext()->GetShape());
    EXPECT_EQ(flat.m_count, 4);
    EXPECT_NEAR(flat.m_centroid.x, 10 * scale * physicsUnits, 1e-5);
    EXPECT_NEAR(flat.m_centroid.y, -2 * scale * physicsUnits, 1e-5) << "it isn't mirrored";
}

TEST_F(BodyTest, TakesPolygonsOfEitherWinding)
{
    const auto triangle = polygon({{0, 0}, {100, 0}, {0, 100}});
    // The third corner crosses the line through the other two, which turns the winding round
    // without adding a corner.
    triangle->setPoint(2, {0, -100}); // across the other side
    const PhysicsBody body = make(listOf({triangle}));
    EXPECT_EQ(body->GetFixtureList()->GetType(), b2Shape::e_polygon);
}

// The physics library takes no polygon as thin as this. The one that replaces it must not be felt far beside it.
TEST_F(BodyTest, ALongThinPolygonStaysLongAndThin)
{
    // The corners reach from x = -0.762843 to 0.755307, and half of that length is 0.759. The
    // third corner lies almost exactly on the line between the other two.
    constexpr double halfLength = 0.759; // in widths of the owner
    const auto sliver =
        polygon({{0.755307, -0.562971}, {-0.762843, 0.568588}, {-0.041273, 0.030763}});
    for (double width = 100; width < 20'000; width += 100) {
        // The body is made without shapes, so that the sliver can be added with the owner's width
        // as its scale.
        const PhysicsBody body =
            ShapeDefs::createB2BodyNoAdd(world, {}, 0, 0, 0, owner, false, false);
        listOf({sliver}).addShapesToBody(*body, false, width, false, false, 1, 0, 0);
        ShapeDefs::postAddB2Body(*body);

        const b2Fixture& fixture = *body->GetFixtureList();
        b2AABB bounds;
        fixture.GetShape()->ComputeAABB(&bounds, body->GetTransform(), 0);
        EXPECT_NEAR(bounds.GetExtents().x, halfLength * width * physicsUnits, 0.1) << width;
        // The body is at the origin and the sliver runs through it, falling to one side. This
        // point is about 0.7 from that line, so a thick replacement would cover it.
        EXPECT_FALSE(fixture.TestPoint({0.5f, 0.5f})) << "it is thick at a width of " << width;
    }
}

TEST_F(BodyTest, BalancesAtTheCentreOfItsShapes)
{
    // Two circles of the same size weigh the same, so the balance lies halfway, at 15, and not at
    // the owner's middle.
    const PhysicsBody body = make(listOf({circle(0, 0, 10), circle(30, 0, 10)}));
    EXPECT_NEAR(body->GetLocalCenter().x, (0 + 30) / 2 * physicsUnits, 1e-5);
}

TEST_F(BodyTest, TurnsUnlessItsRotationIsFixed)
{
    for (const bool isFixed : {false, true})
        EXPECT_EQ(ShapeDefs::createB2BodyNoAdd(world, {}, 0, 0, 0, owner, isFixed, false)
                      ->IsFixedRotation(),
                  isFixed);
}

TEST_F(BodyTest, IsSimplerForASmallOwner)
{
    ShapeDefs shapes = listOf({circle(0, 0, 10), circle(30, 0, 10)});
    // Makes a fresh body and counts its fixtures by walking along their list.
    const auto fixtures = [&](bool useSmall) {
        const PhysicsBody body = shapes.createB2Body(world, {}, 0, false, 0, 0, owner, 1, useSmall,
                                                     false, false, 1, 0, 0);
        int count = 0;
        for (const b2Fixture* f = body->GetFixtureList(); f; f = f->GetNext())
            ++count;
        return count;
    };
    // Asking for the simple outline before it exists falls back to the full list, so such a body
    // still has a shape.
    EXPECT_EQ(fixtures(true), 2) << "there is no simple outline yet";
    shapes.generateSmallScale();
    EXPECT_EQ(fixtures(true), 1);
    // Generating the outline leaves the full list as it was.
    EXPECT_EQ(fixtures(false), 2);
}

TEST_F(BodyTest, AlwaysHasAMass)
{
    const PhysicsBody body = ShapeDefs::createB2BodyNoAdd(world, {}, 0, 0, 0, owner, false, false);
    // The density of 5 is ignored for a sensor, so its shape adds no weight. The mass of 1 below
    // is there once postAddB2Body has run, and it is not the shape's.
    listOf({circle(0, 0, 100)}).addShapesToBody(*body, false, 1, false, true, 5, 0, 0);
    EXPECT_EQ(body->GetFixtureList()->GetDensity(), 0) << "a sensor has a weight";
    ShapeDefs::postAddB2Body(*body);
    EXPECT_EQ(body->GetMass(), 1);
}

// In each step, a creature loses a share of its speed. All speeds are tuned for it.
TEST_F(BodyTest, SlowsDownAsTheNumbersWereTuned)
{
    // The share that is lost depends on the length of a step, so the world must be moved on by the
    // game's own step.
    const double step = BGUI::Timer::dt;
    for (const double damping : {0.5, 4.0, 30.0, 1e9}) {
        const PhysicsBody body =
            ShapeDefs::createB2BodyNoAdd(world, {}, 0, damping, damping, owner, false, false);
        listOf({circle(0, 0, 100)}).addShapesToBody(*body, false, 1, false, false, 1, 0, 0);
        ShapeDefs::postAddB2Body(*body);
        body->SetLinearVelocity({1, 0});
        body->SetAngularVelocity(1);
        world->Step(static_cast<float>(step), 8, 3);
        // Box2D itself leaves 1 / (1 + step * damping) of a speed. With a product of 0.5 that
        // would be 0.67, but 0.5 is wanted, so the damping has to be converted before the body
        // gets it. A large damping would make the difference negative and turn the creature round;
        // 0.001 is the least that stays.
        const double left = std::max(1 - step * damping, 0.001);
        EXPECT_NEAR(body->GetLinearVelocity().x, left, 1e-5);
        EXPECT_NEAR(body->GetAngularVelocity(), left, 1e-5);
    }
}

TEST_F(BodyTest, SurvivesWildShapes)
{
    std::mt19937 random(3);
    // Ordinary sizes stand beside zero, negative and tiny ones, some too large for the float
    // numbers of Box2D, and some that are no finite number at all.
    const double values[] = {0,    1,     -1,  0.05,  0.08, 0.17,  3,   20,
                             1000, 60000, 1e6, -1e-9, 1e30, 1e300, NAN, INFINITY};
    const auto wild = [&] {
        // Three times out of four the value is taken as it is, so that equal coordinates and
        // coinciding corners are common. Otherwise it is multiplied by something from 0 to 1.98.
        return values[random() % std::size(values)] * (random() % 4 ? 1 : random() % 100 / 50.0);
    };
    for (int i = 0; i < 20000; ++i) {
        ShapeDefs shapes;
        // The count can be 0, and so can the number of corners below, so empty lists and polygons
        // without a corner are tried as well.
        for (int count = random() % 4; count > 0; --count) {
            if (random() % 2) {
                shapes.getShapes().push_back(circle(wild(), wild(), wild()));
                continue;
            }
            std::vector<Vector2d> points;
            for (int corners = random() % 12; corners > 0; --corners)
                points.emplace_back(wild(), wild());
            shapes.getShapes().push_back(polygon(points));
        }
        PhysicsBody body = shapes.createB2Body(world, {wild(), wild()}, wild(), random() % 2,
                                               wild(), wild(), owner, wild(), random() % 2,
                                               random() % 2, false, wild(), wild(), wild());
        // This also fails for a mass that is not a number, since no comparison with one is true.
        EXPECT_GT(body->GetMass(), 0);
        // A bad value may pass when the body is made and do its harm in the solver, so the world
        // takes a step now and then while the body exists.
        if (i % 100 == 0)
            world->Step(0.016f, 8, 3);
    }
}
