#include "effects/EffectsTest.h"

using DriftersTest = EffectsTest;

TEST_F(DriftersTest, SlowDevicesAndTwoPlayersGetFewerAndLargerOnes)
{
    const struct {
        bool lots;
        int cameras;
        int rays, specks;
        float speckScale;
    } cases[] = {{true, 1, 33, 25, 1}, {false, 1, 8, 9, 1.5f}, {false, 2, 8, 2, 2.7f}};
    for (const auto& test : cases) {
        const WavePool pool({.bottomRight = {1000, 1000},
                             .numCameras = test.cameras,
                             .lotsOfDebris = test.lots,
                             .lotsOfLightRays = test.lots});
        const WaterDebrisEngine debris(pool, WaterDebrisEngine::Depth::middle);
        EXPECT_EQ(LightRayEngine(pool, LightRayEngine::backLayer).getCapacity(), test.rays);
        EXPECT_EQ(debris.getCapacity(), test.specks);
        EXPECT_FLOAT_EQ(debris.getSizeScale(), test.speckScale);
    }
}

TEST_F(DriftersTest, TheyStayAroundATravellingCameraAndBelowTheSurface)
{
    const WavePool pool(sea());
    LightRayEngine light(pool, LightRayEngine::backLayer);
    WaterDebrisEngine debris(pool, WaterDebrisEngine::Depth::near);

    for (BGUI::Vector2d centre = {0, 100}; centre.x < 4900; centre += {7, 1}) {
        light.update(centre, centre.x == 0);
        debris.update(centre, 0, centre.x == 0);
        for (const LightRay& ray : activeOf(light)) {
            ASSERT_NEAR(centre.y + ray.pos.y, 5, 1e-6);
            ASSERT_LE(centre.x + ray.pos.x, 5000);
            ASSERT_LE(std::abs(ray.pos.x), 1400);
        }
        for (const WaterDebris& speck : activeOf(debris))
            if (speck.opacity > 0) {
                ASSERT_GT(centre.y + speck.pos.y, 20);
                ASSERT_LE(std::abs(speck.pos.x), 1400);
            }
    }
    const auto isClear = [](const Drifter& drifter) { return drifter.opacity > 0.5f; };
    EXPECT_TRUE(std::ranges::any_of(activeOf(light), isClear));
    EXPECT_TRUE(std::ranges::any_of(activeOf(debris), isClear));
}

TEST_F(DriftersTest, TheyFadeInAndStayBehindWhenTheCameraMoves)
{
    const WavePool pool(sea());
    WaterDebrisEngine debris(pool, WaterDebrisEngine::Depth::near);
    LightRayEngine light(pool, LightRayEngine::frontLayer);
    const auto expectStay = [](const auto& before, const auto& after) {
        ASSERT_FALSE(before.empty());
        for (std::size_t i = 0; i < before.size(); ++i) {
            EXPECT_LT(before[i].opacity, 0.05);
            if (std::abs(before[i].pos.x) > 300) // it may have left, and come in on the other side
                continue;
            const double stayed = before[i].pos.x - 50 * before[i].parallax;
            EXPECT_NEAR(after[i].pos.x, stayed, 2);
            EXPECT_NE(after[i].pos.x, stayed) << "it drifts";
        }
    };
    debris.update({0, 500}, 0, false);
    light.update({0, 500}, false);
    const std::vector<WaterDebris> specks = activeOf(debris);
    const std::vector<LightRay> rays = activeOf(light);
    debris.update({50, 500}, 0, false);
    light.update({50, 500}, false);
    expectStay(specks, activeOf(debris));
    expectStay(rays, activeOf(light));
}

TEST_F(DriftersTest, NearSpecksAreLargerAndPassFasterThanFarOnes)
{
    const WavePool pool(sea());
    WaterDebrisEngine near(pool, WaterDebrisEngine::Depth::near);
    WaterDebrisEngine far(pool, WaterDebrisEngine::Depth::far);
    near.update({0, 500}, 0, false);
    far.update({0, 500}, 0, false);
    for (const WaterDebris& speck : activeOf(near))
        for (const WaterDebris& behind : activeOf(far)) {
            ASSERT_GT(speck.size, behind.size);
            ASSERT_GT(speck.parallax, behind.parallax);
            ASSERT_LT(speck.size, width / 16) << "it is a speck";
        }
}

TEST_F(DriftersTest, RaysLeanAwayFromASunAboveTheViewThatDrawsThem)
{
    const WavePool pool(sea());
    LightRayEngine light(pool, LightRayEngine::frontLayer);
    light.update({0, 300}, true);
    camera.setPos({250, 300});
    stage.draw([&] { light.draw(view().getMatrix(), 1); });

    const std::vector<host::Vertex> corners = stage.vertices();
    ASSERT_FALSE(corners.empty());
    for (std::size_t i = 0; i < corners.size(); i += 4) {
        EXPECT_LT(corners[i].a, 40) << "it is faint";
        const std::span ray = std::span(corners).subspan(i, 4);
        EXPECT_GT(ray[3].y - ray[0].y, 2 * (ray[1].x - ray[0].x)) << "it is longer than wide";
        BGUI::Vector2d middle;
        for (const host::Vertex& corner : ray)
            middle += BGUI::Vector2d(corner.x, corner.y) / 4;
        const double topX = activeOf(light)[i / 4].pos.x - 250;
        EXPECT_NEAR((middle.x - width / 2) / (middle.y + 1000), topX / 1005, 1e-3);
    }
}
