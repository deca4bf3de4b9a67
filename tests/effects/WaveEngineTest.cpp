#include "effects/EffectsTest.h"
#include "effects/water/WaveMaker.h"
#include "support/ExpectNear.h"
#include "support/LevelStandIns.h"
#include "world/Level.h"
#include "world/elements/ElementWater.h"

#include <limits>

using BGUI::Vector2d;
using WaveEngineTest = EffectsTest;

TEST_F(WaveEngineTest, WithoutAPoolTheSurfaceLiesAt1000)
{
    water.activateVisuals();
    water.initialize(view().getMatrix());
    run(1);
    water.splashPosition({}, 10, {0, 900}, Diver());
    water.createSurfaceFoam(Diver());

    EXPECT_FALSE(water.isUnderwater({0, 1000}));
    EXPECT_TRUE(water.isUnderwater({0, 1001}));
    EXPECT_EQ(water.getDistUnderwaterExact({0, 1200}), 200);
    EXPECT_EQ(water.getBloodParticleEngine({}), nullptr);
    EXPECT_EQ(water.getHorizonY(view().getMatrix(), {}), 0);
}

TEST_F(WaveEngineTest, APointBelongsToThePoolWithTheHighestSurface)
{
    water.addPool({.topLeft = {0, 100}, .bottomRight = {1000, 500}});
    water.addPool({.topLeft = {600, 50}, .bottomRight = {2000, 300}});
    water.addPool({.topLeft = {1500, 50}, .bottomRight = {3000, 300}});

    const struct {
        const char* what;
        Vector2d point;
        int pool;
        double depth;
    } cases[] = {
        {"inside", {100, 130}, 0, 30},         {"in the sky", {100, -900}, 0, -1000},
        {"left edge", {0, 130}, -1, -870},     {"bottom edge", {100, 500}, -1, -500},
        {"in two", {700, 130}, 1, 80},         {"below the higher", {700, 400}, 0, 300},
        {"equal surfaces", {1700, 60}, 1, 10}, {"far away", {1e300, 0}, -1, -1000},
    };
    for (const auto& test : cases) {
        EXPECT_EQ(water.getInPool(test.point), test.pool) << test.what;
        EXPECT_EQ(water.getDistUnderwater(test.point), test.depth) << test.what;
    }
    EXPECT_EQ(water.getDistUnderwaterExact({100, 130}),
              130 - water.getPoolAt({100, 130})->getWaveHeight(100));
}

TEST_F(WaveEngineTest, PoolsBorrowTheirParticlesWhileTheVisualsAreActive)
{
    const Vector2d point = {0, 10};
    WavePool& first = water.addPool(sea());
    const Diver diver = [] {
        Diver fast;
        fast.pos = {0, 10};
        fast.vel = {900, 900};
        return fast;
    }();
    run(1);
    water.splashPosition(point, 10, diver.vel, diver);
    water.createSurfaceFoam(diver);
    EXPECT_EQ(water.getAirParticleEngine(point), nullptr);

    water.activateVisuals();
    AirParticleEngine* const bubbles = first.getAirParticleEngine();
    ASSERT_NE(bubbles, nullptr);
    add(*bubbles, point, 5);
    AirParticleEngine* const others = water.addPool(sea()).getAirParticleEngine();
    EXPECT_NE(others, nullptr) << "a pool added to active water is active";
    EXPECT_NE(others, bubbles);

    WaveEngine nextLevel;
    const WavePool& next = nextLevel.addPool(sea());
    water.clearPools();
    nextLevel.activateVisuals();
    EXPECT_EQ(next.getAirParticleEngine(), bubbles);
    for (const WavePool* const borrower :
         {bubbles->getWavePool(), next.getWaterParticleEngine()->getWavePool(),
          next.getBloodParticleEngine()->getWavePool(), next.getSpeedDebrisEngine()->getWavePool()})
        EXPECT_EQ(borrower, &next);
    EXPECT_EQ(bubbles->getNumActive(), 0);

    nextLevel.deactivateVisuals();
    nextLevel.deactivateVisuals();
    EXPECT_EQ(nextLevel.addPool(sea()).getAirParticleEngine(), nullptr);
}

