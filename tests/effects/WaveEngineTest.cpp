/*
 * Builds pools of water in the fixture's `water` engine, lets them run for some steps and checks
 * what creatures, particles and drawing read back from them. Pools come either straight from
 * settings through `addPool` or from a level region through `settingsOfPoolFrom`, and `getInPool`
 * names them by the order in which they were added. Y grows downwards, so a smaller y is a higher
 * surface, depth is positive in the water, and a positive wave height means a surface that is
 * pressed down. Particle engines belong to a pool only between `activateVisuals` and
 * `deactivateVisuals` or `clearPools`, so several tests depend on the order of these calls.
 */
#include "effects/EffectsTest.h"
#include "effects/water/WaveMaker.h"
#include "support/ExpectNear.h"
#include "support/LevelStandIns.h"
#include "world/Level.h"
#include "world/elements/ElementWater.h"

#include <limits>

using BGUI::Vector2d;

namespace {

class WaveEngineTest : public EffectsTest {
protected:
    // Makes a pool from the region alone, in the way of the level loader.
    WavePoolSettings settingsOfPoolFrom(const ElementWater& region)
    {
        Level level;
        // The helper is called many times in one test. Without this, `getPoolAt` could find the
        // pool of an earlier call and return its settings.
        water.clearPools();
        water.addElementWater(region, level);
        // Returned by value, so the settings outlive the pool that the next call clears. The point
        // lies within the region's left and right edges, and a point above the surface counts as
        // in the pool too.
        return water.getPoolAt({0, 10})->getSettings();
    }

    static ElementWater makeRegion()
    {
        ElementWater region;
        region.setTopLeft({-50, 0});
        region.setBottomRight({50, 90});
        return region;
    }

    static double highestWave(const WavePool& pool)
    {
        // Troughs count as much as crests because of the absolute value. Only 60 places are
        // sampled, 20 units apart, so a narrow peak between two of them can be missed and the
        // result is a lower bound.
        double highest = 0;
        for (double x = -600; x < 600; x += 20)
            highest = std::max(highest, std::abs(pool.getWaveHeight(x)));
        return highest;
    }
};

}

// Creatures ask everywhere whether they are in the water, so there has to be an answer.
TEST_F(WaveEngineTest, OutsideEveryPoolThereIsAirAbove1000AndWaterBelow)
{
    constexpr double surface = 1000;
    // The surface itself still counts as air; water starts just below it.
    EXPECT_FALSE(water.isUnderwater({0, surface}));
    EXPECT_TRUE(water.isUnderwater({0, surface + 1}));
    // Depth is y minus surface, so 700 - 1000 gives -300 in the air. The exact depth follows the
    // same rule here, as there are no waves without a pool.
    EXPECT_EQ(water.getDistUnderwater({0, surface - 300}), -300);
    EXPECT_EQ(water.getDistUnderwaterExact({0, surface + 200}), 200);
}

TEST_F(WaveEngineTest, ALevelWithoutAPoolCanBePlayed)
{
    water.activateVisuals();
    water.initialize(view().getMatrix());
    run(1);
    // Nothing is expected of these two calls except that they return although there is no pool to
    // disturb.
    water.splashPosition({}, 10, {0, 900}, Diver());
    water.createSurfaceFoam(Diver());
    EXPECT_EQ(water.getBloodParticleEngine({}), nullptr);
    // Zero stands for "no horizon" here.
    EXPECT_EQ(water.getHorizonY(view().getMatrix(), {}), 0) << "there is a horizon without a sea";
}

