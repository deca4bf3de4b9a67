/*
 * Drives the bars of a pane with simulated presses, drags and wheel turns, and reads back the
 * offset and the size of the view. Positions are worked out from the width of a bar: an arrow of
 * that length sits at both ends, and the track between them is size - 2 * bar long. The last two
 * tests try the same scrolling on a window with a child and on a box of text.
 */
#include "gui/scrolling/Scrollable.h"

#include "graphics/text/Font.h"
#include "gui/scrolling/ScrollableWindow.h"
#include "gui/scrolling/TextBox.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

using BGUI::Scrollable;

namespace {

// The using lines make these members public here, so that the tests can call them from outside.
struct Pane : Scrollable {
    using Scrollable::getContentX;
    using Scrollable::getContentY;
    using Scrollable::getVertBarWidth;
    using Scrollable::getViewHeight;
    using Scrollable::getViewWidth;
};

// 200 x 200 pixels with bars of the game's own arrows, which are squares. Lists and long texts have them at
// the right.
struct ScrollableTest : testing::Test {
    ScrollableTest()
    {
        pane.setPixSize(size, size);
        toolkit.root().addWindow(&pane);
    }

    void setContent(int width, int height)
    {
        pane.setContentWidth(width);
        pane.setContentHeight(height);
        toolkit.step();
    }

    static constexpr int size = 200;
    // The order of these members matters. The pane is destroyed before the toolkit whose root
    // window holds it, and bar is asked of a pane that is already built.
    support::Toolkit toolkit;
    Pane pane;
    const int bar = pane.getVertBarWidth();
};

}

// The bar at the right leaves less width to the content, which may then need the lower bar as well.
TEST_F(ScrollableTest, ABarTakesRoomThatMayCallForTheOther)
{
    ASSERT_GT(bar, 0);
    // The fourth content is exactly as wide as the room beside the right bar, so one bar is
    // enough. The fifth is one pixel wider: it would fit the bare pane, but the right bar that its
    // height calls for brings the lower bar too.
    const struct {
        int width, height;
        int viewWidth, viewHeight;
    } cases[] = {
        {size, size, size, size},
        {100, size + 1, size - bar, size},
        {size + 1, 100, size, size - bar},
        {size - bar, size + 1, size - bar, size},
        {size - bar + 1, size + 1, size - bar, size - bar},
        {size + 1, size - bar + 1, size - bar, size - bar},
        {0, 0, size, size},
    };
    for (const auto& content : cases) {
        setContent(content.width, content.height);
        EXPECT_EQ(pane.getViewWidth(), content.viewWidth) << content.width;
        EXPECT_EQ(pane.getViewHeight(), content.viewHeight) << content.height;
    }
}

TEST_F(ScrollableTest, APaneWithoutBarsShowsNoArrows)
{
    setContent(0, 0);
    // Hiding the pane changes the pixels that it had drawn, so a bar or an arrow outside its frame
    // would push this rectangle beyond 200.
    const BGUI::ClipRect seen = toolkit.changedArea([&] { pane.setVisible(false); });
    EXPECT_LE(seen.right, size);
    EXPECT_LE(seen.bottom, size);
}

TEST_F(ScrollableTest, TheOffsetStaysInTheContent)
{
    setContent(0, 1000);
    pane.setContentY(5000);
    // The largest offset is the content less the view, here 1000 - 200 = 800.
    EXPECT_EQ(pane.getContentY(), 1000 - size);
    pane.setContentY(-1);
    EXPECT_EQ(pane.getContentY(), 0);
    pane.setContentX(10);
    EXPECT_EQ(pane.getContentX(), 0);

    pane.setContentY(1000);
    // The offset was held at 800. With 300 pixels of content the limit falls to 100, and the step
    // must pull the offset back without a new call to setContentY.
    setContent(0, 300);
    EXPECT_EQ(pane.getContentY(), 300 - size)
        << "the offset lies beyond the content, which has shrunk";
}