TEST_F(WaveEngineTest, BloodThatLeavesItsPoolGoesOnInTheNextOrEnds)
{
    BloodParticleEngine& left = *addStillPool(-1000, 0).getBloodParticleEngine();
    BloodParticleEngine& right = *addStillPool(0, 1000).getBloodParticleEngine();
    add(left, {-1, -100}, 3).vel = {500, 0};
    add(left, {-999, -100}, 3).vel = {-500, 0};
    add(left, {-500, -2000}, 3); // too high to be close, but still above its own pool
    run(2);

    ASSERT_EQ(right.getNumActive(), 1);
    EXPECT_FLOAT_EQ(activeOf(right)[0].age, 0.032f);
    EXPECT_EQ(activeOf(right)[0].pool, right.getWavePool());
    ASSERT_EQ(left.getNumActive(), 1);
    EXPECT_EQ(activeOf(left)[0].pos.x, -500);
}

TEST_F(WaveEngineTest, LookingAheadFindsTheNearestCrossingOfASurface)
{
    water.addPool({.topLeft = {-1000, -300}, .bottomRight = {1000, 500}});
    water.addPool({.topLeft = {-1000, 0}, .bottomRight = {1000, 500}});
    support::Fish fish;
    fish.pos = {0, 100};
    fish.side = 20;
    fish.vel = {500, -500};
    const support::Searcher searcher(&fish);
    EXPECT_FALSE(water.intersectFuture(searcher, 10, 0)) << "it has no body";

    fish.setb2world(std::make_shared<b2World>(b2Vec2(0, 0)));
    fish.createB2Body();
    EXPECT_FALSE(water.intersectFuture(searcher, 0.1, 0));
    const auto crossing = water.intersectFuture(searcher, 10, 0);
    ASSERT_TRUE(crossing);
    support::expectNear(crossing->point, {100 - 10 * std::sqrt(2), 0}, 0.01); // its upper side
    support::expectNear(crossing->normal, {0, -1});
}

TEST_F(WaveEngineTest, TheHorizonFollowsTheDepthOfTheCamera)
{
    WavePoolSettings settings = sea();
    EXPECT_EQ(water.addPool(settings).getCamDiff(view().getMatrix(), {}), -15);
    settings.drawBackWater = true;
    water.addPool(settings);

    const std::pair<double, double> camDiffAtDepth[] = {
        {-5000, -42.829968}, {-70, -25.6}, {0, -20},    {200, 0},
        {340, 20.3},         {550, 42},    {5000, 51.1}};
    for (const auto& [depth, camDiff] : camDiffAtDepth) {
        camera.setPos({123, depth});
        EXPECT_NEAR(water.getHorizonY(view().getMatrix(), {}), 5 * camDiff, 1e-6) << depth;
    }
}

TEST_F(WaveEngineTest, BothSubLevelsShareOneHorizonWhilePlayMovesOn)
{
    WavePoolSettings settings = sea();
    settings.drawBackWater = true;
    const WavePool& pool = water.addPool(settings);
    camera.setPos({0, 270});
    SpriteCamera oldCamera;
    oldCamera.setPos({0, 540});
    oldCamera.setZoom(2);
    const BGUI::Matrix2d oldView = ElementEngine::plainView(oldCamera, {}).getMatrix();

    constexpr double fromOld = 41.2 / 2;
    const std::pair<double, double> camDiffAt[] = {
        {0, fromOld}, {0.5, 0.25 * fromOld + 0.75 * 9.1}, {1, 9.1}};
    for (const auto& [position, camDiff] : camDiffAt) {
        TransferLevelInfo transfer = {true, position, true, 0.5, &camera, &oldCamera};
        EXPECT_NEAR(pool.getCamDiff(view().getMatrix(), transfer), camDiff, 1e-9);
        transfer.isCurrentLevel = false;
        EXPECT_NEAR(pool.getCamDiff(oldView, transfer), 2 * camDiff, 1e-9);
    }
}