TEST_F(WaveEngineTest, APointBelongsToThePoolWithTheHighestSurface)
{
    constexpr int none = -1;
    // Indexed by the number of the pool, in the order of the `addPool` calls below.
    constexpr double surfaces[] = {100, 50, 50};
    // The pools overlap from x = 600 to 1000 and from 1500 to 2000, which gives the cases with two
    // candidates.
    water.addPool({.topLeft = {0, surfaces[0]}, .bottomRight = {1000, 500}});
    water.addPool({.topLeft = {600, surfaces[1]}, .bottomRight = {2000, 300}});
    water.addPool({.topLeft = {1500, surfaces[2]}, .bottomRight = {3000, 300}});

    const struct {
        const char* where;
        Vector2d point;
        int pool;
    } cases[] = {
        {"in one pool", {100, 130}, 0},
        {"in the sky above a pool", {100, -900}, 0},
        {"on the left edge of a pool", {0, 130}, none},
        {"on the bottom edge of a pool", {100, 500}, none},
        {"in two pools", {700, 130}, 1},
        {"in one pool, and below another", {700, 400}, 0},
        {"in two pools with equal surfaces", {1700, 60}, 1},
        {"far away", {1e300, 0}, none},
    };
    // At {700, 130} both pool 0 and pool 1 hold the point, and 50 is the higher surface, so pool 1
    // wins. At {700, 400} pool 1 has already ended at 300, which leaves pool 0. With equal
    // surfaces the pool that was added first wins. A pool has no upper limit, but its left and
    // bottom edges are outside it.
    for (const auto& [where, point, pool] : cases) {
        EXPECT_EQ(water.getInPool(point), pool) << where;
        // There is no surface to index for -1. Such points use the general water level that the
        // first test checks.
        if (pool != none) {
            EXPECT_EQ(water.getDistUnderwater(point), point.y - surfaces[pool]) << where;
        }
    }
}

// Boats and buoys float by this depth.
TEST_F(WaveEngineTest, TheExactDepthCountsFromTheWaves)
{
    const WavePool& pool = water.addPool(sea());
    // The resting surface is at y = 0, so only the wave height is taken off. A wave that presses
    // the surface down by 10 leaves a depth of 120.
    EXPECT_EQ(water.getDistUnderwaterExact({100, 130}), 130 - pool.getWaveHeight(100));
}

// All sub-levels take turns with the same particles.
TEST_F(WaveEngineTest, OnlyTheWaterThatIsSeenHasParticles)
{
    const Vector2d point = {0, 10};
    water.addPool(sea());
    EXPECT_EQ(water.getAirParticleEngine(point), nullptr) << "it has some before it is seen";

    water.activateVisuals();
    EXPECT_NE(water.getAirParticleEngine(point), nullptr) << "it has none";
    // Activation is remembered by the engine and not just applied to the pools it finds, so a pool
    // that is added afterwards gets particles at once.
    EXPECT_NE(water.addPool(sea()).getAirParticleEngine(), nullptr) << "a later pool has none";

    water.deactivateVisuals();
    water.deactivateVisuals(); // does nothing more
    EXPECT_EQ(water.getAirParticleEngine(point), nullptr) << "it keeps them";
}

// A safeguard: the game updates no creatures whose water is not seen.
TEST_F(WaveEngineTest, CreaturesCanSplashInWaterThatIsNotSeen)
{
    Diver diver;
    diver.pos = {0, 10};
    diver.vel = {900, 900};
    water.addPool(sea());
    // A step without particles has to work too, before the creature touches the water.
    run(1);
    water.splashPosition(diver.pos, 10, diver.vel, diver); // crashes if it needs particles
    water.createSurfaceFoam(diver);
}

TEST_F(WaveEngineTest, TheNextLevelReusesTheParticlesButNotTheirPositions)
{
    water.activateVisuals();
    // Kept as an address to compare with later. The particle engine outlives the pool that uses
    // it, so the pointer is still good after `clearPools`.
    AirParticleEngine* const bubbles = water.addPool(sea()).getAirParticleEngine();
    ASSERT_NE(bubbles, nullptr);
    add(*bubbles, {0, 10}, 5);

    WaveEngine nextLevel;
    // This pool is made while the old level still holds the particles, and gets its own only on
    // activation.
    const WavePool& next = nextLevel.addPool(sea());
    // The old level must let go first, so that the next one can take over the very same engine.
    water.clearPools();
    nextLevel.activateVisuals();
    EXPECT_EQ(next.getAirParticleEngine(), bubbles);
    EXPECT_EQ(bubbles->getNumActive(), 0) << "the old level's bubbles are still there";
    for (const WavePool* const pool :
         {bubbles->getWavePool(), next.getWaterParticleEngine()->getWavePool(),
          next.getBloodParticleEngine()->getWavePool(), next.getSpeedDebrisEngine()->getWavePool()})
        EXPECT_EQ(pool, &next) << "particles still follow the old level's water";
}

