/*
 * Feeds touches, keys, mouse and acceleration into the host's input and checks which events reach
 * the window's callback, and in which order. The callback writes each event as a line of text, and
 * take hands over the lines so far and starts afresh, so a test compares one step at a time. A
 * finger yields a touch event and, if it drives the pointer, a mouse event after it. The engine is
 * shared with other tests while the window is new for each, so a test has to undo what it changes
 * in the engine.
 */
#include "platform/KMiscTools.h"
#include "platform/KWindowStage.h"
#include "support/HeadlessEngine.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace {

using Lines = std::vector<std::string>;

// One event in a line that can be read: what happened and what it carries.
std::string describe(const KEvent& event)
{
    // Each value gets a space in front. Whole numbers are written as such and floats with six
    // decimals, as in "2.000000".
    const auto numbers = [](auto... values) {
        std::string text;
        ((text += " " + std::to_string(values)), ...);
        return text;
    };

    switch (event.type) {
    case eventPointerMoved:
        return "move" + numbers(event.mouseX, event.mouseY, event.mouseButton);
    case eventButtonPressed:
        return "press" + numbers(event.mouseX, event.mouseY, event.mouseButton);
    case eventButtonReleased:
        return "release" + numbers(event.mouseX, event.mouseY, event.mouseButton);
    case eventCharacter:
        // Without the cast, a byte above 127 could come out negative: 195 as -61.
        return "character" + numbers(static_cast<unsigned char>(event.character));
    case eventKeyPressed:
        return "key down" + numbers(int(event.key)) + " " + event.character;
    case eventKeyReleased:
        return "key up" + numbers(int(event.key)) + " " + event.character;
    case eventWheel:
        return "wheel" + numbers(event.wheelDelta);
    case eventAcceleration:
        return "acceleration" + numbers(event.accelX, event.accelY, event.accelZ);
    case eventTouch: {
        // The phase is used as an index, so the names must stand in the order of its values.
        const char* phases[] = {"began", "moved", "ended"};
        return std::string("touch ") + phases[event.touchPhase] + " #" +
               std::to_string(event.touchTrackId) + " " + std::to_string(event.touchIndex) + "/" +
               std::to_string(event.touchCount) + " at" + numbers(event.touchX, event.touchY) +
               " from" + numbers(event.touchPrevX, event.touchPrevY);
    }
    default:
        // An event of another type still leaves a line, so a comparison fails instead of missing
        // it.
        return "?" + numbers(event.type);
    }
}

class WindowEvents : public testing::Test {
protected:
    WindowEvents()
    {
        window.createGameWindow(1024, 768, -1, false, "test", 0);
        // Every event is reported as handled. The lines must be text, as the event may be gone
        // after the call.
        window.setTSLCallBack([this](KEvent* event) {
            lines.push_back(describe(*event));
            return true;
        });

        // Half a minute into the run, a window's first finger releases the pointer before it presses.
        down(0, 0, 0);
        up(0, 0, 0);
        // The finger above has used number 0, so the first finger of a test is #1.
        take();
    }

    void touch(host::TouchPhase phase, int finger, float x, float y, host::Point previous = {})
    {
        headless.engine.input().touch({finger, phase, {x, y}, previous});
    }
    void down(int finger, float x, float y) { touch(host::TouchPhase::began, finger, x, y); }
    // The previous point is the same as the new one, so an ended touch shows no movement.
    void up(int finger, float x, float y) { touch(host::TouchPhase::ended, finger, x, y, {x, y}); }

    Lines take() { return std::exchange(lines, {}); }

    support::HeadlessEngine& headless = support::HeadlessEngine::kept();
    KWindowStage window;
    Lines lines;
};

TEST_F(WindowEvents, OneFingerAtATimeDrivesThePointer)
{
    down(7, 10.9f, 0);
    // The host counts y from the top and the window from the bottom, so 0 becomes 768, and 10.9 is
    // cut to 10. The number #1 is the window's own and has nothing to do with the host's 7. A new
    // touch comes "from 0 0", without turning y around.
    EXPECT_EQ(take(), (Lines{"touch began #1 0/1 at 10 768 from 0 0", "press 10 768 1"}));
    EXPECT_TRUE(KInput::getLeftButtonState());

    down(8, 20, 768);
    EXPECT_EQ(take(), (Lines{"touch began #2 1/2 at 20 0 from 0 0"}));

    touch(host::TouchPhase::moved, 7, 30, 100, {10, 0});
    // The previous point is turned around like the current one: (10, 0) becomes 10 768.
    EXPECT_EQ(take(), (Lines{"touch moved #1 0/2 at 30 668 from 10 768", "move 30 668 1"}));
    EXPECT_EQ(KInput::getMouseX(), 30);
    EXPECT_EQ(KInput::getMouseY(), 668);

    touch(host::TouchPhase::cancelled, 7, 30, 100, {30, 100});
    // A cancelled touch ends like a lifted one, or the button would stay down. The finger is still
    // counted in its last event, hence 0/2.
    EXPECT_EQ(take(), (Lines{"touch ended #1 0/2 at 30 668 from 30 668", "release 30 668 1"}));
    EXPECT_FALSE(KInput::getLeftButtonState());

    // The second finger stays a touch only; the next one to come down is the pointer again.
    touch(host::TouchPhase::moved, 8, 21, 768, {20, 768});
    // With the first finger gone, the index falls from 1 to 0, while #2 stays. An index is no
    // lasting name for a finger.
    EXPECT_EQ(take(), (Lines{"touch moved #2 0/1 at 21 0 from 20 0"}));
    down(9, 5, 5);
    EXPECT_EQ(take(), (Lines{"touch began #3 1/2 at 5 763 from 0 0", "press 5 763 1"}));
}

