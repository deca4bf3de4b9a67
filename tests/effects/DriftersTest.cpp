/*
 * Checks the specks of debris and the rays of light that drift around the camera: how many there
 * are, where they are, how they fade and how they pass by. A typical test builds a pool, hands
 * camera positions to the engines' updates and inspects copies of the active particles. Only the
 * last test draws, because the slant of a ray shows in its vertices and not in its position.
 */
#include "effects/EffectsTest.h"

using DriftersTest = EffectsTest;

TEST_F(DriftersTest, SlowDevicesAndTwoPlayersGetFewerButLargerSpecks)
{
    const auto poolFor = [](bool lotsOfDebris, int players) -> WavePoolSettings {
        return {.bottomRight = {1000, 1000}, .numCameras = players, .lotsOfDebris = lotsOfDebris};
    };
    // Neighbours in this row differ in one setting: the first two in the amount of debris, the
    // last two in the number of players. Each comparison below therefore tests one cause.
    const WavePool fast(poolFor(true, 1)), slow(poolFor(false, 1)), split(poolFor(false, 2));
    const WaterDebrisEngine onFast(fast, WaterDebrisEngine::Depth::middle);
    const WaterDebrisEngine onSlow(slow, WaterDebrisEngine::Depth::middle);
    const WaterDebrisEngine onSplit(split, WaterDebrisEngine::Depth::middle);

    EXPECT_GT(onFast.getCapacity(), onSlow.getCapacity());
    EXPECT_GT(onSlow.getCapacity(), onSplit.getCapacity());
    EXPECT_LT(onFast.getSizeScale(), onSlow.getSizeScale());
    EXPECT_LT(onSlow.getSizeScale(), onSplit.getSizeScale());
}

TEST_F(DriftersTest, SlowDevicesGetFewerRays)
{
    const WavePool fast({.bottomRight = {1000, 1000}, .lotsOfLightRays = true});
    const WavePool slow({.bottomRight = {1000, 1000}, .lotsOfLightRays = false});
    EXPECT_GT(LightRayEngine(fast, LightRayEngine::backLayer).getCapacity(),
              LightRayEngine(slow, LightRayEngine::backLayer).getCapacity());
}

TEST_F(DriftersTest, WhereverTheCameraGoesThereAreSpecksAndRaysInTheWater)
{
    const WavePool pool(sea());
    LightRayEngine light(pool, LightRayEngine::backLayer);
    WaterDebrisEngine debris(pool, WaterDebrisEngine::Depth::near);

    // The camera makes 700 moves, to x = 4893 and y = 799. Its view is 800 wide, so at the end it
    // reaches to 5293, past the pool's edge at 5000, where rays must not follow. The last argument
    // of the updates is true for the first position only.
    for (BGUI::Vector2d centre = {0, 100}; centre.x < 4900; centre += {7, 1}) {
        light.update(centre, centre.x == 0);
        debris.update(centre, 0, centre.x == 0);
        for (const LightRay& ray : activeOf(light)) {
            // Adding the camera's centre turns a relative position back into one in the pool,
            // whose surface is at y = 0.
            ASSERT_NEAR(centre.y + ray.pos.y, 0, 30) << "a ray doesn't begin at the surface";
            ASSERT_LE(centre.x + ray.pos.x, 5000) << "a ray is beyond the pool";
            ASSERT_LE(std::abs(ray.pos.x), 3 * width) << "the camera has left a ray behind";
        }
        // Specks that can't be seen are left out, as their place doesn't matter.
        for (const WaterDebris& speck : activeOf(debris))
            if (speck.opacity > 0) {
                ASSERT_GT(centre.y + speck.pos.y, 10) << "a speck is in the air between two waves";
                ASSERT_LE(std::abs(speck.pos.x), 3 * width) << "the camera has left a speck behind";
            }
    }
    const auto isClear = [](const Drifter& drifter) { return drifter.opacity > 0.5f; };
    EXPECT_TRUE(std::ranges::any_of(activeOf(light), isClear)) << "there is no light";
    EXPECT_TRUE(std::ranges::any_of(activeOf(debris), isClear)) << "there are no specks";
}