TEST_F(WaveEngineTest, BloodThatLeavesItsPoolGoesOnInTheNextOrEnds)
{
    // The two pools meet at x = 0, so a drop that crosses this line has to change from one engine
    // to the other.
    BloodParticleEngine& left = *addStillPool(-1000, 0).getBloodParticleEngine();
    BloodParticleEngine& right = *addStillPool(0, 1000).getBloodParticleEngine();
    // At 500 units a second a step of 0.016 seconds moves this drop 8 units, from -1 to 7, so it
    // changes pools in the first of the two steps. The next drop goes from -999 to -1007 in the
    // same way and finds no pool.
    add(left, {-1, -100}, 3).vel = {500, 0};    // flies into the right pool
    add(left, {-999, -100}, 3).vel = {-500, 0}; // flies out of both
    add(left, {-500, -2000}, 3);                // stays high above the left one
    run(2);

    ASSERT_EQ(right.getNumActive(), 1) << "a drop is lost between two pools";
    // A drop that is handed over must not be moved again by the engine that receives it in the
    // same step, or its age would exceed 0.032 seconds.
    EXPECT_FLOAT_EQ(activeOf(right)[0].age, 2 * 0.016f) << "it doesn't age once in each step";
    EXPECT_EQ(activeOf(right)[0].pool, right.getWavePool()) << "it falls on the surface it left";
    ASSERT_EQ(left.getNumActive(), 1) << "one that left the water goes on, or one above it ends";
    EXPECT_EQ(activeOf(left)[0].pos.x, -500);
}

// Aircraft pull up before such a crossing.
TEST_F(WaveEngineTest, LookingAheadFindsTheNearestCrossingOfASurface)
{
    // The farther surface is added first, so an answer that just takes the first pool would be
    // wrong. The fish is below both surfaces and rises to y = 0 before it gets to -300.
    water.addPool({.topLeft = {-1000, -300}, .bottomRight = {1000, 500}});
    water.addPool({.topLeft = {-1000, 0}, .bottomRight = {1000, 500}});
    support::Fish fish;
    fish.pos = {0, 100};
    fish.side = 20;
    fish.vel = {500, -500};
    const support::Searcher searcher(&fish);
    EXPECT_FALSE(water.intersectFuture(searcher, 10, 0)) << "one without a body gets there";

    // The world has to be set before the body can be made in it. Its gravity is zero, so the path
    // is a straight line.
    fish.setb2world(std::make_shared<b2World>(b2Vec2(0, 0)));
    fish.createB2Body();
    // In 0.1 seconds the fish rises by 50 units, but the side of its body starts about 93 below
    // the surface.
    EXPECT_FALSE(water.intersectFuture(searcher, 0.1, 0)) << "it gets there too soon";
    const auto crossing = water.intersectFuture(searcher, 10, 0);
    ASSERT_TRUE(crossing);
    // The path starts at the edge of the body, at right angles to its motion: radius 10 puts that
    // point at (-7.07, 92.93). Going up and right at 45 degrees it meets y = 0 at x = 85.86, which
    // is 100 - 14.14.
    const double radius = fish.side / 2; // the upper side of its body is the first to cross
    support::expectNear(crossing->point, {100 - std::sqrt(2) * radius, 0}, 0.01);
    // The normal points up, out of the water.
    support::expectNear(crossing->normal, {0, -1});
}