// Or a finger that rests on the screen would keep everybody else from the buttons.
TEST_F(WindowEvents, AFingerTakesThePointerOverAfterHalfAMinute)
{
    KMiscTools::incrementMillisecondsBySeconds(40);
    down(1, 0, 768);
    take();

    KMiscTools::incrementMillisecondsBySeconds(29.5f);
    down(2, 2, 768);
    // Half a second is missing: finger 1 has had the pointer for 29.5 seconds, counted from its
    // own press and not from the 40 seconds before.
    EXPECT_EQ(take(), (Lines{"touch began #2 1/2 at 2 0 from 0 0"}));

    KMiscTools::incrementMillisecondsBySeconds(1);
    down(3, 3, 768);
    // Now it is 30.5 seconds, and finger 2 coming down in between hasn't started the time anew.
    // The old press is released first, at the new finger's place, so that presses and releases
    // stay in pairs.
    EXPECT_EQ(take(),
              (Lines{"touch began #3 2/3 at 3 0 from 0 0", "release 3 0 1", "press 3 0 1"}));

    up(1, 0, 768);
    // Finger 1 has lost the pointer, so lifting it ends the touch but must not release the button
    // that finger 3 holds.
    EXPECT_EQ(take(), (Lines{"touch ended #1 0/3 at 0 0 from 0 0"}));
    up(3, 3, 768);
    EXPECT_EQ(take(), (Lines{"touch ended #3 1/2 at 3 0 from 3 0", "release 3 0 1"}));
}

TEST_F(WindowEvents, UnknownAndTooManyFingersAreLogged)
{
    support::LogCapture log;
    touch(host::TouchPhase::moved, 5, 1, 1);
    up(5, 1, 1);
    EXPECT_EQ(take(), Lines{});
    EXPECT_EQ(log.count("KWindowStage function:messageOnTouchMoved line:"), 1);
    EXPECT_EQ(log.count("KWindowStage function:messageOnTouchEnded line:"), 1);

    for (int finger = 0; finger < 20; ++finger)
        down(finger, 1, 1);
    EXPECT_EQ(log.count("messageOnTouchBegan"), 0);
    take();
    down(20, 0, 768);
    EXPECT_EQ(log.count("messageOnTouchBegan"), 1);
    // Finger 21 is logged but not dropped: its touch still arrives, with index 20 of 21.
    EXPECT_EQ(take(), (Lines{"touch began #21 20/21 at 0 0 from 0 0"}));
}

// Each touch gets a number of its own, by which the game tells the fingers apart.
TEST(KWindowStage, TrackIdsStartAgainAfterAMillion)
{
    KWindowStage window;
    // The number 1000000 itself is still given out, and 0 follows it.
    for (int id = 0; id <= 1000000; ++id)
        ASSERT_EQ(window.fetchNewTouchTrackID(), id);
    EXPECT_EQ(window.fetchNewTouchTrackID(), 0);
}

// With text input, the characters come from the system, which knows the keyboard's language.
// Character 36 is "$", and 195 and 169 together are "é".
TEST_F(WindowEvents, KeysGiveCharactersOnlyWithoutTextInput)
{
    host::Input& input = headless.engine.input();
    // The host has 1 to 9 in a row, so 4 is three after 1.
    const auto digit4 = host::Key(int(host::Key::digit1) + 3);

    input.key(host::Key::leftShift, true);
    input.key(digit4, true);
    input.key(digit4, false);
    // The key event carries the plain 4 even with Shift held, and only the character after it is
    // "$". Shift has no character and shows "?". Letting go of a key gives no character.
    EXPECT_EQ(take(), (Lines{"key down 5 ?", "key down 55 4", "character 36", "key up 55 4"}));
    EXPECT_FALSE(KInput::isPressed(keyDigit0 + 4)) << "a key that was let go stays down";

    input.setTextInputOn(true);
    input.key(digit4, true);
    input.text("$");
    // The key alone now gives no character, or "$" would arrive twice.
    EXPECT_EQ(take(), (Lines{"key down 55 4", "character 36"}));
    EXPECT_TRUE(KInput::isPressed(keyLeftShift));

    input.key(host::Key::escape, true);
    input.text("é");
    input.key(host::Key::backspace, true);
    // A character of two bytes arrives as two events. Backspace is no text, so its character 8
    // still comes from the key, while Escape gives none.
    EXPECT_EQ(take(), (Lines{"key down 24 ?", "character 195", "character 169", "key down 22 \b",
                             "character 8"}));
    // The engine outlives this test, and the next one expects its keys to give characters again.
    input.setTextInputOn(false);
}

TEST_F(WindowEvents, MouseWheelAndAccelerationReachTheWindow)
{
    host::Input& input = headless.engine.input();
    input.mouseMove({5, 700});
    input.mouseButton(3, true, {6, 700});
    input.mouseButton(3, false, {6, 700});
    input.mouseWheel(-2, {0, 0});
    input.acceleration(1, 2, 3);
    // The y of 700 becomes 68, and the host's button 3 arrives as button 1. Acceleration is turned
    // by a quarter: x takes the host's y, y takes its negative x, and z stays, so 1, 2, 3 becomes
    // 2, -1, 3.
    EXPECT_EQ(take(), (Lines{"move 5 68 0", "press 6 68 1", "release 6 68 1", "wheel -2",
                             "acceleration 2.000000 -1.000000 3.000000"}));
    EXPECT_FALSE(KInput::getLeftButtonState()) << "a button that was let go stays down";
}

}
