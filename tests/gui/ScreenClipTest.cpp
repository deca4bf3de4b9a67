/*
 * Paints a frame black, paints white through nested clips and reads single pixels back. A clip
 * applies from its construction to the end of its scope, so the braces decide which clips are in
 * force for a fill.
 */
#include "gui/ScreenClip.h"

#include "gui/widgets/WidgetDrawing.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

using BGUI::ScreenClip;

// Long texts and the pages of the gallery are cut off at their frames.
TEST(ScreenClip, AnInnerClipStaysWithinTheOuterOneWhichAppliesAgainAfterwards)
{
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
    const auto isDrawn = [&](int x, int y) { return toolkit.headless.pixel(x, y)[0] == 255; };
    EXPECT_TRUE(isDrawn(45, 15)) << "nothing is drawn in the inner clip";
    EXPECT_FALSE(isDrawn(60, 15)) << "the inner clip reaches beyond the right of the outer one";
    EXPECT_FALSE(isDrawn(45, 5)) << "the inner clip reaches beyond the top of the outer one";
    // This point lies left of the inner clip, which starts at 40, so it can turn white only by the
    // last fill, after the inner scope has ended.
    EXPECT_TRUE(isDrawn(20, 45)) << "the inner clip still applies afterwards";
    EXPECT_FALSE(isDrawn(60, 45)) << "the outer clip doesn't apply again";
    EXPECT_FALSE(isDrawn(20, 60)) << "the outer clip doesn't apply again";
}
