#include "play/Camera.h"

#include "gui/Window.h"
#include "support/GameStep.h"

#include <gtest/gtest.h>

namespace {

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
    BGUI::Window window;
    Camera camera{framedWindow()};
};

}

TEST_F(CameraTest, APanThatOvershootsEndsOnItsDestination)
{
    ASSERT_TRUE(camera.panCameraTo({10.5, 0}, false, 5000));
    EXPECT_FALSE(camera.panCameraTo({-999, 0}, false, 5000));
    camera.update();

    EXPECT_FALSE(camera.isPanning());
    EXPECT_EQ(camera.getPos(), BGUI::Vector2d(10.5, 0));
    EXPECT_EQ(window.getSpriteLeft(), -390);
    EXPECT_EQ(window.getSpriteRight(), 410);
}

TEST_F(CameraTest, AnAcceleratedPanSpeedsUpCruisesAndBrakes)
{
    camera.panCameraTo({0, 10000}, true, 2000);
    int steps = 0;
    for (; camera.isPanning() && steps < 1000; ++steps)
        camera.update();

    EXPECT_GT(steps * 0.016, 5.5) << "the camera starts and stops at full speed";
    EXPECT_LT(steps * 0.016, 10);
    EXPECT_EQ(window.getSpriteTop(), 9700);
}