TEST_F(WaveEngineTest, APoolTakesItsSettingsFromItsRegion)
{
    using Region = ElementWater;
    using Settings = WavePoolSettings;
    constexpr std::pair<void (Region::*)(bool), bool Settings::*> flags[] = {
        {&Region::setDrawSkyBackground, &Settings::drawSkyBackground},
        {&Region::setDelayDrawBackground, &Settings::delayDrawBackground},
        {&Region::setDrawWaterBackground, &Settings::drawWaterBackground},
        {&Region::setDrawFrontWater, &Settings::drawFrontWater},
        {&Region::setDrawBackWater, &Settings::drawBackWater},
        {&Region::setFadeEdges, &Settings::fadeEdges},
        {&Region::setLightRay1, &Settings::lightRay1},
        {&Region::setLightRay2, &Settings::lightRay2},
    };
    constexpr std::tuple<void (Region::*)(double), double Settings::*, double> numbers[] = {
        {&Region::setSkyBottomOffsetY, &Settings::skyBottomOffsetY, 2},
        {&Region::setSkyHeightWorld, &Settings::skyHeightWorld, 3},
        {&Region::setWaterDepthWorld, &Settings::waterDepthWorld, 4},
        {&Region::setWaveSize, &Settings::waveSize, 5},
        {&Region::setDebrisScale, &Settings::debrisScale, 6},
    };
    Level level;
    numCameras = 2;
    maxZoomOut = 3;
    Region region;
    region.setTopLeft({-50, 0});
    region.setBottomRight({50, 90});
    region.setWaterType(2);
    const auto madeFrom = [&] {
        water.clearPools();
        water.addElementWater(region, level);
        return water.getPoolAt({0, 10})->getSettings();
    };

    for (const auto& [set, field, value] : numbers)
        (region.*set)(value);
    for (std::size_t on = 0; on < std::size(flags); ++on) {
        for (std::size_t i = 0; i < std::size(flags); ++i)
            (region.*flags[i].first)(i == on);
        const Settings made = madeFrom();
        for (std::size_t i = 0; i < std::size(flags); ++i)
            EXPECT_EQ(made.*flags[i].second, i == on) << on << ' ' << i;
    }
    for (const int kind : {0, 1, 2}) {
        for (const int other : {0, 1, 2})
            region.setDebrisVisible(other, other == kind);
        EXPECT_EQ(madeFrom().debrisVisible, (std::array{kind == 0, kind == 1, kind == 2}));
    }
    const Settings made = madeFrom();
    EXPECT_EQ(made.waterType, 2);
    EXPECT_EQ(made.numCameras, 2);
    EXPECT_EQ(made.maxZoomOut, 3);
    for (const auto& [set, field, value] : numbers)
        EXPECT_EQ(made.*field, value);
}

