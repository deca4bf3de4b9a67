/*
 * Looks at the picture the editor draws and at the camera behind it. To see whether something
 * shows, a test compares pictures taken with and without it, or asks whether a single pixel is
 * empty. The camera starts at the origin with a zoom of 1, so the level position (x, y) is at (512
 * + x, 384 + y) on the screen. A smaller zoom value is a closer view.
 */
#include "editor/EditorTest.h"
#include "entities/EntityEmitter.h"
#include "profile/DeveloperSwitches.h"

namespace {

// What the editor shows of a level, and how the user moves around in it.
class ViewTest : public EditorTest {
protected:
    // Opens the second one of two sub-levels. Returns the first one, which has a fish in its middle.
    Level& openSecondSubLevel()
    {
        openPond(2);
        addFish({}, 10000)->setTransferLevels(1); // it moves on into the second one
        // The fish belongs into the first sub-level, so it has to be added before this switch.
        editor().setCurrentLevelIndex(1);
        return *editor().getMultiLevel()->getLevel(0);
    }

    void wheel(int direction, int x, int y)
    {
        hover(x, y);
        // The mouse input counts y from the bottom of the 768 pixels, the tests from the top.
        input().mouseWheel(direction, {float(x), float(768 - y)});
    }

    double zoom() { return editor().getSpriteCamera().getZoom(); }

