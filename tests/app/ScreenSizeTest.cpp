#include "app/ScreenSize.h"

#include "support/HeadlessEngine.h"

#include <gtest/gtest.h>

// The joystick's distance from the screen's edges depends on this estimate. In the game, both sources always
// tell the same number, so only the limits of 120 and 700 matter.
TEST(ScreenSizeTest, EstimatesThePixelsOfAnInchFromTwoSources)
{
    const struct {
        const char* what;
        int engine, device;
        int estimate;
    } cases[] = {
        {"both tell nothing: the fewest that are believed", 0, 0, 120},
        {"they almost agree: the device is right", 160, 150, 150},
        {"they just about agree: the device is right", 190, 172, 172},
        {"they disagree: the middle", 320, 160, 240},
        {"they disagree: the middle, rounded up", 161, 120, 141},
        {"both are nonsense: the most that are believed", 1000, 1000, 700},
    };
    for (const auto& [what, engine, device, estimate] : cases)
        EXPECT_EQ(estimatePixelsPerInch(engine, device), estimate) << what;
}

// A tablet has more than 16 square inches. The game needs this only when it is started with --dpi.
TEST(ScreenSizeTest, TellsTabletsFromPhones)
{
    using BGUI::SizeClass;
    EXPECT_EQ(sizeClassOf(squareInches({1080, 1920}, 160)), SizeClass::tablet);
    EXPECT_EQ(sizeClassOf(squareInches({1080, 1920}, 440)), SizeClass::phone);
    EXPECT_EQ(sizeClassOf(squareInches({800, 800}, 200)), SizeClass::phone); // 4 x 4 inches
    EXPECT_EQ(sizeClassOf(squareInches({801, 800}, 200)), SizeClass::tablet);
}

TEST(ScreenSizeTest, ADesktopCountsAsATabletHoweverSmallItsWindowIs)
{
    const support::HeadlessEngine headless({400, 300});
    measureScreen();
    EXPECT_EQ(BGUI::device.sizeClass, BGUI::SizeClass::tablet);
}