TEST_F(DriftersTest, SpecksAndRaysFadeInAndOut)
{
    const WavePool pool(sea());
    WaterDebrisEngine debris(pool, WaterDebrisEngine::Depth::near);
    LightRayEngine light(pool, LightRayEngine::frontLayer);
    // Finds the highest opacity among the drifters that are just born or about to end, or 0 if
    // there are none. The margin of 0.02 is wider than a step of 0.016, so a drifter can't jump
    // across it between two updates.
    const auto clearestAtAnEnd = [](const auto& drifters) {
        float clearest = 0;
        for (const Drifter& drifter : drifters)
            if (std::min(drifter.age, drifter.lifetime - drifter.age) < 0.02f) // seconds
                clearest = std::max(clearest, drifter.opacity);
        return clearest;
    };
    for (double time = 0; time < 10; time += 0.016) { // longer than any of them lives
        debris.update({0, 500}, 0, false);
        light.update({0, 500}, false);
        // Without this, empty engines would pass the checks below with an opacity of 0.
        ASSERT_FALSE(activeOf(debris).empty() || activeOf(light).empty());
        ASSERT_LT(clearestAtAnEnd(activeOf(debris)), 0.1) << "a speck pops up or goes out at once";
        ASSERT_LT(clearestAtAnEnd(activeOf(light)), 0.1) << "a ray pops up or goes out at once";
    }
}

TEST_F(DriftersTest, SpecksAndRaysPassByWhenTheCameraMoves)
{
    const WavePool pool(sea());
    WaterDebrisEngine debris(pool, WaterDebrisEngine::Depth::near);
    LightRayEngine light(pool, LightRayEngine::frontLayer);
    const auto moveCameraTo = [&](double x) {
        debris.update({x, 500}, 0, false);
        light.update({x, 500}, false);
    };
    // Positions are relative to the camera. Near the edges of the view, some come in again.
    const auto expectBehind = [](const auto& before, const auto& after) {
        // Particles are compared by index, so both lists must hold the same ones in the same
        // order. The view reaches 400 to either side. Those beyond 300 are left out, because one
        // that leaves on the left and returns on the right would seem to move the wrong way.
        ASSERT_FALSE(before.empty());
        ASSERT_EQ(before.size(), after.size());
        for (std::size_t i = 0; i < before.size(); ++i)
            if (std::abs(before[i].pos.x) < 300) {
                EXPECT_LT(after[i].pos.x, before[i].pos.x - 10) << "it sticks to the camera";
            }
    };
    moveCameraTo(0);
    // These are copies, so they keep the old positions when the camera moves on by 50.
    const std::vector<WaterDebris> specks = activeOf(debris);
    const std::vector<LightRay> rays = activeOf(light);
    moveCameraTo(50);
    expectBehind(specks, activeOf(debris));
    expectBehind(rays, activeOf(light));
}

TEST_F(DriftersTest, NearSpecksAreLargerAndPassFasterThanFarOnes)
{
    const WavePool pool(sea());
    WaterDebrisEngine near(pool, WaterDebrisEngine::Depth::near);
    WaterDebrisEngine far(pool, WaterDebrisEngine::Depth::far);
    near.update({0, 500}, 0, false);
    far.update({0, 500}, 0, false);
    ASSERT_FALSE(activeOf(near).empty() || activeOf(far).empty());
    // Every pair is compared, so even the smallest near speck must exceed the largest far one.
    for (const WaterDebris& speck : activeOf(near))
        for (const WaterDebris& behind : activeOf(far)) {
            ASSERT_GT(speck.size, behind.size) << "a far speck is as large";
            ASSERT_GT(speck.parallax, behind.parallax) << "a far speck passes as fast";
        }
}

// Two players have a view each, but share the rays.
TEST_F(DriftersTest, RaysFanOutFromTheMiddleOfTheViewThatDrawsThem)
{
    // The rays are updated around x = 0 but drawn by a view whose middle is at 250, as for one of
    // two players. A fan that opened from the centre of the update would lean the wrong way for
    // rays between the two.
    constexpr double viewX = 250;
    const WavePool pool(sea());
    LightRayEngine light(pool, LightRayEngine::frontLayer);
    light.update({0, 300}, true);
    camera.setPos({viewX, 300});
    stage.draw([&] { light.draw(view().getMatrix(), 1); });

    const std::vector<host::Vertex> corners = stage.vertices(); // four for each ray
    const std::vector<LightRay> rays = activeOf(light);
    ASSERT_FALSE(rays.empty());
    ASSERT_EQ(corners.size(), 4 * rays.size());
    for (std::size_t i = 0; i < rays.size(); ++i) {
        const double topX = rays[i].pos.x - viewX; // from the middle of the view
        double x = 0;
        // This sums up to the mean x of the four corners, from the middle of the screen. A ray
        // with its top at 50 and its lower end at 90 has a mean of about 70, which is more than
        // 50, so it leans outwards.
        for (const host::Vertex& corner : std::span(corners).subspan(4 * i, 4))
            x += (corner.x - width / 2) / 4;
        EXPECT_TRUE(topX > 0 ? x > topX : x < topX) << "it leans towards the middle";
    }
}