TEST_F(ScrollableTest, ArrowsScrollByStepsAndRepeat)
{
    setContent(0, 1000);
    const int x = size - bar / 2;
    // Half a bar from the right and from the bottom is the middle of the lower arrow. What one
    // click scrolls is the measure for the rest of the test.
    toolkit.click(x, size - bar / 2);
    const int step = pane.getContentY();
    EXPECT_GT(step, 0);
    toolkit.press(x, size - bar / 2);
    toolkit.step(60);
    EXPECT_GE(pane.getContentY(), 4 * step) << "it doesn't repeat";
    toolkit.release(x, size - bar / 2);
    // Starting at 100 leaves room above, as a step from near the top would be cut off at 0.
    pane.setContentY(100);
    toolkit.click(x, bar / 2);
    EXPECT_EQ(pane.getContentY(), 100 - step);
}

TEST_F(ScrollableTest, TheTrackPagesUntilTheThumbIsUnderThePointer)
{
    setContent(0, 1000);
    const int x = size - bar / 2;
    // This is in the track just above the lower arrow. The press pages by one view at once, and
    // holding it repeats only after a wait of more than 20 steps.
    toolkit.press(x, size - bar - 5);
    EXPECT_EQ(pane.getContentY(), size);
    toolkit.step(20);
    EXPECT_EQ(pane.getContentY(), size);
    toolkit.step(100);
    EXPECT_EQ(pane.getContentY(), 1000 - size);
    toolkit.release(x, size - bar - 5);

    // The thumb is now at the bottom, so the pages go upwards until it reaches the pointer. The
    // second reading shows that it then stays there and doesn't jump to and fro.
    toolkit.press(x, 100);
    toolkit.step(200);
    const int rest = pane.getContentY();
    EXPECT_GT(rest, 0);
    EXPECT_LT(rest, 1000 - size);
    toolkit.step(20);
    EXPECT_EQ(pane.getContentY(), rest);
}

TEST_F(ScrollableTest, TheThumbFollowsThePointerThatStaysNear)
{
    setContent(0, 1000);
    const int x = size - bar / 2;
    const int track = size - 2 * bar;
    toolkit.press(x, bar + 5);
    toolkit.drag(x, bar + 5 + track / 2);
    // Half the track stands for half the content, 1000 / 2 = 500. The 5 pixels allow for rounding
    // to whole pixels of the track.
    EXPECT_NEAR(pane.getContentY(), 500, 5);
    // Far to the side, the offset goes back to what it was at the press. The button is still held,
    // so coming near again takes the thumb along once more.
    toolkit.drag(x + 400, bar + 5 + track / 2);
    EXPECT_EQ(pane.getContentY(), 0);
    toolkit.drag(x, bar + 5 + track / 2);
    EXPECT_NEAR(pane.getContentY(), 500, 5);
    toolkit.release(x, 0);
    toolkit.drag(x, 0);
    EXPECT_NEAR(pane.getContentY(), 500, 5);
}

TEST_F(ScrollableTest, TheThumbIsAsLongAsTheShareInSight)
{
    for (const int content : {400, 1000}) {
        setContent(0, content);
        // The thumb takes the same share of the track as the view does of the content: half of it
        // for 400 pixels and a fifth for 1000. A click just inside its end does nothing, and one
        // just below pages.
        const int end = bar + (size - 2 * bar) * size / content;
        for (const auto& [y, pages] : {std::pair{end - 4, false}, {end + 4, true}}) {
            pane.setContentY(0);
            toolkit.step();
            toolkit.click(size - bar / 2, y);
            EXPECT_EQ(pane.getContentY() > 0, pages)
                << "of " << content << " pixels; the thumb doesn't end at " << end;
        }
    }
}

