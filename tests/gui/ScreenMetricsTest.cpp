#include "gui/ScreenMetrics.h"

#include <gtest/gtest.h>

using BGUI::ScreenMetrics;

// The joystick keeps a distance in inches from the edges of any screen, which takes the width and the height.
TEST(ScreenMetrics, MeasuresTheScreenInInches)
{
    ScreenMetrics::setPhysicalDimensions(1080, 1920, 400);
    EXPECT_DOUBLE_EQ(ScreenMetrics::getPhysicalWidthInches(), 4.8);
    EXPECT_DOUBLE_EQ(ScreenMetrics::getPhysicalHeightInches(), 2.7);
    EXPECT_DOUBLE_EQ(ScreenMetrics::getAveragePhysicalDimInches(), 3.75);
    EXPECT_NEAR(ScreenMetrics::getPhysicalDiameterInches(), 5.507, 0.001);
    EXPECT_DOUBLE_EQ(ScreenMetrics::getPhysicalAreaSquareInches(), 12.96);
}

TEST(ScreenMetrics, KeepsPlayAwayFromTheEdgesAndTheNotch)
{
    ScreenMetrics::setSafeAreaInsets(0, 0, 0, 0);
    const int usualLeft = ScreenMetrics::getInGameSafeLeft();
    const int usualTop = ScreenMetrics::getInGameSafeTop();
    const int usualRight = ScreenMetrics::getInGameSafeRight();
    EXPECT_GT(usualLeft, 0);
    EXPECT_GT(usualTop, 0);
    EXPECT_GT(usualRight, 0);

    ScreenMetrics::setSafeAreaInsets(80, 0, 0, 7);
    EXPECT_EQ(ScreenMetrics::getInGameSafeLeft(), usualLeft + 80);
    EXPECT_EQ(ScreenMetrics::getInGameSafeTop(), usualTop);
    EXPECT_EQ(ScreenMetrics::getInGameSafeRight(), usualRight);

    ScreenMetrics::setSafeAreaInsets(0, 0, 0, 0);
}

// For a picture that is drawn smaller than the screen and then enlarged. The game draws it in full size.
TEST(ScreenMetrics, TheSpaceForANotchShrinksWithThePicture)
{
    ScreenMetrics::setSafeAreaInsets(80, 0, 0, 7);
    ScreenMetrics::setActualToRenderMult(0.5);
    EXPECT_EQ(ScreenMetrics::getSafeAreaInsetLeftRender(), 40);
    EXPECT_EQ(ScreenMetrics::getSafeAreaInsetBottomRender(), 4); // 3.5, rounded
    EXPECT_EQ(ScreenMetrics::getSafeAreaInsetBottom(), 7);

    ScreenMetrics::setActualToRenderMult(1);
    ScreenMetrics::setSafeAreaInsets(0, 0, 0, 0);
}
