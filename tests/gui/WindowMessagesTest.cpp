/*
 * Checks which window hears of the pointer, of keys and of changes to its own state, and in what
 * order. Two overlapping windows write into one shared log, and heard() returns and empties it, so
 * each comparison covers only what came since the last. At y = 20, x = 20 hits only a, x = 70 lies
 * on both with b in front, and x = 120 hits only b.
 */
#include "gui/Transition.h"
#include "gui/Window.h"
#include "gui/input/DEvent.h"
#include "support/PointerTeller.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <utility>

using BGUI::Window;

namespace {

// Writes down what it hears, as "name message".
class Hearer : public support::PointerTeller<Window> {
public:
    // The hearer keeps a reference to the log, which must outlive it. The name set here starts
    // each entry.
    Hearer(const std::string& name, std::string& log) : log(log) { setName(name); }

    void messageActivate() override { tell("on"); }
    void messageDeactivate() override { tell("off"); }
    void messageBecomeVisible() override { tell("shown"); }
    void messageBecomeInvisible() override { tell("hidden"); }
    void messageCallback(BGUI::DEvent& event) override
    {
        if (event.type == BGUI::DEvent::keyPressed)
            tell("key");
        // The event still goes on to Window, so listening doesn't replace its own handling.
        Window::messageCallback(event);
    }

    bool isTooltipVisible() const { return tooltipVisible; }
    double getHeldTime() const { return heldTime; }

private:
    // Words such as "press" and "enter" come from the base class, which writes through this
    // override as well.
    void tell(const std::string& message) override { log += getName() + " " + message + ", "; }

    std::string& log;
};

struct WindowMessagesTest : testing::Test {
    WindowMessagesTest()
    {
        a.setPixSize(100, 100);
        b.setPixSize(100, 100);
        b.setPixAlPosX(50);
        toolkit.root().addWindow(&a);
        // Added last, b lies in front of a.
        toolkit.root().addWindow(&b);
        toolkit.step();
    }

    // What was heard since the last time.
    std::string heard() { return std::exchange(log, {}); }

    support::Toolkit toolkit;
    // Declared before the hearers, which bind to it, and therefore destroyed after them.
    std::string log;
    Hearer a{"a", log}; // from 0 to 100
    Hearer b{"b", log}; // from 50 to 150, above a
};

}

TEST_F(WindowMessagesTest, APressGoesToTheFrontWindowAndActivatesItAlone)
{
    toolkit.press(20, 20);
    EXPECT_EQ(heard(), "a press, a on, a drag, a enter, ");
    toolkit.release(20, 20);
    EXPECT_EQ(heard(), "a release, ");

    toolkit.press(70, 20);
    // The new window is activated before the old one is deactivated, and entered before the other
    // is left.
    EXPECT_EQ(heard(), "b press, b on, a off, b drag, b enter, a exit, ");
    toolkit.release(70, 20);
}

TEST_F(WindowMessagesTest, ReleasedElsewhereTheHolderHearsAReleaseOutsideAndTheOtherADrop)
{
    toolkit.press(20, 20);
    heard();
    // The window that was pressed keeps getting the drags, even where the pointer is already over
    // b.
    toolkit.drag(120, 20);
    EXPECT_EQ(heard(), "a drag, b enter, a exit, ");
    toolkit.step();
    EXPECT_EQ(heard(), "a drag, ") << "not in every update while held, moved or not";
    toolkit.release(120, 20);
    // The window under the pointer hears of the drop before the holder hears of the release
    // outside.
    EXPECT_EQ(heard(), "b drop, a out, ");
}

TEST_F(WindowMessagesTest, OffTheScreenThePointerIsOverNothing)
{
    toolkit.hover(20, 20);
    toolkit.hover(-5, 20);
    toolkit.hover(20, 20);
    EXPECT_EQ(heard(), "a enter, a exit, a enter, ");

    // A mouse that is let go outside leaves at once; the finger for which it stood did not.
    toolkit.press(20, 20);
    toolkit.drag(-5, 20);
    heard();
    toolkit.input().touch(1, host::TouchPhase::ended, {-5, 20});
    toolkit.hover(-5, 20);
    // The exit comes only after the release, not while the finger is held beyond the edge.
    EXPECT_EQ(heard(), "a out, a exit, ");
}

// The pause button and those on the map of levels are round.
TEST_F(WindowMessagesTest, APressBesideAWindowsRoundOrNarrowerShapeGoesToTheOneBehind)
{
    a.setMouseMoveToTop(true);
    // On the screen the circle's centre is (100, 50) and its radius 10, so (70, 20) is within b's
    // rectangle but beside the circle.
    b.setContainCircle(50, 50, 10);
    toolkit.click(70, 20);
    EXPECT_TRUE(a.isActive()) << "the press hit b beside its circle";
    // The rectangle counts from the window's own corner, and its right edge is excluded: 99 is
    // inside, 100 is not.
    b.setContainRect(0, 0, 50, 100); // its left half, which reaches from 50 to 100
    EXPECT_TRUE(b.contains(99, 20));
    EXPECT_FALSE(b.contains(100, 20));
}