// A high camera looks down on the surface, and a deep one looks up at it.
TEST_F(WaveEngineTest, TheHorizonSinksAsTheCameraDives)
{
    WavePoolSettings settings = sea();
    settings.drawBackWater = true;
    water.addPool(settings);
    // The matrix is taken anew after each move, since the horizon depends on the camera only
    // through it.
    const auto horizonFrom = [&](double depth) {
        camera.setPos({123, depth});
        return water.getHorizonY(view().getMatrix(), {});
    };
    // The resting surface is at 0, so a negative horizon lies above it and a positive one below.
    EXPECT_LT(horizonFrom(-300), 0) << "a high camera sees the surface from below";
    EXPECT_GT(horizonFrom(600), 0) << "a deep camera sees the surface from above";
    // Each depth is compared with the one 20 units deeper. Equal values are allowed, as the
    // horizon levels off at the ends.
    for (double depth = -300; depth < 600; depth += 20)
        EXPECT_LE(horizonFrom(depth), horizonFrom(depth + 20)) << depth;
    EXPECT_NEAR(horizonFrom(5000), horizonFrom(9000), 1) << "it runs away";
}

// During this move both are drawn, one faded over the other.
TEST_F(WaveEngineTest, BothSubLevelsShareOneHorizonWhilePlayMovesOn)
{
    WavePoolSettings settings = sea();
    settings.drawBackWater = true;
    water.addPool(settings);
    camera.setPos({0, 270});
    // Twice as deep and zoomed out twice as far, so 540 / 2 equals the 270 of the new camera. The
    // scale of 0.5 in the transfer below is the same ratio.
    SpriteCamera oldCamera; // sees the surface at the same height of the screen
    oldCamera.setPos({0, 540});
    oldCamera.setZoom(2);
    const BGUI::Matrix2d newView = view().getMatrix();
    const BGUI::Matrix2d oldView = ElementEngine::plainView(oldCamera, {}).getMatrix();
    // The engine answers in world units, which the two views scale differently. Only after the
    // matrix is applied can the horizons be compared.
    const auto horizonOnScreen = [&](const BGUI::Matrix2d& through,
                                     const TransferLevelInfo& transfer) {
        return (through * Vector2d(0, water.getHorizonY(through, transfer))).y;
    };

    const double oldHorizon = horizonOnScreen(oldView, {});
    const double newHorizon = horizonOnScreen(newView, {});
    const auto horizonDuringTheMove = [&](double position) {
        TransferLevelInfo transfer = {.active = true,
                                      .position = position,
                                      .isCurrentLevel = true,
                                      .oldToCurrentScale = 0.5,
                                      .camera = &camera,
                                      .oldCamera = &oldCamera};
        const double horizon = horizonOnScreen(newView, transfer);
        // Only this flag tells the engine which of the two sub-levels is asking. Both answers must
        // land on the same height of the screen.
        transfer.isCurrentLevel = false;
        EXPECT_NEAR(horizonOnScreen(oldView, transfer), horizon, 1e-6) << "it breaks in two";
        return horizon;
    };
    EXPECT_NEAR(horizonDuringTheMove(0), oldHorizon, 1e-6) << "it jumps when the move begins";
    EXPECT_NEAR(horizonDuringTheMove(1), newHorizon, 1e-6) << "it jumps when the move ends";
    const double halfway = horizonDuringTheMove(0.5);
    // Strictly between both ends, which also requires that the old and new horizons differ.
    EXPECT_GT(halfway, std::min(oldHorizon, newHorizon)) << "it leaps on the way";
    EXPECT_LT(halfway, std::max(oldHorizon, newHorizon)) << "it leaps on the way";
}

TEST_F(WaveEngineTest, EveryNumberThatAnAuthorGivesAWaterRegionReachesItsPool)
{
    ElementWater region = makeRegion();
    // Moves the region, so that its world corners differ from its local ones and a mix-up would
    // show.
    region.setPos({0, 20});
    // Each setter gets a different number, so a value that ends up in the wrong field is noticed.
    region.setWaterType(2);
    region.setSkyBottomOffsetY(3);
    region.setSkyHeightWorld(4);
    region.setWaterDepthWorld(5);
    region.setWaveSize(6);
    region.setDebrisScale(7);
    const WavePoolSettings made = settingsOfPoolFrom(region);
    EXPECT_EQ(made.topLeft, region.getWorldTopLeft());
    EXPECT_EQ(made.bottomRight, region.getWorldBottomRight());
    EXPECT_EQ(made.waterType, 2);
    EXPECT_EQ(made.skyBottomOffsetY, 3);
    EXPECT_EQ(made.skyHeightWorld, 4);
    EXPECT_EQ(made.waterDepthWorld, 5);
    EXPECT_EQ(made.waveSize, 6);
    EXPECT_EQ(made.debrisScale, 7);
}

