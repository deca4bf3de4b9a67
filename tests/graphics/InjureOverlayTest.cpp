/*
 * Sends hits of different strength to the injury overlay of a sprite camera and counts the frames
 * in which it draws. A fresh camera is updated and drawn 300 times for each damage, and the
 * recorded blits give the colour and opacity of each frame. A heavier hit must show in more frames
 * and reach a higher opacity.
 */
#include "graphics/InjureOverlay.h"

#include "DataFolder.h"
#include "graphics/SpriteCamera.h"
#include "graphics/images/ImageMaps.h"
#include "support/GameStep.h"
#include "support/RecordDrawing.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

TEST(InjureOverlay, FlashesRedLongerAndStrongerForAHeavierHit)
{
    const DataFolder data;
    data.write(DataFolder::imageMaps, R"(<m><imagemap name="effects">
        <cell name="injureclear" x1="0" y1="0" x2="8" y2="8"/></imagemap></m>)");
    std::vector<support::Blit>& blits =
        support::recordDrawing(*BGUI::ImageMaps::get("effects")).blits;
    const support::GameStep step(0.01);

    struct Flash {
        int steps = 0;
        float strongest = 0;
    };
    const auto flashAfter = [&](double damage) {
        SpriteCamera camera;
        if (damage > 0)
            camera.getInjureOverlay().takeDamage(damage);
        Flash flash;
        for (int i = 0; i < 300; ++i) {
            // Leaves nothing but the blits of this frame, so an empty list means that the flash
            // can't be seen now.
            blits.clear();
            camera.update(0, 9000, 0, 9000, false, 0, 0, 0, 0, 0, 1);
            camera.drawColourOverlay(10, 20, 30, 40);
            if (blits.empty())
                continue;
            const auto& [red, green, blue, opacity] = blits.back().colour;
            EXPECT_GT(red, std::max(green, blue));
            ++flash.steps;
            flash.strongest = std::max(flash.strongest, opacity);
        }
        // Looks at the last of the 300 frames: a flash must be over by then.
        EXPECT_TRUE(blits.empty()) << "it never ends";
        return flash;
    };
    const Flash none = flashAfter(0);
    const Flash light = flashAfter(0.01);
    const Flash heavy = flashAfter(0.1);
    EXPECT_EQ(none.steps, 0);
    EXPECT_GT(light.steps, 0);
    EXPECT_GT(heavy.steps, light.steps);
    EXPECT_GT(heavy.strongest, light.strongest);
}
