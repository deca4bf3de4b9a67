#include "gui/ScreenClip.h"

#include "gui/widgets/WidgetDrawing.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

using BGUI::ScreenClip;

TEST(ScreenClip, StaysWithinTheOneAroundAndGivesWayToIt)
{
    constexpr support::Pixel white = {255, 255, 255, 255};
    constexpr support::Pixel black = {0, 0, 0, 255};

    support::Toolkit toolkit;
    support::drawFrame(toolkit.headless, [&] {
        BGUI::fillRect({0, 0, 100, 100}, BGUI::grey(0, 1));
        const ScreenClip outer({10, 10, 50, 50});
        {
            const ScreenClip inner({40, 0, 90, 20});
            BGUI::fillRect({0, 0, 100, 100}, BGUI::grey(1, 1));
        }
        BGUI::fillRect({0, 40, 100, 100}, BGUI::grey(1, 1));
    });
    EXPECT_EQ(toolkit.headless.pixel(45, 15), white);
    EXPECT_EQ(toolkit.headless.pixel(60, 15), black);
    EXPECT_EQ(toolkit.headless.pixel(45, 5), black);
    EXPECT_EQ(toolkit.headless.pixel(20, 45), white);
    EXPECT_EQ(toolkit.headless.pixel(60, 45), black);
    EXPECT_EQ(toolkit.headless.pixel(20, 60), black);
}
