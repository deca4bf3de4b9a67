/*
 * Checks the elements that mark out regions of a level, namely areas, paths and water, and the
 * engines that find areas and paths by name or number. The tests of single elements set one up by
 * hand, change it through its setters and compare it with points worked out from the test's own
 * numbers. The last test draws a wall, an area, a path and water twice, first with the developer
 * switches off and then with three of them on. The switches are global, so it resets them after
 * drawing.
 */
#include "graphics/SpriteToScreen.h"
#include "profile/DeveloperSwitches.h"
#include "support/ExpectNear.h"
#include "support/FinerLevel.h"
#include "support/Stage.h"
#include "world/DefinedAreaEngine.h"
#include "world/PathEngine.h"
#include "world/elements/ElementWall.h"
#include "world/elements/ElementWater.h"
#include "world/physics/ShapeDefCircle.h"

#include <gtest/gtest.h>

using BGUI::Vector2d;
using support::expectNear;

namespace {

// The radius counts in widths of the element that gets the shape: radius 1 in an area 40 wide
// reaches 40 units from its position.
std::shared_ptr<ShapeDefCircle> circle(double radius)
{
    const auto shape = std::make_shared<ShapeDefCircle>();
    shape->setRadius(radius);
    return shape;
}

}

// Creatures roam between such points.
TEST(DefinedArea, GivesRandomPointsWithinItsShapes)
{
    ElementDefinedArea area;
    area.setPos({100, 200});
    area.setWidth(40);
    area.setHeight(1);
    EXPECT_EQ(area.getRandomPoint(), Vector2d(100, 200)) << "without shapes";

    area.getShapeDefs()->getShapes().push_back(circle(1));
    double farthest = 0;
    // The upper bound must hold for each point. The lower one rests on chance, but would need 200
    // points in a row within half the radius to fail by bad luck.
    for (int i = 0; i < 200; ++i)
        farthest = std::max(farthest, (area.getRandomPoint() - Vector2d(100, 200)).getR());
    EXPECT_LE(farthest, 40);
    EXPECT_GT(farthest, 20);
}

// The creatures that roam in an area may come along with the players. Here they move on to a sub-level that is twice
// as fine, and in which the last one began at (10, 0).
TEST(DefinedArea, ComesAlongToTheNextSubLevel)
{
    ElementDefinedArea area;
    area.setPos({100, 200});
    const double width = area.getWidth();
    area.convertOldToCurrent(support::FinerLevel({10, 0}));
    EXPECT_EQ(area.getPos(), Vector2d(10 + 2 * 100, 2 * 200));
    EXPECT_EQ(area.getWidth(), 2 * width);
    EXPECT_EQ(area.getHeight(), width); // the width alone scales its shapes
}

// Authors of levels move, scale and turn a path by its handle.
TEST(Path, FollowsItsHandle)
{
    ElementPath path;
    path.setPosLeavePathUnchanged({100, 100});
    // A point is its position, then coefIn, then coefOut. The position is a place in the level,
    // here 10 to the right of the handle, and not an offset.
    path.getPath().addPoint({{110, 100}, {0, -1}, {2, 0}});
    path.getPath().addPoint({{100, 40}, {}, {}});
    const auto first = [&] { return path.getPath().getSplinePoint(0); };

    path.scaleFromCurrent(2);
    EXPECT_EQ(first().pos, Vector2d(120, 100));
    EXPECT_EQ(first().coefIn, Vector2d(0, -2));
    EXPECT_EQ(path.getWidth(), 100);

    // With y pointing down, a left turn takes the doubled offset (20, 0) to (0, -20), hence (100,
    // 80). The doubled coefOut, (4, 0), turns to (0, -4).
    path.rotateFromCurrent(90); // to the left
    expectNear(first().pos, {100, 80});
    expectNear(first().coefOut, {0, -4});

    // Copied before the move, so its first point must stay at (100, 80) while the original's goes
    // to (0, -20). A shared path would move both.
    const std::shared_ptr<Element> copy = path.clone();
    path.setPos({0, 0});
    EXPECT_EQ(path.getPos(), Vector2d(0, 0));
    expectNear(first().pos, {0, -20});
    EXPECT_TRUE(path.getPath().getPos(0).roughlyEqual({0, -20}, 1e-9)) << "not sampled anew";
    const auto& copied = static_cast<ElementPath&>(*copy).getPath();
    expectNear(copied.getSplinePoint(0).pos, {100, 80});
}

TEST(WaterRegion, KeepsItsCornersInOrder)
{
    ElementWater water;
    water.setBottomRight({40, 80});
    // Lies to the right of the other corner, so the region sorts each axis by itself: x from 40 to
    // 100, y from 50 to 80.
    water.setTopLeft({100, 50});
    EXPECT_EQ(water.getTopLeft(), Vector2d(40, 50));
    EXPECT_EQ(water.getBottomRight(), Vector2d(100, 80));

    water.setPos({200, 300});
    // World (0, 0) is the offset (-200, -300) from the position. That is above and left of the old
    // top left corner (40, 50), which therefore becomes the bottom right one.
    water.setWorldBottomRight({0, 0});
    EXPECT_EQ(water.getTopLeft(), Vector2d(-200, -300));
    EXPECT_EQ(water.getBottomRight(), Vector2d(40, 50));
}