TEST_F(WaveEngineTest, EverySwitchOfAWaterRegionWorks)
{
    using Region = ElementWater;
    using Settings = WavePoolSettings;
    // Pairs each setter of the region with the field of the settings that it must reach, so a new
    // switch needs just one more row.
    constexpr std::tuple<const char*, void (Region::*)(bool), bool Settings::*> switches[] = {
        {"sky", &Region::setDrawSkyBackground, &Settings::drawSkyBackground},
        {"delayed sky", &Region::setDelayDrawBackground, &Settings::delayDrawBackground},
        {"water background", &Region::setDrawWaterBackground, &Settings::drawWaterBackground},
        {"front water", &Region::setDrawFrontWater, &Settings::drawFrontWater},
        {"back water", &Region::setDrawBackWater, &Settings::drawBackWater},
        {"faded edges", &Region::setFadeEdges, &Settings::fadeEdges},
        {"light behind", &Region::setLightRay1, &Settings::lightRay1},
        {"light in front", &Region::setLightRay2, &Settings::lightRay2},
    };
    ElementWater region = makeRegion();
    // Both values are tried, since a setting that ignores its setter would still match one of them
    // by its default. Each switch ends up off before the next is tried.
    for (const auto& [name, set, setting] : switches)
        for (const bool on : {true, false}) {
            (region.*set)(on);
            EXPECT_EQ(settingsOfPoolFrom(region).*setting, on) << name;
        }
    for (const int layer : {0, 1, 2})
        for (const bool on : {true, false}) {
            region.setDebrisVisible(layer, on);
            EXPECT_EQ(settingsOfPoolFrom(region).debrisVisible[layer], on) << "specks " << layer;
        }
}

// Otherwise the waves would end in view.
TEST_F(WaveEngineTest, APoolIsMadeForAllPlayersAndTheirWidestView)
{
    // These have to be set before the region is turned into a pool, because they are read while it
    // is made.
    numCameras = 2;
    maxZoomOut = 3;
    const WavePoolSettings made = settingsOfPoolFrom(makeRegion());
    EXPECT_EQ(made.numCameras, 2);
    EXPECT_EQ(made.maxZoomOut, 3);
}

