#include "app/ScreenSize.h"

#include "support/HeadlessEngine.h"

#include <gtest/gtest.h>

TEST(ScreenSizeTest, WeighsBothDensities)
{
    struct Case {
        int engine;
        int device;
        int estimate;
    };
    for (const Case& c : {
             Case{0, 0, 120},       // nonsense
             Case{160, 150, 150},   // they agree: the device's own
             Case{190, 172, 172},   // just so
             Case{320, 160, 240},   // the middle
             Case{161, 120, 141},   // rounded
             Case{1000, 1000, 700}, // the densest
         })
        EXPECT_EQ(estimatePixelsPerInch(c.engine, c.device), c.estimate)
            << c.engine << ", " << c.device;
}

TEST(ScreenSizeTest, TellsTabletsFromPhones)
{
    using BGUI::SizeClass;
    EXPECT_EQ(sizeClassOf(squareInches({1080, 1920}, 160)), SizeClass::tablet);
    EXPECT_EQ(sizeClassOf(squareInches({1080, 1920}, 440)), SizeClass::phone);
    EXPECT_EQ(sizeClassOf(squareInches({800, 800}, 200)), SizeClass::phone); // exactly 16
    EXPECT_EQ(sizeClassOf(squareInches({801, 800}, 200)), SizeClass::tablet);
}

TEST(ScreenSizeTest, ADesktopCountsAsATabletHoweverSmallItsWindowIs)
{
    const support::HeadlessEngine headless({400, 300});
    measureScreen();
    EXPECT_EQ(BGUI::device.sizeClass, BGUI::SizeClass::tablet);
}
