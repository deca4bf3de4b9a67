/*
 * Feeds made-up touches to the joystick and the boost button and checks their state and their
 * picture. Touches go straight to the controls, without passing through the game, which is there
 * for the options and for drawing. The joystick moves over time only when update() is called, and
 * the tests also call it once after changing an option so that the change takes effect. Pictures
 * are judged by the area that was drawn and by the pixels inside it.
 */
#include "play/controls/VirtualButton.h"
#include "play/controls/VirtualJoystick.h"

#include "core/time/Timer.h"
#include "profile/Options.h"
#include "support/Game.h"

#include <gtest/gtest.h>

using BGUI::DEvent;

namespace {

// Events with the same finger number belong to one touch, from its beginning to its end. Tests
// that need a second finger pass another number.
DEvent touch(DEvent::TouchPhase phase, int x, int y, int finger = 1)
{
    DEvent event;
    event.type = DEvent::touched;
    event.touchPhase = phase;
    event.touchKey = finger;
    event.touchX = x;
    event.touchY = y;
    return event;
}

class OnScreenControlsTest : public testing::Test {
protected:
    OnScreenControlsTest() { joystick.reset(); }

    // Runs whole steps of Timer::dt until at least the given time has passed, so any time above
    // zero gives one update or more.
    void update(double seconds)
    {
        for (double time = 0; time < seconds; time += BGUI::Timer::dt)
            joystick.update();
    }

    // Declared first, so that the game is there before the controls are built and until after they
    // are destroyed.
    support::Game game{support::phone};
    VirtualJoystick joystick;
    VirtualButton button;
};

}

TEST_F(OnScreenControlsTest, TheJoystickFollowsOneFingerOfTheLeftHalf)
{
    joystick.touchEvent(touch(DEvent::touchBegan, 700, 300, 3));
    EXPECT_FALSE(joystick.getCurrentTouchRef()) << "a finger of the right half takes the joystick";

    joystick.touchEvent(touch(DEvent::touchBegan, 200, 300));
    // Finger 2 comes while finger 1 holds the joystick. Neither its touch nor its lifting may
    // disturb the first, which goes on to 900 at its old height and so deflects fully to the
    // right, with no vertical part.
    joystick.touchEvent(touch(DEvent::touchBegan, 100, 100, 2));
    joystick.touchEvent(touch(DEvent::touchMoved, 900, 300));
    joystick.touchEvent(touch(DEvent::touchEnded, 100, 100, 2));
    EXPECT_DOUBLE_EQ(joystick.getJoystickPosX(), 1);
    EXPECT_NEAR(joystick.getJoystickPosY(), 0, 1e-9);

    // The finger began at x = 200, so a centre beyond 250 shows that the outline came after it.
    update(1);
    EXPECT_GT(joystick.getOutlineCenterX(), 250) << "the outline is not dragged along";
}

TEST_F(OnScreenControlsTest, TheJoystickIsDrawnWhereItTakesTheFinger)
{
    const BGUI::ClipRect drawn = game.drawnArea([&] { joystick.draw(); });
    EXPECT_NEAR((drawn.left + drawn.right) / 2, joystick.getOutlineCenterX(), 5);
    EXPECT_NEAR((drawn.top + drawn.bottom) / 2, joystick.getOutlineCenterY(), 5);
}

TEST_F(OnScreenControlsTest, TheNubFollowsTheFingerInsideItsRing)
{
    Options::instance().setJoystickFloating(false);
    joystick.update();
    const auto drawJoystick = [&] { return game.drawnArea([&] { joystick.draw(); }); };
    const BGUI::ClipRect ring = drawJoystick();
    // Read after the joystick has been drawn at rest, to be compared with the same area once the
    // finger is down.
    const std::vector<support::Pixel> atRest = game.pixelsIn(ring);

    // The finger lies far beyond the ring. The nub must move towards it but stop at the edge, so
    // the drawn area keeps its right and upper borders.
    joystick.touchEvent(touch(DEvent::touchBegan, 500, 300));
    const BGUI::ClipRect drawn = drawJoystick();
    EXPECT_FALSE(game.pixelsIn(ring) == atRest) << "the nub stays where it is";
    EXPECT_NEAR(drawn.right, ring.right, 5) << "the nub leaves its ring";
    EXPECT_NEAR(drawn.top, ring.top, 5) << "the nub leaves its ring";
}

