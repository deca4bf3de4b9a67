#include "gui/ScreenMetrics.h"

#include <gtest/gtest.h>

using BGUI::ScreenMetrics;

TEST(ScreenMetrics, MeasuresTheScreenInInches)
{
    ScreenMetrics::setPhysicalDimensions(1080, 1920, 400);
    EXPECT_DOUBLE_EQ(ScreenMetrics::getPhysicalWidthInches(), 4.8);
    EXPECT_DOUBLE_EQ(ScreenMetrics::getPhysicalHeightInches(), 2.7);
    EXPECT_DOUBLE_EQ(ScreenMetrics::getAveragePhysicalDimInches(), 3.75);
    EXPECT_NEAR(ScreenMetrics::getPhysicalDiameterInches(), 5.507, 0.001);
    EXPECT_DOUBLE_EQ(ScreenMetrics::getPhysicalAreaSquareInches(), 12.96);
}

TEST(ScreenMetrics, KeepsPlayAwayFromTheInsets)
{
    ScreenMetrics::setSafeAreaInsets(80, 0, 0, 7);
    EXPECT_EQ(ScreenMetrics::getInGameSafeLeft(), 110);
    EXPECT_EQ(ScreenMetrics::getInGameSafeTop(), 10);
    EXPECT_EQ(ScreenMetrics::getInGameSafeRight(), 30);

    ScreenMetrics::setActualToRenderMult(0.5);
    EXPECT_EQ(ScreenMetrics::getSafeAreaInsetLeftRender(), 40);
    EXPECT_EQ(ScreenMetrics::getSafeAreaInsetBottomRender(), 4);
    EXPECT_EQ(ScreenMetrics::getSafeAreaInsetBottom(), 7);

    ScreenMetrics::setActualToRenderMult(1);
    ScreenMetrics::setSafeAreaInsets(0, 0, 0, 0);
}
