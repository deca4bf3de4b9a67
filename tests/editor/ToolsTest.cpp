/*
 * Uses the editor's tools as a user would, by clicks, drags, keys and menus, and checks the
 * elements, the undo history or the picture. Typically a test paints an element, which selects it,
 * and then switches to the tool that edits the selection. Level positions and pixels correspond
 * one to one around (512, 384) until the view is zoomed. Tests that ask whether something counts
 * as a change clear the history's mark first, since painting is a change too.
 */
#include "editor/EditorTest.h"
#include "editor/tools/ToolRuler.h"
#include "effects/water/WaveEngine.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementPath.h"

namespace {

// The tools that paint elements, edit paths and water, and measure.
class ToolsTest : public EditorTest {
protected:
    // Returns where the water's corners are on the screen: left, top, right, bottom.
    std::array<int, 4> waterOnScreen()
    {
        // Holds for the unzoomed view with its middle at the origin. After zooming, the numbers
        // are still those of the unzoomed view.
        const auto& water = selected<ElementWater>();
        const BGUI::Vector2d topLeft = water.getWorldTopLeft();
        const BGUI::Vector2d bottomRight = water.getWorldBottomRight();
        return {512 + int(topLeft.x), 384 + int(topLeft.y), 512 + int(bottomRight.x),
                384 + int(bottomRight.y)};
    }
};

TEST_F(ToolsTest, NoWidgetOfAToolCoversAnother)
{
    for (const auto& [painted, name] : {std::pair("Decoration", "Paint"),
                                        {"Entity", "Paint"},
                                        {"Entity", "Select"},
                                        {"Entity", "Ruler"},
                                        {"Path", "Path"},
                                        {"Water", "Water"},
                                        {"Wall", "Intersection"}}) {
        SCOPED_TRACE(testing::Message() << name << " with a selected " << painted);
        paint(painted, 512, 384);
        tool(name);
        step();
        support::checkParts(editor());
    }
}

TEST_F(ToolsTest, APressThatClosesAMenuDoesNothingElse)
{
    paint("Goo Start", 512, 384);
    hit("File");
    click(600, 500);
    EXPECT_EQ(countElements(), 1);
    // The same click once more, with the menu closed, paints; so it was the menu that took the
    // first one.
    click(600, 500);
    EXPECT_EQ(countElements(), 2);
}

TEST_F(ToolsTest, KeysAndMenuEntriesUndoAndRedo)
{
    paint("Decoration", 512, 384);
    control('Z');
    EXPECT_EQ(countElements(), 0) << "Control-Z doesn't undo";
    control('Y');
    EXPECT_EQ(countElements(), 1) << "Control-Y doesn't redo";
    menu("Edit", "Undo");
    EXPECT_EQ(countElements(), 0) << "the menu doesn't undo";
    menu("Edit", "Redo");
    EXPECT_EQ(countElements(), 1) << "the menu doesn't redo";
}

TEST_F(ToolsTest, PaintingShowsWhatWillBePainted)
{
    paint("Decoration", 450, 350);
    hover(600, 350);
    EXPECT_FALSE(isEmpty(600, 350));
}

TEST_F(ToolsTest, APictureIsPaintedInItsNaturalSize)
{
    paint("Decoration", 512, 384);
    const auto& star = selected<ElementDecoration>();
    EXPECT_EQ(star.getWidth(), star.getSprite()->getLargestSourceWidth());
}

TEST_F(ToolsTest, ASlowPaintDragFillsItsRectangle)
{
    paint("Entity", 400, 200);
    // The drag spans one width and one height of the entity, which makes room for two columns and
    // two rows: 2 * 2 elements.
    const int right = 400 + BGUI::roundToInt(selected<Element>().getWidth());
    const int top = 560 - BGUI::roundToInt(selected<Element>().getHeight());
    press(400, 560);
    drag(right, top);
    wait(1);
    look("editor_paint_entity");
    EXPECT_FALSE(isEmpty(right, top)) << "what will be painted doesn't show";
    release(right, top);
    EXPECT_EQ(countElements(), 1 + 2 * 2);
    control('Z');
    EXPECT_EQ(countElements(), 1) << "one undo doesn't take all of it back";
}

// Creatures eat by their area, so it must go with the size that is seen.
TEST_F(ToolsTest, TheAreaOfAnEntityFollowsItsWidth)
{
    const auto checkArea = [&](const char* when) {
        const auto& entity = selected<ElementEntity>();
        EXPECT_NEAR(entity.getActualArea(), entity.widthToArea(entity.getWidth()), 1e-6)
            << "wrong area " << when;
    };
    paint("Entity", 512, 384);
    checkArea("when it is painted");
    tool("Select");
    // From 20 to 40 off the middle, so twice the size; an area that stayed behind would show.
    holding(letter('T'), [&] { stroke(532, 384, 552, 384); });
    checkArea("when it is scaled");
}

TEST_F(ToolsTest, WithSnappingTheExactPlaceOfThePointerDoesNotMatter)
{
    editor().setGrid({.x = {50}, .y = {50}, .snap = true});
    paint("Decoration", 600, 500);
    const BGUI::Vector2d painted = selected<Element>().getPos();
    // This paints a second element, 4 pixels off; it has to get the position of the first.
    click(604, 504);
    EXPECT_TRUE(selected<Element>().getPos() == painted) << "painting doesn't snap";

    tool("Select");
    control('C');
    hover(600, 500);
    control('V');
    const BGUI::Vector2d pasted = selected<Element>().getPos();
    hover(604, 504);
    control('V');
    EXPECT_TRUE(selected<Element>().getPos() == pasted) << "pasting doesn't snap";

    const int x = 512 + int(pasted.x), y = 384 + int(pasted.y);
    // A move of 4 is too short to reach another line of the grid, so the element has to fall back
    // to its old place.
    stroke(x, y, x + 4, y + 4);
    EXPECT_TRUE(selected<Element>().getPos() == pasted) << "moving doesn't snap";
}

TEST_F(ToolsTest, ThePathToolNoLongerEditsAPathThatWasUndone)
{
    paint("Path", 512, 384);
    tool("Path");
    EXPECT_TRUE(findShown("Set Entity Size"));
    // Undoing the painting removes the path while the tool is still open on it. The click that
    // follows must not bring the path's widgets back.
    control('Z');
    click(412, 284);
    EXPECT_FALSE(findShown("Set Entity Size")) << "it still edits a path that is gone";
}

TEST_F(ToolsTest, AClickAddsAPointToAPathOrRemovesTheNearestOne)
{
    paint("Path", 512, 384);
    tool("Path");
    history().resetChangesMade();
    for (const int x : {412, 512, 712})
        click(x, 284);
    const BGUI::Path& path = selected<ElementPath>().getPath();
    EXPECT_EQ(path.getNumSplinePoints(), 3);
    EXPECT_TRUE(editor().needClosingSaveWindow());

    hit("Remove Point");
    click(512, 484); // far from all points
    // 10 left of and 10 below the middle point, near enough to take it. The third point then moves
    // up to index 1.
    click(502, 294);
    ASSERT_EQ(path.getNumSplinePoints(), 2);
    expectAt(path.getSplinePoint(1).pos, 200, -100);
}

TEST_F(ToolsTest, TheLineOfAPathFollowsAMovedPoint)
{
    paint("Path", 512, 384);
    tool("Path");
    for (const int x : {412, 712})
        click(x, 284);
    EXPECT_FALSE(isEmpty(562, 284)) << "no line joins the points";
    hit("Move Point");
    stroke(712, 284, 712, 184);
    EXPECT_FALSE(isEmpty(562, 234)) << "the line stays where it was";
}

TEST_F(ToolsTest, TheHandlesOfAPathPointTurnTogetherAndCanBeLockedToOneLength)
{
    paint("Path", 512, 384);
    tool("Path");
    for (const int x : {412, 512, 712})
        click(x, 284);
    const BGUI::Path& path = selected<ElementPath>().getPath();

    // Of the handle towards the next point.
    const int length = int(path.getSplinePoint(1).coefOut.x);

    hit("Move Point");
    // The handles are offsets from the point, which is at (512, 284). This one goes from pointing
    // right to pointing up at twice the length; the other one turns to the opposite side and keeps
    // its own length.
    stroke(512 + length, 284, 512, 284 - 2 * length);
    expectAt(path.getSplinePoint(1).coefOut, 0, -2 * length);
    expectAt(path.getSplinePoint(1).coefIn, 0, length);
    look("editor_path");
    hit("Lock Coef Distance");
    // With the lock on, the other handle takes over the length as well: 3 * length instead of the
    // 1 * length it had.
    stroke(512, 284 - 2 * length, 512, 284 - 3 * length);
    expectAt(path.getSplinePoint(1).coefIn, 0, 3 * length);
}

TEST_F(ToolsTest, SetEntitySizeFitsAPathToItsPoints)
{
    paint("Path", 512, 384);
    tool("Path");
    for (const int x : {412, 712})
        click(x, 284);
    hit("Set Entity Size");
    const auto& path = selected<ElementPath>();
    // The points are at x = -100 and 200: middle 50, width 300. They count in level coordinates,
    // so the new place of the path leaves them alone.
    expectAt(path.getPos(), 50, -100);
    EXPECT_EQ(path.getWidth(), 300);
    expectAt(path.getPath().getSplinePoint(0).pos, -100, -100); // stays
}

// Only what was huge before may be so again, such as a long level's border.
TEST_F(ToolsTest, SetEntitySizeMakesNothingHuge)
{
    constexpr int huge = 18000;
    const auto path = std::make_shared<ElementPath>();
    for (const double x : {-huge / 2, huge / 2})
        path->getPath().addPoint({.pos = {x, 0}});
    const auto widthAfterFit = [&](int before) {
        path->setWidth(before);
        create(path);
        tool("Path");
        hit("Set Entity Size");
        const double width = selected<ElementPath>().getWidth();
        // One for the fit and one for the creation, so that the next call can create the same path
        // again.
        history().undo();
        history().undo();
        return width;
    };
    EXPECT_LT(widthAfterFit(100), huge);
    // The points are 18000 apart both times. A path that was 18100 wide may become that wide, one
    // of 100 may not.
    EXPECT_EQ(widthAfterFit(huge + 100), huge);
}

TEST_F(ToolsTest, ADragMovesTheNearestCornerOfTheWater)
{
    paint("Water", 512, 384);
    history().resetChangesMade();
    tool("Water");
    const auto [left, top, right, bottom] = waterOnScreen();
    stroke(750, 650, 900, 500); // far from all corners
    // Taken 3 right of and 4 above the corner. The corner ends up where the pointer does, without
    // that offset, and just the right and top sides change.
    stroke(right + 3, top - 4, right + 100, top - 50);
    EXPECT_EQ(waterOnScreen(), (std::array{left, top - 50, right + 100, bottom}));
    EXPECT_TRUE(editor().needClosingSaveWindow());
}

TEST_F(ToolsTest, ACornerOfTheWaterIsAsEasyToTakeInASmallView)
{
    paint("Water", 512, 384);
    tool("Water");
    const auto [left, top, right, bottom] = waterOnScreen();
    menu("View", "50% Zoom");
    // At half size, a point's distance from the middle of the screen is halved: 512 + (left - 512)
    // / 2 = (512 + left) / 2.
    const int x = (512 + left) / 2, y = (384 + top) / 2; // where the corner is now
    // 12 pixels on the screen are 24 units in the level here, so the reach for taking a corner has
    // to be measured on the screen.
    stroke(x - 12, y, x - 50, y);
    EXPECT_LT(waterOnScreen()[0], left);
}

TEST_F(ToolsTest, ACornerOfTheWaterCanBeDraggedAcrossTheOppositeOne)
{
    paint("Water", 512, 384);
    tool("Water");
    const auto [left, top, right, bottom] = waterOnScreen();
    press(left, top);
    drag(right + 200, bottom + 100);
    // On the lower side of the new outline, while the button is still held.
    EXPECT_FALSE(isEmpty(right + 100, bottom + 100)) << "no outline shows the new water";
    look("editor_water");
    release(right + 200, bottom + 100);
    // The dragged corner becomes the lower right one and the fixed corner the upper left, so left
    // stays less than right and top less than bottom.
    EXPECT_EQ(waterOnScreen(), (std::array{right, bottom, right + 200, bottom + 100}));
}

TEST_F(ToolsTest, SetEntitySizeLeavesTheWaterInPlace)
{
    paint("Water", 512, 384);
    tool("Water");
    const auto [left, top, right, bottom] = waterOnScreen();
    stroke(right, top, right + 100, top);
    hit("Set Entity Size");
    expectAt(selected<Element>().getPos(), 50, 0); // the new middle
    EXPECT_EQ(waterOnScreen(), (std::array{left, top, right + 100, bottom}));
}

TEST_F(ToolsTest, UpdateWaveMakesTheWavesAnewWhereTheWaterIsNow)
{
    paint("Water", 512, 384);
    menu("View", "Update Wave");
    const WaveEngine& waves = *waveEngineOf(*editor().getLevel());
    const auto awaitWavesAt = [&](double x) {
        EXPECT_TRUE(waitUntil([&] { return waves.getPoolAt({x, 0}); }, 10)) << "no waves at " << x;
    };
    // Waits for the first waves, or the last check would pass without there having been any.
    awaitWavesAt(0);
    selected<ElementWater>().setWorldTopLeft({900, -100});
    selected<ElementWater>().setWorldBottomRight({1100, 100});
    // The menu entry isn't chosen again, so the waves have to follow the moved water by
    // themselves.
    awaitWavesAt(1000);
    EXPECT_FALSE(waves.getPoolAt({0, 0})) << "the old ones are still there";
}

TEST_F(ToolsTest, TheRulerMeasuresInRealUnitsAtAnyZoomEvenWithoutALayer)
{
    editor().getLevel()->setMeterPerPix(0.01); // so the line goes 3 m to the right and 1 m down
    tool("Ruler");
    stroke(400, 300, 700, 400);
    look("editor_ruler");
    // sqrt(3 * 3 + 1 * 1) = 3.16. At 50% zoom the same stroke covers twice the way, hence 6.32
    // below.
    EXPECT_EQ(editor().getToolRuler().getLengthText(), "3.16m");

    menu("Layers", "Remove Layer");
    menu("View", "50% Zoom");
    stroke(400, 300, 700, 400);
    EXPECT_EQ(editor().getToolRuler().getLengthText(), "6.32m");
}

TEST_F(ToolsTest, TheRulersLineShowsWithOtherToolsOnlyIfThatIsTicked)
{
    tool("Ruler");
    stroke(450, 500, 550, 500);
    EXPECT_FALSE(isEmpty(500, 500)) << "the ruler has no line";
    tool("Select");
    EXPECT_TRUE(isEmpty(500, 500)) << "the line stays";
    tool("Ruler");
    hit("Always Show");
    tool("Select");
    EXPECT_FALSE(isEmpty(500, 500)) << "the line goes although it is to stay";
}

}
