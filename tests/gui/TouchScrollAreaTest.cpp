/*
 * Drags and flings an area that shows 300 of 1000 pixels, and reads the offset of its content. At
 * rest the offset lies between 0 and 700, but a finger can pull it beyond either end for a while.
 * Motion goes on after the release, so tests let the area come to rest before they check where it
 * ended. A second fixture adds snap points, which then decide the place of rest.
 */
#include "gui/scrolling/TouchScrollArea.h"

#include "gui/buttons/Button.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

using BGUI::TouchScrollArea;

namespace {

// 300 pixels of 1000 are in view, with a button at the left end. On a phone's screen, comics and the map of
// levels lie in such an area.
struct TouchScrollAreaTest : testing::Test {
    TouchScrollAreaTest()
    {
        area.setPixSize(300, 100);
        area.setContentSize(1000, 100);
        button.setPixSize(100, 100);
        button.setListener(&owner);
        area.addWindow(&button);
        toolkit.root().addWindow(&area);
        toolkit.step();
    }

    // Steps until it stands still, and returns where that is.
    int rest()
    {
        // The offset is in whole pixels, so a slow motion may not show in a single step; ten steps
        // lie between two readings. The loop ends only if the area does stop.
        int before;
        do {
            before = area.getContentX();
            toolkit.step(10);
        } while (area.getContentX() != before);
        return before;
    }

    struct Owner : BGUI::Listener {
        void buttonReleased(BGUI::Button*) override { ++clicks; }
        int clicks = 0;
    };

    static constexpr int farRight = 1000 - 300; // the offset that shows the right end
    support::Toolkit toolkit;
    Owner owner;
    TouchScrollArea area;
    BGUI::Button button;
};

}

TEST_F(TouchScrollAreaTest, APressThatWandersBecomesADragAndNoClick)
{
    toolkit.press(90, 50);
    // A move of 10 pixels still counts as a click, while the 80 pixels further down make a drag.
    toolkit.drag(80, 50);
    EXPECT_EQ(area.getContentX(), 0);
    toolkit.release(80, 50);
    EXPECT_EQ(owner.clicks, 1);

    toolkit.press(90, 50);
    toolkit.drag(10, 50);
    EXPECT_GT(area.getContentX(), 0);
    EXPECT_EQ(button.getLeft(), -area.getContentX());
    // The finger returns to the button before it lets go, so that the release would click if the
    // drag had not ruled that out.
    toolkit.drag(90, 90);
    toolkit.release(90, 50);
    EXPECT_EQ(owner.clicks, 1) << "a drag clicks";
}

TEST_F(TouchScrollAreaTest, PulledBeyondItsEndsItGivesLessAndSpringsBack)
{
    toolkit.press(50, 50);
    toolkit.drag(180, 50);
    EXPECT_LT(area.getContentX(), 0);
    EXPECT_GT(area.getContentX(), -80) << "it follows the finger of 130 pixels too far";
    // The finger rests for 20 steps, so the release passes on no speed and only the spring moves
    // the area.
    toolkit.step(20); // without a fling
    toolkit.release(180, 50);
    EXPECT_LT(area.getContentX(), 0);
    EXPECT_EQ(rest(), 0);

    area.setContentPosXImmediate(5000);
    EXPECT_EQ(area.getContentX(), farRight);
    EXPECT_TRUE(area.isAtFarRight());
    toolkit.press(250, 50);
    toolkit.drag(120, 50);
    EXPECT_GT(area.getContentX(), farRight);
    EXPECT_LT(area.getContentX(), farRight + 80) << "it follows the finger of 130 pixels too far";
    toolkit.release(120, 50);
    EXPECT_EQ(rest(), farRight);
}

TEST_F(TouchScrollAreaTest, StaysInsideAlsoBeforeItsFirstUpdate)
{
    TouchScrollArea map;
    map.setPixSize(300, 100);
    map.setContentSize(1000, 100);
    // This area has no parent and has had no step, so the limit of 1000 - 300 must follow from the
    // sizes alone.
    map.setContentPosXImmediate(5000);
    EXPECT_EQ(map.getContentX(), farRight);
}

TEST_F(TouchScrollAreaTest, AFlingCoastsAndSlowsDown)
{
    toolkit.press(280, 50);
    for (int x = 280; x >= 40; x -= 40)
        toolkit.drag(x, 50);
    const int released = area.getContentX();
    toolkit.release(40, 50);
    // The second stretch is longer, five steps after four, and must still cover less ground. That
    // holds only if the area slows down.
    toolkit.step(4);
    const int once = area.getContentX();
    toolkit.step(5);
    const int twice = area.getContentX();
    EXPECT_GT(twice, once);
    EXPECT_LT(twice - once, once - released);
    // It stops short of the right end, so its own slowing has ended the fling and not the limit.
    EXPECT_LT(rest(), farRight);
}

namespace {

// With three points that come to rest in the middle of the view, as authors can give them to a comic.
struct SnapPointsTest : TouchScrollAreaTest {
    SnapPointsTest()
    {
        // The places are in the content. With the middle of the view at 150, they give the offsets
        // 0, 350 and 700.
        for (const int x : {150, 500, 850})
            area.addSnapPoint(x, 50);
        rest();
    }
};

}

