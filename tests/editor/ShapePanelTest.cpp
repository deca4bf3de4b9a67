/*
 * Builds shapes on a selected wall or area with the panel's buttons and clicks, then reads them
 * back from the element's shape definitions. The fixture paints the wall before it picks the
 * Intersection tool, because the tool works on what is selected. The clicks are in screen pixels,
 * while a shape's extents count in widths of its wall, so tests compare ratios or multiply by that
 * width.
 */
#include "editor/EditorTest.h"
#include "world/elements/ElementDefinedArea.h"
#include "world/elements/ElementWall.h"
#include "world/physics/ShapeDefs.h"

namespace {

// The panel that edits the shapes of walls and areas, on a new wall in the middle.
class ShapePanelTest : public EditorTest {
protected:
    ShapePanelTest()
    {
        paint("Wall", 512, 384);
        tool("Intersection");
    }

    using Points = std::vector<std::pair<int, int>>; // on the screen

    // Each click offers one corner. A refused one brings up a message, which the caller has to
    // close with Ok.
    void addPolygon(const Points& corners)
    {
        hit("Add Convex Poly");
        for (const auto& [x, y] : corners)
            click(x, y);
    }

    const std::vector<std::shared_ptr<ShapeDef>>& shapes()
    {
        return selected<ElementWall>().getShapeDefs()->getShapes();
    }
    std::size_t countCorners() { return shapes().at(0)->getCorners().size(); }

    const Points square = {{412, 284}, {612, 284}, {612, 484}, {412, 484}};
};

TEST_F(ShapePanelTest, APolygonTakesNoMoreCornersThanTheGameCanHold)
{
    Points round;
    // Nine corners, 0.6 apart, end at an angle of 4.8, short of the full circle's 6.28, so they
    // are distinct and convex. Nothing but their number can rule out the ninth.
    for (int i = 0; i < 9; ++i)
        round.emplace_back(512 + int(100 * std::cos(i * 0.6)), 384 + int(100 * std::sin(i * 0.6)));
    addPolygon(round);
    EXPECT_NE(message(), "") << "nothing says why the last corner is missing";
    hit("Ok");
    EXPECT_EQ(countCorners(), 8);
    inspect("intersectioneditor");
}

TEST_F(ShapePanelTest, APolygonTakesNoDent)
{
    addPolygon(square);
    // Inside the square, so no convex polygon can have it as a corner along with the other four.
    click(512, 334);
    EXPECT_NE(message(), "") << "nothing says why the corner is missing";
    hit("Ok");
    EXPECT_EQ(countCorners(), 4);
}

TEST_F(ShapePanelTest, DoubleClicksAndPointsOnASideMakeNoFurtherCorners)
{
    // Seven clicks make four corners: two repeat the one before, and (512, 284) lies on the top
    // side. These are dropped without a message.
    addPolygon(
        {{412, 284}, {412, 284}, {512, 284}, {612, 284}, {612, 484}, {412, 484}, {412, 484}});
    EXPECT_EQ(message(), "");
    EXPECT_EQ(countCorners(), 4);
}

TEST_F(ShapePanelTest, ACornerIsMovedAndRemovedAtThePointer)
{
    addPolygon(square);
    history().resetChangesMade();
    const double area = shapes()[0]->getArea();

    hit("Move");
    // The square of 200 * 200 = 40000 square pixels grows to 50000, a factor of 1.25. Without the
    // moved corner, a triangle of 20000 remains.
    stroke(612, 484, 662, 534);
    EXPECT_NEAR(shapes()[0]->getArea(), 1.25 * area, 0.01 * area) << "it hasn't moved outwards";
    EXPECT_TRUE(editor().needClosingSaveWindow());
    hit("Remove");
    click(662, 534);
    EXPECT_NEAR(shapes()[0]->getArea(), area / 2, 0.01 * area) << "no triangle is left";
}

TEST_F(ShapePanelTest, TheChosenShapeIsRemoved)
{
    hit("Add Circle");
    hit("Add Convex Poly");
    const auto polygon = shapes().back();
    // Despite its name, the button removes the shape chosen in the list, here the circle, and not
    // the polygon that was added last.
    shown<BGUI::ListBox>("shapes").setSelected(0);
    hit("Remove Convex Poly");
    ASSERT_EQ(shapes().size(), 1);
    EXPECT_EQ(shapes()[0], polygon) << "the wrong one has gone";
}

TEST_F(ShapePanelTest, ADefinedAreaHasShapesToo)
{
    paint("DefinedArea", 512, 384);
    tool("Intersection");
    hit("Add Circle");
    EXPECT_EQ(selected<ElementDefinedArea>().getShapeDefs()->getShapes().size(), 1);
}

TEST_F(ShapePanelTest, SetEntitySizeFitsAWallToItsShapesAndLeavesThemInPlace)
{
    hit("Add Circle");
    stroke(512, 384, 612, 384); // its middle
    const double circleWidth = selected<ElementWall>().getWidth() *
                               (shapes()[0]->getExtentX2() - shapes()[0]->getExtentX1());
    stroke(662, 384, 712, 384); // its rim, to twice the distance from the middle
    hit("Set Entity Size");
    const auto& wall = selected<ElementWall>();
    expectAt(wall.getPos(), 100, 0);
    EXPECT_NEAR(wall.getWidth(), 2 * circleWidth, 1e-6);
    // Half a width left of the wall's middle, so the circle begins right at the wall's edge.
    EXPECT_NEAR(shapes()[0]->getExtentX1(), -0.5, 1e-6); // in widths of the wall
}

TEST_F(ShapePanelTest, TheEdgesAndCornersOfAShapeShow)
{
    addPolygon(square);
    EXPECT_FALSE(isEmpty(512, 284)) << "an edge is invisible";
    hit("Add Convex Poly");
    click(700, 300);
    EXPECT_FALSE(isEmpty(700, 300)) << "the first corner of a polygon is invisible";
}

}