TEST_F(OnScreenControlsTest, APressedBoostButtonLooksOtherwise)
{
    const BGUI::ClipRect area = game.drawnArea([&] { button.draw(); });
    const std::vector<support::Pixel> usual = game.pixelsIn(area);
    button.touchEvent(touch(DEvent::touchBegan, 900, 500));
    // Only the new pixels matter here. They are compared within the first area, so both lists
    // cover the same place.
    game.drawnArea([&] { button.draw(); });
    EXPECT_FALSE(game.pixelsIn(area) == usual);
}

TEST_F(OnScreenControlsTest, AFloatingJoystickGoesHomeSomeTimeAfterItIsLetGo)
{
    const double home = joystick.getOutlineCenterX();
    // The outline settles at 300, where the finger lands. The 30 pixels to the point of lifting
    // are too few to drag it.
    joystick.touchEvent(touch(DEvent::touchBegan, 300, 300));
    joystick.touchEvent(touch(DEvent::touchEnded, 330, 300));

    update(0.5);
    EXPECT_EQ(joystick.getOutlineCenterX(), 300) << "it leaves the thumb that only rests";
    // By now it must have arrived exactly at home, not just close to it, and the deflection must
    // be gone.
    update(5);
    EXPECT_NEAR(joystick.getJoystickPosX(), 0, 1e-9);
    EXPECT_EQ(joystick.getOutlineCenterX(), home);
}

TEST_F(OnScreenControlsTest, AFixedJoystickStaysInItsCorner)
{
    Options::instance().setJoystickFloating(false);
    joystick.update();
    const double home = joystick.getOutlineCenterY();

    joystick.touchEvent(touch(DEvent::touchBegan, 100, 100));
    update(1);
    EXPECT_EQ(joystick.getOutlineCenterY(), home);
    // Up is negative, and the finger is far above the corner, so the nub is pushed almost fully
    // against the ring.
    EXPECT_LT(joystick.getJoystickPosY(), -0.99);
}

TEST_F(OnScreenControlsTest, TheJoystickIsAsLargeAsThePlayerWants)
{
    const auto widthAt = [&](double size) {
        Options::instance().setJoystickSize(size);
        // Applies the size to the joystick before it is measured.
        joystick.update();
        const BGUI::ClipRect drawn = game.drawnArea([&] { joystick.draw(); });
        return drawn.right - drawn.left;
    };
    EXPECT_GT(widthAt(1), 1.3 * widthAt(0));
}

TEST_F(OnScreenControlsTest, TheSmallestJoystickHasRoomForItsNub)
{
    Options::instance().setJoystickFloating(false);
    Options::instance().setJoystickSize(0);
    joystick.update();
    joystick.touchEvent(touch(DEvent::touchBegan, 100, 100));
    update(1);
    EXPECT_LT(joystick.getJoystickPosY(), -0.99);
}

// A safeguard: even the smallest joystick that a player can choose has room.
TEST_F(OnScreenControlsTest, AJoystickWithoutRoomForItsNubIsNotDeflected)
{
    joystick.setOutlineDiameter(75); // no larger than the nub, which can't move in it
    // A deflection taken as a share of the free room would divide by zero here. The expected
    // answer is 0, however far away the nub is sent.
    joystick.setNubCenter(500, 0);
    EXPECT_EQ(joystick.getJoystickPosX(), 0);
}

TEST_F(OnScreenControlsTest, TheBoostButtonIsHeldUntilItsOwnFingerIsLifted)
{
    button.touchEvent(touch(DEvent::touchBegan, 600, 20));
    EXPECT_FALSE(button.isDown());

    button.touchEvent(touch(DEvent::touchBegan, 900, 500, 2)); // well outside its picture
    // Lifting finger 1, which never held the button, must not release it, nor may finger 2 sliding
    // off to (10, 10). Only the end of finger 2 does, wherever that happens.
    button.touchEvent(touch(DEvent::touchEnded, 600, 20));
    button.touchEvent(touch(DEvent::touchMoved, 10, 10, 2));
    EXPECT_TRUE(button.isDown());
    button.touchEvent(touch(DEvent::touchEnded, 10, 10, 2));
    EXPECT_FALSE(button.isDown());
}