// A damaged level must neither freeze the game nor use up the memory.
TEST_F(WaveEngineTest, AbsurdRegionsMakeBoundedPools)
{
    constexpr double infinity = std::numeric_limits<double>::infinity();
    const std::pair<Vector2d, Vector2d> regions[] = {{{-infinity, -1e300}, {infinity, 1e300}},
                                                     {{std::nan(""), 0}, {0, std::nan("")}},
                                                     {{900, 900}, {-900, -900}}};
    for (const auto& [topLeft, bottomRight] : regions) {
        // Each region is tested alone. After the loop just the last one, with its ends exchanged,
        // is left for the final check.
        water.clearPools();
        const WavePool& pool = water.addPool({.topLeft = topLeft,
                                              .bottomRight = bottomRight,
                                              .drawFrontWater = true,
                                              .fadeEdges = true,
                                              .lightRay1 = true,
                                              .debrisVisible = {false, true},
                                              .maxZoomOut = infinity});
        // Bad numbers could do harm in moving and in drawing, so the pool goes through both before
        // it is examined.
        run(1);
        stage.draw([&] { water.drawFront(view(), {}); });
        EXPECT_LE(pool.getColumns().count(), 200'000) << "it uses up the memory";
        EXPECT_TRUE(std::isfinite(pool.getWaveHeightPrecise(0)));
    }
    EXPECT_EQ(water.getInPool({0, -1000}), -1) << "a region with its ends exchanged holds water";
}

TEST_F(WaveEngineTest, WavesKeepMovingButStaySmall)
{
    const WavePool& pool = water.addPool(sea());
    run(3000); // every wave maker has passed the right edge
    const double before = pool.getWaveHeight(0);
    EXPECT_GT(highestWave(pool), 2) << "the sea is flat";
    EXPECT_LT(highestWave(pool), 150) << "the waves tower above the creatures";
    // Compared at the same place ten steps later, so any change comes from time alone.
    run(10);
    EXPECT_NE(pool.getWaveHeight(0), before) << "the waves stand still";
}

TEST_F(WaveEngineTest, TheWavesAreWhereTheCameraIs)
{
    const WavePool& pool = water.addPool(sea());
    run(1);
    // Exactly zero, as no waves are calculated so far from the camera.
    EXPECT_EQ(pool.getWaveHeight(3000), 0);
    camera.setPos({3000, 0});
    run(1);
    EXPECT_NE(pool.getWaveHeight(3000), 0) << "the camera has left the waves behind";
}

TEST_F(WaveEngineTest, ACalmSeaHasLowWaves)
{
    const auto highestOf = [&](double waveSize) {
        WavePoolSettings settings = sea();
        settings.waveSize = waveSize;
        water.clearPools();
        const WavePool& pool = water.addPool(settings);
        run(500); // the random start has settled
        return highestWave(pool);
    };
    // A tenth of the size must give less than half of the height. The wide margin allows for the
    // randomness of the waves.
    EXPECT_LT(highestOf(0.1), highestOf(1) / 2);
}

// So narrow a pool makes its waves only at its left edge.
TEST_F(WaveEngineTest, WavesTravelThroughTheirPool)
{
    // From the left edge at -100 a wave has to cover 180 of the 200 units to be seen at x = 80.
    const WavePool& pool = water.addPool(
        {.topLeft = {-100, 0}, .bottomRight = {100, 200}, .screenWidth = width, .maxZoomOut = 1});
    run(500); // the random start has settled
    double highest = 0;
    // At a single moment a wave could be just passing through zero there, so the highest of 100
    // steps counts.
    for (int i = 0; i < 100; ++i) {
        run(1);
        highest = std::max(highest, std::abs(pool.getWaveHeight(80)));
    }
    EXPECT_GT(highest, 2) << "no wave reaches the right edge";
}

TEST_F(WaveEngineTest, AWaveCrossesTheScreenInSomeSeconds)
{
    // Each wave is a copy, so that it can be moved here. The loop inside makes 63 updates of 0.016
    // seconds, about one second.
    for (WaveMaker wave : WaveMaker::spreadOver(0, 1000, 1)) {
        const double start = wave.x;
        for (double time = 0; time < 1; time += 0.016)
            wave.update();
        // The two limits mean that a wave needs between 1 and 20 seconds for the width of the
        // screen.
        EXPECT_GT(wave.x, start + width / 20) << "it creeps";
        EXPECT_LT(wave.x, start + width) << "it races";
    }
}

TEST_F(WaveEngineTest, WhatFallsInPressesTheSurfaceDown)
{
    const WavePool& pool = water.addPool(sea());
    const double before = pool.getWaveHeight(0);
    water.splashPosition({}, 50, {0, 900}, Diver());
    run(2);
    // Wave height grows downwards, so a dent shows as an increase.
    EXPECT_GT(pool.getWaveHeight(0), before + 20) << "the surface doesn't give way";
}

// The level editor lists the types by these names.
TEST(WaterTypes, EachIsFoundByItsNameAndAnUnknownOneIsTheFirst)
{
    // The way there and back works only if all names differ, so this also finds two types with the
    // same name.
    for (int type = 0; type < WaterLook::typeCount; ++type)
        EXPECT_EQ(WavePool::stringToWaterType(WavePool::waterTypeToString(type)), type);
    EXPECT_EQ(WavePool::stringToWaterType("unknown"), 0);
    EXPECT_EQ(WavePool::waterTypeToString(-1), WavePool::waterTypeToString(0));
}
