/*
 * Drives a button with a simulated pointer and checks its states and the messages its listener
 * gets. The toolkit passes pointer events to the button in its root window, and the listener notes
 * each press and release with the state at that moment. Pointer and button state carry over
 * between the calls, so a press without a hover before it is heard while up.
 */
#include "gui/buttons/Button.h"

#include "support/Toolkit.h"

#include <gtest/gtest.h>

#include <string>

using BGUI::Button;

namespace {

struct Owner : BGUI::Listener {
    void buttonPressed(Button* button) override { write("pressed", button); }
    void buttonReleased(Button* button) override
    {
        write("released", button);
        if (disablesOnRelease)
            button->disable();
    }
    void buttonRepeat(Button*) override { ++repeats; }
    void buttonDragged(int, int, Button*) override { ++drags; }

    void write(const char* message, const Button* button)
    {
        // The state is used as an index without a check, so a new one needs its name here in the
        // same position.
        constexpr const char* states[] = {"up", "down", "over", "disabled"}; // by Button::State
        heard += std::string(message) + " while " + states[button->getState()] + ", ";
    }

    std::string heard; // each message with the button's state, which changes only afterwards
    int repeats = 0;
    int drags = 0;
    bool disablesOnRelease = false;
};

struct ButtonTest : testing::Test {
    ButtonTest()
    {
        button.setPixSize(100, 50);
        button.setListener(&owner);
        toolkit.root().addWindow(&button);
        toolkit.step();
    }

    // Members are destroyed in reverse order, so the button goes before its listener and the
    // window that holds it.
    support::Toolkit toolkit;
    Owner owner;
    Button button;
};

}

TEST_F(ButtonTest, StatesFollowThePointer)
{
    toolkit.hover(20, 20);
    EXPECT_EQ(button.getState(), Button::stateOver);
    EXPECT_EQ(toolkit.manager().getMouseCursor()->getCursorType(), BGUI::MouseCursor::hand);
    toolkit.press(20, 20);
    EXPECT_EQ(button.getState(), Button::stateDown);
    // Off the button but still held, it shows over instead of up, and coming back presses it again
    // without a second message.
    toolkit.drag(200, 20);
    EXPECT_EQ(button.getState(), Button::stateOver);
    toolkit.drag(20, 20);
    EXPECT_EQ(button.getState(), Button::stateDown);
    toolkit.release(20, 20);
    EXPECT_EQ(button.getState(), Button::stateOver);
    toolkit.hover(200, 20);
    EXPECT_EQ(button.getState(), Button::stateUp);
    EXPECT_EQ(toolkit.manager().getMouseCursor()->getCursorType(), BGUI::MouseCursor::arrow);
    EXPECT_EQ(owner.heard, "pressed while over, released while down, ");
}

// Only the editor of creatures' shapes has such buttons.
TEST_F(ButtonTest, AToggleButtonFlipsWithEachReleaseOverIt)
{
    button.setToggleButton(true);
    toolkit.click(20, 20);
    EXPECT_TRUE(button.getSelected());
    EXPECT_EQ(button.getState(), Button::stateDown);
    toolkit.press(20, 20);
    toolkit.release(200, 20);
    EXPECT_TRUE(button.getSelected());
    toolkit.click(20, 20);
    EXPECT_FALSE(button.getSelected());
}

TEST_F(ButtonTest, AReleaseInTheSpaceAroundTheButtonCounts)
{
    const int right = 100; // the button's edge
    button.setReleaseExtraSpace(10);
    toolkit.press(20, 20);
    // The space ends before its limit: 109 is inside 100 + 10, and 110 is not.
    toolkit.release(right + 9, 20);
    EXPECT_EQ(owner.heard, "pressed while up, released while down, ");
    owner.heard.clear();
    toolkit.press(20, 20);
    toolkit.release(right + 10, 20);
    EXPECT_EQ(owner.heard, "pressed while up, ") << "a release too far away counts";
}

// The arrows of scroll bars need the repeats, and the knobs of sliders the drags.
TEST_F(ButtonTest, RepeatsWhileHeldWithThePointerOnIt)
{
    toolkit.press(20, 20);
    toolkit.step(10);
    EXPECT_EQ(owner.repeats, 0) << "it repeats at once";
    toolkit.step(90);
    // After a pause of at least 10 steps, 3 to 44 repeats are accepted, so the exact rate can
    // change without breaking the test.
    const int repeats = owner.repeats;
    EXPECT_GT(repeats, 2) << "it doesn't repeat";
    EXPECT_LT(repeats, 90 / 2) << "a list scrolls too fast to stop at a row";
    toolkit.drag(200, 20);
    toolkit.step(50);
    EXPECT_EQ(owner.repeats, repeats) << "it repeats without the pointer on it";
    // Unlike repeats, drags go on while the pointer is away, at least one for each of the 150
    // steps.
    EXPECT_GE(owner.drags, 10 + 90 + 50) << "a held button misses some updates";
}

TEST_F(ButtonTest, ADisabledButtonReportsNothing)
{
    button.disable();
    toolkit.press(20, 20);
    // The button still notes the press, though its listener hears nothing.
    EXPECT_TRUE(button.isMouseDownIn());
    toolkit.release(20, 20);
    EXPECT_EQ(owner.heard, "");
    EXPECT_FALSE(button.isEnabled());
}

// A safeguard: the game selects no disabled buttons but check boxes, which stay disabled.
TEST_F(ButtonTest, SelectingOrDeselectingADisabledButtonEnablesIt)
{
    for (const bool isSelected : {false, true}) {
        button.disable();
        button.setSelected(isSelected);
        EXPECT_TRUE(button.isEnabled());
    }
}

TEST_F(ButtonTest, StaysDisabledWhenItsReleaseDisablesIt)
{
    owner.disablesOnRelease = true;
    // The listener disables the button in the middle of its release handling, so the button must
    // not set another state after the message.
    toolkit.click(20, 20);
    EXPECT_FALSE(button.isEnabled()) << "the button undoes what its listener did";
}

TEST_F(ButtonTest, AListenerMayGoBeforeItsButton)
{
    {
        Owner passing;
        // The listener is destroyed at the end of this block while the button lives on. The click
        // must not reach it, but still takes the button through its states.
        button.setListener(&passing);
    }
    toolkit.click(20, 20);
    EXPECT_EQ(button.getState(), Button::stateOver);
}