TEST(WaterRegion, GrowsAroundItsHandle)
{
    ElementWater water;
    const double width = water.getWidth();
    water.setPos({200, 300});
    water.setTopLeft({-50, -10});
    water.setBottomRight({40, 80});
    water.scaleFromCurrent(2);
    EXPECT_EQ(water.getPos(), Vector2d(200, 300));
    EXPECT_EQ(water.getWorldTopLeft(), Vector2d(200 - 2 * 50, 300 - 2 * 10));
    EXPECT_EQ(water.getWorldBottomRight(), Vector2d(200 + 2 * 40, 300 + 2 * 80));
    EXPECT_EQ(water.getWidth(), 2 * width) << "the handle itself doesn't grow";
}

// Debris is what floats in the water: specks and the like.
TEST(WaterRegion, CanHideEachOfItsThreeKindsOfDebris)
{
    ElementWater water;
    for (const int kind : {0, 1, 2}) {
        EXPECT_TRUE(water.getDebrisVisible(kind));
        water.setDebrisVisible(kind, false);
        EXPECT_FALSE(water.getDebrisVisible(kind));
    }
    // The nearest numbers outside 0 to 2: showing them has no effect, and they count as hidden.
    for (const int unknown : {-1, 3}) {
        water.setDebrisVisible(unknown, true);
        EXPECT_FALSE(water.getDebrisVisible(unknown));
    }
}

TEST(LevelRegions, AreFoundByNameAndByNumber)
{
    DefinedAreaEngine areas;
    PathEngine paths;
    // With "reef" given twice, a search by name must find the first one, at number 0.
    for (const char* name : {"reef", "bay", "reef"}) {
        areas.addDefinedArea(std::make_shared<ElementDefinedArea>());
        areas.getDefinedArea(areas.getNumAreas() - 1)->setName(name);
        paths.addPath(std::make_shared<ElementPath>());
        paths.getPath(paths.getNumPaths() - 1)->setName(name);
    }
    EXPECT_EQ(areas.getDefinedArea("reef"), areas.getDefinedArea(0));
    EXPECT_EQ(paths.getPath("bay"), paths.getPath(1));
    EXPECT_FALSE(paths.getPath("Bay"));
    EXPECT_FALSE(areas.entityNameExists("Reef"));
    EXPECT_FALSE(areas.getDefinedArea(3));
    EXPECT_FALSE(paths.getPath(-1));
}

TEST(LevelRegions, ShowThemselvesToDevelopersOnly)
{
    support::Stage stage({400, 200});
    SpriteToScreen view;
    view.set(0, 0, 200, 100, 0, 0, 400, 200); // 2 pixels a unit

    ElementWall wall;
    wall.setPos({30, 50});
    wall.getShapeDefs()->getShapes().push_back(circle(0.4));
    wall.setWallType(ElementWall::edge);
    ElementDefinedArea area;
    area.setPos({80, 50});
    area.getShapeDefs()->getShapes().push_back(circle(0.4));
    ElementPath path;
    path.setPosLeavePathUnchanged({130, 50});
    path.setWidth(30);
    path.getPath().addPoint({{110, 80}, {}, {0, -40}});
    path.getPath().addPoint({{150, 20}, {0, 40}, {}});
    path.getPath().segmentPath();
    ElementWater water;
    water.setPos({180, 20});
    water.setWidth(20);
    water.setHeight(20);
    water.setWorldTopLeft({165, 50});
    water.setWorldBottomRight({195, 90});

    const auto draw = [&] {
        stage.draw([&] {
            for (Element* element : std::initializer_list<Element*>{&wall, &area, &path, &water})
                element->drawNormal1(view);
        });
    };
    draw();
    EXPECT_TRUE(stage.headless.engine.queue().vertices().empty()) << "players see them";

    developerSwitches = {.showCollisionInfo = true, .showWaterInfo = true, .showPaths = true};
    draw();
    developerSwitches = {};
    stage.headless.keepPicture("LevelRegions");

    // Pixels are level units times two: the wall at (30, 50) is looked for at (60, 100). The water
    // is probed at its middle, (180, 70), clear of its handle at (180, 20).
    const struct {
        const char* what;
        int x, y;
    } cases[] = {
        {"the wall", 60, 100},           {"the area", 160, 100},  {"the path", 236, 60},
        {"the water's handle", 360, 30}, {"the water", 360, 140},
    };
    for (const auto& [what, x, y] : cases)
        EXPECT_NE(stage.headless.pixel(x, y), (support::Pixel{0, 0, 0, 255}))
            << what << " is hidden";
}