TEST_F(WaveEngineTest, AbsurdRegionsMakeBoundedPools)
{
    constexpr double infinity = std::numeric_limits<double>::infinity();
    const std::pair<Vector2d, Vector2d> regions[] = {{{-infinity, -1e300}, {infinity, 1e300}},
                                                     {{std::nan(""), 0}, {0, std::nan("")}},
                                                     {{900, 900}, {-900, -900}}};
    for (const auto& [topLeft, bottomRight] : regions) {
        water.clearPools();
        const WavePool& pool = water.addPool({.topLeft = topLeft,
                                              .bottomRight = bottomRight,
                                              .drawFrontWater = true,
                                              .fadeEdges = true,
                                              .lightRay1 = true,
                                              .debrisVisible = {false, true},
                                              .maxZoomOut = infinity});
        run(1);
        stage.draw([&] { water.drawFront(view(), {}); });
        EXPECT_LE(pool.getColumns().count(), 50'001);
        EXPECT_TRUE(std::isfinite(pool.getWaveHeightPrecise(0)));
    }
    EXPECT_EQ(water.getInPool({0, -1000}), -1) << "the reversed region is empty";
}

TEST_F(WaveEngineTest, WavesKeepMovingButStaySmall)
{
    const WavePool& pool = water.addPool(sea());
    run(3000); // every wave maker has passed the right edge
    double highest = 0;
    for (double x = -600; x < 600; x += 20)
        highest = std::max(highest, std::abs(pool.getWaveHeight(x)));
    EXPECT_GT(highest, 2);
    EXPECT_LT(highest, 150);

    EXPECT_EQ(pool.getWaveHeight(3000), 0);
    camera.setPos({3000, 0});
    run(1);
    EXPECT_NE(pool.getWaveHeight(3000), 0) << "the waves are where the camera is";
}

TEST_F(WaveEngineTest, ACalmSeaHasLowWaves)
{
    const auto highestWave = [&](double waveSize) {
        WavePoolSettings settings = sea();
        settings.waveSize = waveSize;
        water.clearPools();
        const WavePool& pool = water.addPool(settings);
        run(500); // the random start has settled
        double highest = 0;
        for (double x = -600; x < 600; x += 20)
            highest = std::max(highest, std::abs(pool.getWaveHeight(x)));
        return highest;
    };
    EXPECT_LT(highestWave(0.1), highestWave(1) / 2);
}

// Both wave makers of so narrow a pool start at its left edge.
TEST_F(WaveEngineTest, WavesTravelThroughTheirPool)
{
    const WavePool& pool = water.addPool(
        {.topLeft = {-100, 0}, .bottomRight = {100, 200}, .screenWidth = width, .maxZoomOut = 1});
    run(500); // the random start has settled
    double highest = 0;
    for (int i = 0; i < 100; ++i) {
        run(1);
        highest = std::max(highest, std::abs(pool.getWaveHeight(80)));
    }
    EXPECT_GT(highest, 2);
}

TEST_F(WaveEngineTest, AWaveCrossesTheScreenInSomeSeconds)
{
    for (WaveMaker wave : WaveMaker::spreadOver(0, 1000, 1)) {
        const double start = wave.x;
        for (double time = 0; time < 1; time += 0.016)
            wave.update();
        EXPECT_GT(wave.x, start + width / 20);
        EXPECT_LT(wave.x, start + width);
    }
}

TEST_F(WaveEngineTest, WhatFallsInPressesTheSurfaceDown)
{
    const WavePool& pool = water.addPool(sea());
    const double before = pool.getWaveHeight(0);
    water.splashPosition({}, 50, {0, 900}, Diver());
    run(2);
    EXPECT_GT(pool.getWaveHeight(0), before + 20);
}

TEST(WaterTypes, EverySeaAndSkyIsBlueAndItsDropsAreLight)
{
    for (int type = 0; type < WaterLook::typeCount; ++type) {
        const WaterLook& look = WaterLook::of(type);
        for (const BGUI::Colour& colour :
             {look.waterTop, look.waterMiddle, look.waterBottom, look.skyTop, look.skyMiddle,
              look.skyBottom, look.splash, look.tint})
            EXPECT_GT(colour.b, colour.r) << look.name;
        EXPECT_GT(look.splash.g, look.waterMiddle.g) << look.name;
    }
}

TEST(WaterTypes, UnknownTypesAndNamesAreTropical)
{
    EXPECT_EQ(WavePool::waterTypeToString(2), "arctic");
    EXPECT_EQ(WavePool::waterTypeToString(-1), "tropical");
    EXPECT_EQ(WavePool::stringToWaterType("temperate"), 1);
    EXPECT_EQ(WavePool::stringToWaterType("Arctic"), 0);
    EXPECT_EQ(WaterLook::of(3).skyTop, BGUI::Colour()) << "an unknown type has a white sky";
}