// Dialogs catch every press on the screen, and pictures none.
TEST_F(WindowMessagesTest, AWindowMayCatchNoPressOrAll)
{
    b.setNeverContains(true);
    // With both settings on, catching nothing wins.
    b.setFullScreenContains(true);
    EXPECT_FALSE(b.contains(70, 20));
    b.setNeverContains(false);
    EXPECT_TRUE(b.contains(-5, 9000));
    EXPECT_TRUE(b.contains(-5.0, 9000.0)); // in shares of its parent's size
    b.setVisible(false);
    EXPECT_FALSE(b.contains(70, 20));
    b.setAlwaysActive(true);
    EXPECT_TRUE(b.contains(70, 20)) << "an always active one catches none while it is hidden";
}

// The map of levels needs this, since its round buttons overlap.
TEST_F(WindowMessagesTest, TheClosestOfOverlappingChildrenIsHit)
{
    Hearer panel("p", log);
    panel.setPixSize(400, 400);
    panel.setUseClosestContains(true);
    panel.addWindow(&a);
    panel.addWindow(&b);
    toolkit.root().addWindow(&panel);
    toolkit.step();
    heard();

    // The middles are at x = 50 and x = 100, so 70 is 20 away from a and 30 from b. At 75 both are
    // 25 away, and the front window wins.
    toolkit.press(70, 50);
    EXPECT_TRUE(a.isMouseDownIn()) << "the press hit b, whose middle is farther away";
    toolkit.release(70, 50);
    toolkit.click(75, 50);
    EXPECT_TRUE(b.isActive()) << "of two equally far ones, the press hit the one behind";
    EXPECT_FALSE(a.isActive());
}

TEST_F(WindowMessagesTest, AWindowIsToldOnlyWhenItsStateChanges)
{
    // The window is already visible and inactive, so these two calls change nothing and stay
    // silent.
    a.setVisible(true);
    a.setActive(false);
    EXPECT_EQ(heard(), "");
    a.setVisible(false);
    a.setVisible(false);
    a.setActive(true);
    a.setActive(true);
    EXPECT_EQ(heard(), "a hidden, a on, ");
}

TEST_F(WindowMessagesTest, AnAlwaysActiveWindowStaysSoButItsChildrenDont)
{
    a.addWindow(&b);
    a.setAlwaysActive(true);
    b.setActive(true);
    heard();
    // The call still reaches the child, which goes off, while a stays active and hears nothing.
    a.setActive(false);
    EXPECT_EQ(heard(), "b off, ");
    EXPECT_TRUE(a.isActive());

    // This activates the windows above b too, up to the root.
    b.setActiveWholePath(); // only the skeleton editor does this
    EXPECT_TRUE(toolkit.root().isActive());
    EXPECT_TRUE(b.isActive());
}

TEST_F(WindowMessagesTest, KeysReachWindowsThatWereActiveAtTheirUpdate)
{
    a.setActive(true);
    // Activated but not yet updated, the window misses this key.
    toolkit.key(host::Key::a);
    EXPECT_EQ(heard(), "a on, ");
    toolkit.step();
    toolkit.key(host::Key::a);
    EXPECT_EQ(heard(), "a key, ");
    // Unlike activation, a transition or hiding takes effect on keys at once, without an update in
    // between.
    a.setTransition(std::make_unique<BGUI::Transition>());
    toolkit.key(host::Key::a);
    EXPECT_EQ(heard(), "");
    a.setTransition(nullptr);
    a.setVisible(false);
    toolkit.key(host::Key::a);
    EXPECT_EQ(heard(), "a hidden, ");
}

TEST_F(WindowMessagesTest, TheTooltipWaitsForAQuietPointer)
{
    a.setTooltip(true, "help");
    toolkit.hover(20, 20);
    // The wait ends somewhere between these 20 updates, about 0.32 seconds, and the 100 that
    // follow.
    toolkit.step(20); // a third of a second
    EXPECT_FALSE(a.isTooltipVisible()) << "it shows at once";
    toolkit.step(100);
    EXPECT_TRUE(a.isTooltipVisible()) << "it never shows";
    toolkit.press(20, 20);
    EXPECT_FALSE(a.isTooltipVisible()) << "it stays after a press";
    toolkit.release(20, 20);
}

// A held button repeats after a while.
TEST_F(WindowMessagesTest, AWindowKnowsForHowLongItIsHeld)
{
    toolkit.press(20, 20);
    toolkit.step(10);
    EXPECT_NEAR(a.getHeldTime(), (1 + 10) * 0.016, 0.001); // the press takes an update, too
    toolkit.release(20, 20);
    // The release resets the time, so the next hold counts from 0.
    EXPECT_EQ(a.getHeldTime(), 0);
}
