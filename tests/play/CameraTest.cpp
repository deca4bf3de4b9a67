/*
 * Moves a camera over a bare window, without a game, and checks where its pans end and how long
 * they take. The window shows 800 by 600 units around the origin, and each update() advances the
 * pan by one step of fixed length.
 */
#include "play/Camera.h"

#include "gui/Window.h"
#include "support/GameStep.h"

#include <gtest/gtest.h>

namespace {

// This camera moves over the contents of any window. The views of play have one of their own.
class CameraTest : public testing::Test {
protected:
    BGUI::Window* framedWindow()
    {
        window.setSpriteLeft(-400);
        window.setSpriteRight(400);
        window.setSpriteTop(-300);
        window.setSpriteBottom(300);
        return &window;
    }

    support::GameStep step{0.016};
    // Must be declared before the camera, whose initialiser calls framedWindow() and so needs a
    // finished window.
    BGUI::Window window;
    Camera camera{framedWindow()};
};

}

TEST_F(CameraTest, APanThatOvershootsEndsOnItsDestination)
{
    const BGUI::Vector2d destination(10.5, 0); // nearer than a single step leads
    ASSERT_TRUE(camera.panCameraTo(destination, false, 5000));
    // One step leads 5000 * 0.016 = 80 units, far beyond 10.5. The camera keeps the half unit, but
    // the window moves by 10.
    camera.update();

    EXPECT_FALSE(camera.isPanning());
    EXPECT_EQ(camera.getPos(), destination);
    EXPECT_EQ(window.getSpriteLeft(), -400 + 10) << "the picture is not moved by whole pixels";
    EXPECT_EQ(window.getSpriteRight(), 400 + 10) << "the picture is not moved by whole pixels";
}

TEST_F(CameraTest, NoPanBeginsWhileAnotherRuns)
{
    const BGUI::Vector2d destination(10, 0);
    ASSERT_TRUE(camera.panCameraTo(destination, false, 5000));
    EXPECT_FALSE(camera.panCameraTo({-999, 0}, false, 5000));
    camera.update();
    EXPECT_EQ(camera.getPos(), destination);
}

TEST_F(CameraTest, AnAcceleratedPanSpeedsUpCruisesAndBrakes)
{
    camera.panCameraTo({0, 10000}, true, 2000); // 5 seconds, if it were always at full speed
    int steps = 0;
    // The limit of 1000 steps, 16 seconds, makes a pan that never ends fail instead of hang.
    for (; camera.isPanning() && steps < 1000; ++steps)
        camera.update();

    EXPECT_GT(steps * 0.016, 5.5) << "the camera starts and stops at full speed";
    EXPECT_LT(steps * 0.016, 10) << "the camera never gets to full speed";
    EXPECT_EQ(window.getSpriteTop(), -300 + 10000) << "the camera stops elsewhere";
}
