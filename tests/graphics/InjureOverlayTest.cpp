#include "graphics/InjureOverlay.h"

#include "DataFolder.h"
#include "graphics/SpriteCamera.h"
#include "graphics/images/ImageMaps.h"
#include "support/GameStep.h"
#include "support/RecordDrawing.h"

#include <gtest/gtest.h>

TEST(InjureOverlay, FlashesLongerAndStrongerForAHeavierHit)
{
    const DataFolder data;
    data.write(DataFolder::imageMaps, R"(<m><imagemap name="effects">
        <cell name="injureclear" x1="0" y1="0" x2="8" y2="8"/></imagemap></m>)");
    const support::RecordingGraphic& graphic =
        support::recordDrawing(*BGUI::ImageMaps::get("effects"));

    const struct {
        double strength; // 0 for no hit at all
        double time;
        float opacity;
    } cases[] = {
        {0, 0, 0},        {0.1, 0.03, 0.75f}, {0.1, 0.1, 1.5f},   {0.1, 0.32, 0.75f},
        {0.1, 0.53, 0},   {0.01, 0.1, 0.5f},  {0.01, 0.33, 0},    {0.055, 0.1, 1},
        {0.055, 0.43, 0}, {5, 0.1, 1.5f},     {0.001, 0.1, 0.5f},
    };
    for (const auto& c : cases) {
        const std::size_t before = graphic.blits.size();
        SpriteCamera camera;
        if (c.strength > 0)
            camera.getInjureOverlay().takeDamage(c.strength);
        const support::GameStep step(c.time);
        camera.update(0, 9000, 0, 9000, false, 0, 0, 0, 0, 0, 1);
        camera.drawColourOverlay(10, 20, 30, 40);
        ASSERT_EQ(graphic.blits.size() - before, c.opacity > 0 ? 1u : 0u) << c.time;
        if (c.opacity > 0) {
            const auto& [red, green, blue, alpha] = graphic.blits.back().colour;
            EXPECT_GT(red, green + blue);
            EXPECT_NEAR(alpha, c.opacity, 1e-5);
            EXPECT_EQ(graphic.blits.back().values[12], 30);
        }
    }
}