TEST_F(ScrollableTest, TheLowerBarDoesTheSameSideways)
{
    setContent(1000, 0);
    const int y = size - bar / 2;
    // Without a bar at the right, the lower bar reaches into the corner, where its right arrow is.
    toolkit.click(size - bar / 2, y);
    const int step = pane.getContentX();
    EXPECT_GT(step, 0);
    toolkit.click(size - bar - 5, y);
    EXPECT_EQ(pane.getContentX(), step + size);
    toolkit.click(bar + 1, y);
    EXPECT_EQ(pane.getContentX(), step);

    toolkit.press(bar + 5, y);
    toolkit.drag(bar + 5 + (size - 2 * bar) / 2, y);
    EXPECT_NEAR(pane.getContentX(), step + 500, 5);
    // Straying from the bar restores the offset at the time of the press, which is one step here
    // and not 0.
    toolkit.drag(bar + 5 + (size - 2 * bar) / 2, y + 400);
    EXPECT_EQ(pane.getContentX(), step);
}

TEST_F(ScrollableTest, TheWheelScrollsUnlessItIsTurnedOff)
{
    setContent(0, 1000);
    pane.setActive(true);
    toolkit.step();
    toolkit.input().mouseWheel(-1, {});
    const int oneStep = pane.getContentY();
    EXPECT_GT(oneStep, 0);
    toolkit.input().mouseWheel(-1, {});
    toolkit.input().mouseWheel(1, {});
    EXPECT_EQ(pane.getContentY(), oneStep);
    pane.setUseScrollWheel(false);
    toolkit.input().mouseWheel(-1, {});
    EXPECT_EQ(pane.getContentY(), oneStep);
}

// A safeguard: between the arrows of such a low pane, there is no track to which the thumb could move.
TEST_F(ScrollableTest, APaneThatGetsAsLowAsAnArrowIgnoresItsThumb)
{
    setContent(0, 1000);
    toolkit.press(size - 5, bar + 5);
    // The pane shrinks while the thumb is held. Its track would now be bar - 2 * bar long, which
    // is less than nothing, so no offset can be derived from the move.
    pane.setPixSize(size, bar);
    toolkit.step();
    toolkit.drag(size - 5, bar + 10);
    EXPECT_EQ(pane.getContentY(), 0) << "a small move of the thumb scrolls to the end";
}

TEST(ScrollableWindow, MovesItsChildrenAndKeepsThemFromTheBars)
{
    support::Toolkit toolkit;
    BGUI::ScrollableWindow pane;
    pane.setPixSize(200, 200);
    pane.setContentWidth(200);
    pane.setContentHeight(1000);
    toolkit.root().addWindow(&pane);
    BGUI::Button child;
    child.setPixSize(200, 100);
    child.setPixAlPos(0, 300);
    pane.addWindow(&child);
    toolkit.step();
    pane.setContentY(250);
    toolkit.step();
    // The child lies at 300 in the content, and 300 - 250 = 50.
    EXPECT_EQ(child.getTop(), 50);

    toolkit.press(50, 100);
    EXPECT_TRUE(child.isMouseDownIn());
    toolkit.release(50, 100);
    // The child is as wide as the pane and so reaches under the bar at 195, where the press must
    // go to the bar.
    toolkit.press(195, 100);
    EXPECT_FALSE(child.isMouseDownIn());
}

TEST(TextBox, ATextTallerThanItsWindowScrollsByLinesInsideIt)
{
    support::Toolkit toolkit;
    BGUI::TextBox box(BGUI::Window::alignLeft, BGUI::Window::alignCentre);
    toolkit.root().addWindow(&box);
    const int line = box.getFont()->getHeightPix();
    box.setPixSize(300, 3 * line);
    // The text begins with an empty line, which counts among the five. It is the one that a click
    // on the lower arrow should move out of view.
    box.setText("\ntwo\nthree\nfour\nfive");
    toolkit.step();
    EXPECT_EQ(box.getContentHeight(), 5 * line);

    toolkit.click(295, 3 * line - 5);
    const BGUI::ClipRect letters = toolkit.changedArea([&] { box.setText(""); });
    EXPECT_LT(letters.top, line) << "the second line isn't the first in view";
    EXPECT_LE(letters.bottom, 3 * line) << "a line sticks out below";
}