    // Holds an arrow key for a moment. Returns how far the view has moved to the right.
    double moveRight()
    {
        const SpriteCamera& camera = editor().getSpriteCamera();
        const double before = camera.getPos().x;
        holding(Key::right, [&] { step(10); });
        return camera.getPos().x - before;
    }
};

TEST_F(ViewTest, EvenElementsWithoutAPictureCanBeSeen)
{
    const auto expectSeen = [&](const std::string& what) {
        const auto withIt = middle();
        // The undo takes the element out again, which gives the picture to compare with and clears
        // the middle for the next one.
        control('Z');
        EXPECT_TRUE(middle() != withIt) << what << " is invisible";
    };
    for (const char* mode : {"Goo Start", "Wall", "DefinedArea", "Path", "Water"}) {
        paint(mode, 512, 384);
        expectSeen(mode);
    }
    addFish({})->setEntityEmitter(std::make_shared<EntityEmitter>());
    expectSeen("an emitter");
}

TEST_F(ViewTest, TheBackgroundIsChosenInTheMenu)
{
    checkBackgrounds([&](const char* colour) { menu("Background", colour); });
    menu("Background", "Rainbow");
    const auto before = colourAt(700, 600);
    // The rainbow changes with time, so a single pixel is enough to see it.
    wait(0.5);
    EXPECT_NE(colourAt(700, 600), before) << "the rainbow has one colour only";
}

TEST_F(ViewTest, TheMenuShowsAndTicksTheGrid)
{
    const auto isTicked = [&] {
        hit("View");
        const bool ticked = shown<BGUI::MenuButton>("Show Grid").getChecked();
        // Closes the menu again, which has to be open for its entry to be found.
        hit("View");
        return ticked;
    };
    const auto without = middle();
    EXPECT_FALSE(isTicked());
    menu("View", "Show Grid");
    EXPECT_TRUE(middle() != without) << "there is no grid";
    EXPECT_TRUE(isTicked());
}

TEST_F(ViewTest, ElementsSnapToTheLinesOfTheGrid)
{
    const Grid grid = {.x = {90, 20}, .y = {70, -25}, .show = true};
    editor().setGrid(grid);
    const BGUI::Vector2d snapped = grid.getGridSnapAdjust({}); // moves the origin
    const int x = 512 + int(snapped.x), y = 384 + int(snapped.y);
    // Both points are 10 beside the crossing, so one lies on the vertical line alone and the other
    // on the horizontal one.
    EXPECT_FALSE(isEmpty(x, y + 10) || isEmpty(x + 10, y)) << "no line where elements snap to";
    EXPECT_TRUE(isEmpty(x + 10, y + 10)) << "a line where nothing snaps to";
}

TEST_F(ViewTest, LinesMarkTheEdgesOfTheLevel)
{
    // Four different distances, so that mixed-up sides would be noticed.
    editor().getLevel()->edges = {-90, -50, 60, 70};
    EXPECT_FALSE(isEmpty(512 - 90, 384)) << "no line on the left";
    EXPECT_FALSE(isEmpty(512, 384 - 50)) << "no line at the top";
    EXPECT_FALSE(isEmpty(512 + 60, 384)) << "no line on the right";
    EXPECT_FALSE(isEmpty(512, 384 + 70)) << "no line at the bottom";
}

TEST_F(ViewTest, ALineMarksTheSurfaceOfTheSea)
{
    editor().getLevel()->sideScroll = true;
    editor().getLevel()->waterLevel = 100;
    developerSwitches.showCollisionInfo = true;
    EXPECT_FALSE(isEmpty(600, 384 + 100));
}

TEST_F(ViewTest, TheMenuHidesTheWater)
{
    openPond(1);
    menu("View", "Show Water"); // was on
    const auto without = middle();
    developerSwitches.showEditorWater = true; // not by the menu, since the water moves meanwhile
    EXPECT_TRUE(middle() != without) << "hiding the water makes no difference";
}

TEST_F(ViewTest, AnotherSubLevelShowsOnDemand)
{
    Level& other = openSecondSubLevel();
    const auto alone = middle();
    other.editorTransferOpacity = 1;
    EXPECT_TRUE(middle() != alone) << "what moves on from it doesn't show";
    // Hides those again, so that the last check sees the effect of editorOpacity alone.
    other.editorTransferOpacity = 0;
    other.editorOpacity = 1;
    EXPECT_TRUE(middle() != alone) << "the rest of it doesn't show";
}

TEST_F(ViewTest, AnotherSubLevelShowsWhereItLiesAndAtItsSize)
{
    Level& other = openSecondSubLevel();
    const auto shownArea = [&] {
        // Starts out hidden, so that the area that changes is the whole of what the other
        // sub-level shows.
        other.editorTransferOpacity = 0;
        return changedArea([&] { other.editorTransferOpacity = 1; });
    };
    const BGUI::ClipRect before = shownArea();
    // Half the metres per pixel make the same fish half as large in this view. Its middle moves by
    // the 50 of the new place.
    other.setMeterPerPix(other.getMeterPerPix() / 2);
    other.setPosOnNextMulti({50, 0});
    const BGUI::ClipRect after = shownArea();
    EXPECT_NEAR(after.right - after.left, (before.right - before.left) / 2, 3) << "wrong size";
    EXPECT_NEAR((after.left + after.right) / 2, (before.left + before.right) / 2 + 50, 3)
        << "wrong place";
}

TEST_F(ViewTest, TheEditorTellsWhereThePointerIsInTheLevel)
{
    editor().getLayer(0)->setParallax(0.5, 0.5);
    editor().getSpriteCamera().setPos({200, 100});
    hover(612, 384); // 100 to the right of the view's middle, which is at (100, 50) in this layer
    // Without the parallax, the pointer would be at (300, 100).
    EXPECT_TRUE(says("200.") && says("50."));
}

TEST_F(ViewTest, TheWheelZoomsExceptOverTheChooserOrADialog)
{
    wheel(1, 100, 300);
    EXPECT_EQ(zoom(), 1) << "it zooms over the chooser";
    wheel(1, 600, 300);
    const double closer = zoom();
    EXPECT_LT(closer, 1) << "it doesn't zoom in";
    wheel(-1, 600, 300);
    EXPECT_GT(zoom(), closer) << "it doesn't zoom out";

    const double before = zoom();
    menu("View", "Grid Properties...");
    // The pointer is where the wheel worked before, so the dialog is what makes the difference.
    wheel(1, 600, 300);
    EXPECT_EQ(zoom(), before) << "it zooms with an open dialog";
}

TEST_F(ViewTest, TheArrowsMoveTheView)
{
    const double way = moveRight();
    EXPECT_GT(way, 0);
    holding(letter('F'), [&] { EXPECT_GT(moveRight(), 3 * way) << "no faster with F"; });
    menu("View", "50% Zoom");
    // At half size, twice the way in the level is the same way on the screen.
    EXPECT_NEAR(moveRight(), 2 * way, 1e-3) << "not the same way on the screen at 50%";
}

TEST_F(ViewTest, TheMenuMovesTheViewBackToTheOrigin)
{
    editor().getSpriteCamera().setPos({200, 100});
    menu("View", "Go to Origin");
    EXPECT_EQ(editor().getSpriteCamera().getPos(), BGUI::Vector2d());
}

TEST_F(ViewTest, TheArrowsLeaveTheViewAloneWhileTheUserTypes)
{
    tap(shown("pattern"));
    // Back over the view, so that it is the text field's focus that stops the arrows and not the
    // place of the pointer.
    hover(600, 300);
    EXPECT_EQ(moveRight(), 0) << "the view moves instead of the cursor";
}

}