TEST_F(SnapPointsTest, AFlingComesToRestAtTheNextSnapPoint)
{
    EXPECT_EQ(area.getContentX(), 0);
    EXPECT_EQ(area.getCurrentSnapPointIndex(), 0);

    toolkit.press(250, 50);
    // The finger travels 120 pixels, less than half of the 350 to the next point. The nearest
    // point would still be the first, so it is the fling that carries the area on.
    for (int x = 250; x >= 130; x -= 20)
        toolkit.drag(x, 50);
    toolkit.release(130, 50);
    EXPECT_NEAR(rest(), 500 - 300 / 2, 1);
    EXPECT_EQ(area.getCurrentSnapPointIndex(), 1);
}

TEST_F(SnapPointsTest, TheGameScrollsToASnapPointUnlessThePlayerDrags)
{
    area.setForceSnapPoint(99); // as the last one
    EXPECT_EQ(area.getForceSnapPoint(), 2);
    EXPECT_NEAR(rest(), farRight, 1);
    // Once the area has arrived, the request is over, and -1 stands for none.
    EXPECT_EQ(area.getForceSnapPoint(), -1);

    area.setForceSnapPoint(0);
    toolkit.press(50, 50);
    // The drag begins at the right end and pulls further that way. Had the request for the first
    // point outlived it, the area would come to rest at 0.
    toolkit.drag(10, 50);
    toolkit.release(10, 50);
    EXPECT_NEAR(rest(), farRight, 1) << "it goes on to the game's snap point after a drag";
}

TEST_F(SnapPointsTest, ASnapPointCanBeShownAtOnce)
{
    area.setSnapPointImmediate(2);
    EXPECT_EQ(area.getContentX(), farRight);
    // An index beyond the last is ignored here, whereas setForceSnapPoint takes the last point for
    // it.
    area.setSnapPointImmediate(3); // there is none
    EXPECT_EQ(area.getCurrentSnapPointIndex(), 2);
}

TEST_F(SnapPointsTest, ASnapPointThatDoesNotExistHasNoPlace)
{
    // The 7 is a mark: if it is still there after the call, nothing was written.
    int x = 7;
    int y = 7;
    area.getSnapPoint(3, x, y);
    EXPECT_EQ(x, 7);
    area.getSnapPoint(1, x, y);
    EXPECT_EQ(x, 500);
}

TEST_F(SnapPointsTest, WithoutSnapPointsNoneIsCurrent)
{
    area.clearSnapPoints();
    toolkit.step(3);
    EXPECT_EQ(area.getCurrentSnapPointIndex(), -1);
}

TEST_F(TouchScrollAreaTest, AnArrowShowsAtTheSideWhereMoreIsHidden)
{
    const auto arrowAt = [&](int offset) {
        area.setContentPosXImmediate(offset);
        // The indicators are off before the measurement, so that switching them on changes just
        // the pixels of the arrow.
        area.setHasScrollingIndicators(false, 1, 40);
        const BGUI::ClipRect arrow =
            toolkit.changedArea([&] { area.setHasScrollingIndicators(true, 1, 40); });
        EXPECT_LT(arrow.left, arrow.right) << "no arrow shows";
        return arrow;
    };
    // On the side of its tip, an arrow leaves the corners of its area free.
    const auto expectTip = [&](int x, int top) {
        // The corner is compared with the pixel in the top row of the same column, which serves as
        // a sample of the background. The flat side of an arrow would fill that corner.
        EXPECT_EQ(toolkit.pixelsIn({x, top, x + 1, top + 1}), toolkit.pixelsIn({x, 0, x + 1, 1}))
            << "the arrow points inwards";
    };
    const int middle = 150;
    const BGUI::ClipRect right = arrowAt(0);
    EXPECT_GT(right.left, middle) << "an arrow shows at the left, where nothing is hidden";
    // The right edge of a rectangle is exclusive, so the last column of the arrow is one to the
    // left of it.
    expectTip(right.right - 1, right.top);
    const BGUI::ClipRect left = arrowAt(farRight);
    EXPECT_LT(left.right, middle) << "an arrow shows at the right, where nothing is hidden";
    expectTip(left.left, left.top);
}

// A safeguard: comics and the map of levels are never narrower than a phone's screen.
TEST_F(TouchScrollAreaTest, ContentSmallerThanTheViewStaysCentred)
{
    // This is -99 / 2, which C++ rounds towards zero to -49. A negative offset means that the
    // content starts 49 pixels inside the view.
    constexpr int centred = (201 - 300) / 2;
    area.setContentSize(201, 100);
    toolkit.step();
    EXPECT_EQ(area.getContentX(), centred);
    toolkit.press(50, 50);
    toolkit.drag(200, 50);
    EXPECT_EQ(area.getContentX(), centred);
    toolkit.release(200, 50);
    EXPECT_EQ(rest(), centred);
}
