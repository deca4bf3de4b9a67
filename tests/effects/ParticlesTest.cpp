#include "effects/EffectsTest.h"
#include "effects/particles/AirBubbleEmitter.h"
#include "effects/particles/DebrisParticleEngine.h"
#include "effects/particles/ParticleEngine.h"
#include "graphics/Shapes.h"
#include "support/ExpectNear.h"
#include "support/FinerLevel.h"
#include "support/LuaState.h"
#include "world/Level.h"
#include "world/LevelServices.h"
#include "world/MultiLevel.h"

using BGUI::Vector2d;
using ParticlesTest = EffectsTest;

TEST_F(ParticlesTest, AFullEngineGivesUpItsOldestParticleOrNone)
{
    ParticleEngine general(3);
    for (const double x : {1, 2, 3})
        add(general, {x, 0}, 1).spin = 99;
    EXPECT_EQ(general.popInactiveOnlyInactive(), nullptr);
    EXPECT_EQ(add(general, {4, 0}, 1).spin, 0) << "a recycled particle is reset";

    std::vector<double> order;
    for (const Particle& particle : activeOf(general))
        order.push_back(particle.pos.x);
    EXPECT_EQ(order, (std::vector<double>{2, 3, 4}));

    AirParticleEngine bubbles(nullptr, 1);
    add(bubbles, {}, 1);
    EXPECT_EQ(bubbles.popInactive(), nullptr);
    EXPECT_EQ(ParticleEngine(0).popInactive(), nullptr);
}

TEST_F(ParticlesTest, AGeneralParticleMovesSpinsFadesAndEnds)
{
    const support::GameStep quarter(0.25);
    ParticleEngine engine(2);
    add(engine, {}, 0);
    Particle& particle = add(engine, {}, 2);
    particle.vel = {40, 0};
    particle.angle = 170;
    particle.spin = 80;
    particle.sizeRate = 8;
    particle.fadeIn = true;
    particle.fadeInTime = 0.5;

    engine.update();
    EXPECT_EQ(engine.getNumActive(), 1);
    EXPECT_EQ(std::tuple(particle.pos.x, particle.angle, particle.size, particle.opacity),
              std::tuple(10, -170, 3, 0.5));
    engine.update();
    EXPECT_EQ(particle.opacity, 0.75);
}

TEST_F(ParticlesTest, ABurstInAFullEngineNeverRecyclesTheBurstingParticle)
{
    for (const int capacity : {1, 2, 6, 9})
        for (int bursting = 0; bursting < capacity; ++bursting) {
            ParticleEngine engine(capacity);
            for (int i = 0; i < capacity; ++i) {
                Particle& particle = add(engine, {}, 5);
                particle.burst = i == bursting;
                particle.size = particle.burst ? 10 : 1;
            }
            engine.update();

            const std::vector<Particle> left = activeOf(engine);
            EXPECT_EQ(std::ssize(left), capacity - 1);
            EXPECT_EQ(std::ranges::count(left, 6.0f, &Particle::size), std::min(capacity - 1, 5));
            for (const Particle& particle : left)
                EXPECT_FLOAT_EQ(particle.age, 0.016f) << "each is updated once, children too";
        }
}

TEST_F(ParticlesTest, ParticlesFollowPlayIntoTheNextSubLevel)
{
    const support::FinerLevel levels({30, 0});
    const double scale = levels.oldToCurrentLevelDistance(1);
    ASSERT_EQ(scale, 2);

    ParticleEngine engine(1);
    Particle& particle = add(engine, {100, 200}, 1);
    particle.vel = {10, 0};
    engine.convertOldToCurrentLevel(levels);
    EXPECT_EQ(particle.pos, levels.oldToCurrentLevelPoint({100, 200}));
    EXPECT_DOUBLE_EQ(particle.vel.x, 10 * scale);
    EXPECT_FLOAT_EQ(particle.size, scale);
}

TEST_F(ParticlesTest, AParticleIsDrawnAtItsSizeThroughTheMappingUnlessItHasNoPicture)
{
    ParticleEngine engine(2);
    add(engine, {}, 1);
    Particle& particle = add(engine, {100, 50}, 1);
    particle.type = ParticleType::puff;
    particle.size = 40;
    camera.setZoom(2);
    const SpriteToScreen mapping = view();

    for (const auto& [through, left, right] :
         {std::tuple<const SpriteToScreen*, int, int>(nullptr, 80, 120), {&mapping, 440, 460}}) {
        stage.draw([&, through = through] { engine.draw(through); });
        const std::vector<host::Vertex> corners = stage.vertices();
        ASSERT_EQ(corners.size(), 4u);
        EXPECT_NEAR(std::ranges::min(corners, {}, &host::Vertex::x).x, left, 0.01);
        EXPECT_NEAR(std::ranges::max(corners, {}, &host::Vertex::x).x, right, 0.01);
    }

    // A red glow adds its colour to what is behind it.
    particle.colour = {1, 0, 0, 1};
    particle.additive = true;
    stage.draw([&] {
        BGUI::Shapes::instance().drawFillRect(nullptr, 0, 0, width, height, 0, 0, 1, 1);
        engine.draw(nullptr);
    });
    const support::Pixel middle = stage.headless.pixel(100, 50);
    EXPECT_GT(middle[0], 50);
    EXPECT_EQ(middle[1], 0);
    EXPECT_EQ(middle[2], 255);
}

TEST_F(ParticlesTest, ACannonThatFacesLeftSmokesToTheLeft)
{
    const support::LuaState lua;
    lua_pushnumber(lua.get(), 500);
    lua_pushnumber(lua.get(), 100);
    lua_pushboolean(lua.get(), true);
    ParticleEngine engine(300);
    engine.luaCreateCannonParticles(lua.get());

    const std::vector<Particle> puffs = activeOf(engine);
    ASSERT_EQ(puffs.size(), 53u);
    EXPECT_EQ(puffs[7].pos, Vector2d(504, 87));
    for (const Particle& smoke : std::span(puffs).subspan(8))
        EXPECT_TRUE(smoke.pos.x <= 436 && smoke.vel.x < 0 && smoke.vel.y < 0);
}

TEST_F(ParticlesTest, TheFireOfAnExplosionGlowsAndIsFasterThanItsSmoke)
{
    const support::LuaState lua;
    lua_pushnumber(lua.get(), 500);
    lua_pushnumber(lua.get(), 100);
    for (const auto explode : {&ParticleEngine::luaCreateInventorExplosionParticles,
                               &ParticleEngine::luaCreateBuilding1ExplosionParticles}) {
        ParticleEngine engine(300);
        (engine.*explode)(lua.get());
        std::vector<Particle> flames, clouds;
        for (const Particle& puff : activeOf(engine)) {
            EXPECT_EQ(puff.additive, puff.colour.r > puff.colour.b) << "smoke is grey";
            (puff.additive ? flames : clouds).push_back(puff);
        }
        ASSERT_FALSE(flames.empty() || clouds.empty());
        for (const Particle& flame : flames)
            for (const Particle& cloud : clouds) {
                ASSERT_LT(flame.lifetime, cloud.lifetime);
                ASSERT_LE(flame.size, cloud.size);
                ASSERT_GT(flame.vel.getR(), cloud.vel.getR());
            }
    }
}

TEST_F(ParticlesTest, ADropEndsInTheWaterAndSprayFloatsOn)
{
    WaterParticleEngine& engine = *addStillPool().getWaterParticleEngine();
    add(engine, {}, 1).vel = {0, -500};
    WaterParticle& spray = add(engine, {}, 1);
    spray.vel = {100, 500};
    spray.mayFloat = true;

    run(18);
    EXPECT_FALSE(spray.floating);
    EXPECT_EQ(spray.pos.y, 0) << "a young particle is held on the surface";
    EXPECT_LT(spray.opacity, 0.9);
    run(4);
    EXPECT_TRUE(spray.floating);
    EXPECT_EQ(spray.vel, Vector2d(50, 0));
    EXPECT_EQ(engine.getNumActive(), 2);
    run(4);
    EXPECT_EQ(engine.getNumActive(), 1);
}

TEST_F(ParticlesTest, FoamAndBloodRideTheWaves)
{
    water.activateVisuals();
    WavePool& pool = water.addPool(sea());
    WaterParticle& foam = add(*pool.getWaterParticleEngine(), {}, 5);
    foam.floating = true;
    BloodParticle& blood = add(*pool.getBloodParticleEngine(), {}, 5);
    blood.type = BloodParticle::Type::nearSurface;

    pool.splashPosition(0, 50);
    run(3);
    EXPECT_EQ(foam.pos.y, pool.getWaveHeightPrecise(0));
    EXPECT_GT(blood.pos.y, 50);
}

TEST_F(ParticlesTest, BloodFallsSpreadsAndSinks)
{
    BloodParticleEngine& engine = *addStillPool().getBloodParticleEngine();
    BloodParticle& drop = add(engine, {0, -50}, 5);
    drop.endSize = 20;
    drop.vel = {0, 900};
    const BloodParticle& falling = add(engine, {0, -250}, 5);
    BloodParticle& cloud = add(engine, {0, 195}, 5);
    cloud.vel = {0, 300};
    drop.setTypeAccordingToPosition();
    cloud.setTypeAccordingToPosition();
    EXPECT_EQ(drop.type, BloodParticle::Type::inAir);
    EXPECT_NE(drop.getPictureIndex(), cloud.getPictureIndex());
    EXPECT_EQ(cloud.type, BloodParticle::Type::nearSurface);

    run(5);
    EXPECT_EQ(drop.type, BloodParticle::Type::nearSurface);
    EXPECT_LT(drop.vel.getR(), 132);
    EXPECT_GT(falling.vel.y, 100);
    EXPECT_NEAR(drop.getDrawnSize(), 16.2, 0.01);
    EXPECT_EQ(cloud.type, BloodParticle::Type::deep);
    EXPECT_LT(cloud.opacity, 1);
    EXPECT_GT(cloud.opacity, 0.9);
}

TEST_F(ParticlesTest, DebrisFloatsUpOrSinksAndUnlikeBloodReachesTheSurface)
{
    const WavePool& pool = addStillPool();
    DebrisParticleEngine engine(&pool, 3);
    const auto addAt = [&](auto& to, double depth, double speed) -> auto& {
        auto& particle = add(to, {0, depth}, 5);
        particle.startSize = particle.endSize = particle.size = 50;
        particle.vel = {0, speed};
        particle.setTypeAccordingToPosition();
        return particle;
    };
    const DebrisParticle& cork = addAt(engine, 1000, 0);
    DebrisParticle& anchor = addAt(engine, 1000, 0);
    anchor.sinks = true;
    const DebrisParticle& plank = addAt(engine, 40, -40);
    const BloodParticle& blood = addAt(*pool.getBloodParticleEngine(), 40, -40);

    for (int i = 0; i < 60; ++i) {
        engine.update();
        run(1);
    }
    EXPECT_NEAR(cork.pos.y, 1000 - 52, 8);
    EXPECT_NEAR(anchor.pos.y, 1000 + 52, 8);
    EXPECT_LT(plank.pos.y, 25);
    EXPECT_GT(blood.pos.y, 38);

    Options::instance().setBloodOn(false);
    stage.draw([&] { engine.draw(view().getMatrix(), 1); });
    EXPECT_EQ(stage.vertices().size(), 3u * 4);
}

TEST_F(ParticlesTest, BloodAndBubblesCanBeHiddenButNotSplashesAndTrails)
{
    const WavePool& pool = addStillPool();
    add(*pool.getWaterParticleEngine(), {}, 1);
    add(*pool.getSpeedDebrisEngine(), {}, 1);
    add(*pool.getBloodParticleEngine(), {}, 1);
    add(*pool.getAirParticleEngine(), {}, 1);
    const auto quads = [&] {
        stage.draw([&] { water.drawParticles(view()); });
        return stage.vertices().size() / 4;
    };

    Options::instance().setBloodOn(true);
    EXPECT_EQ(quads(), 4u);
    for (const host::Vertex& corner : stage.vertices())
        EXPECT_EQ(corner.a, 255);
    Options::instance().setBloodOn(false);
    EXPECT_EQ(quads(), 3u);
    drawAirParticles = false;
    EXPECT_EQ(quads(), 2u);
}

TEST_F(ParticlesTest, ABubbleRisesByItsSizeAndPopsInTwoPictures)
{
    Level level;
    level.setMeterPerPix(0.01);
    AirParticleEngine& engine = *addStillPool(-5000, 5000, &level).getAirParticleEngine();
    AirParticle& large = add(engine, {0, 1000}, 0.4f);
    large.size = 32;
    AirParticle& popping = add(engine, {0, 2}, 9);
    popping.size = 8;

    run(1);
    EXPECT_NEAR((1000 - large.pos.y) / 0.016, 333, 150) << "twice as fast as a usual one";
    EXPECT_GT(large.opacity, 0.5);
    EXPECT_EQ(popping.state, AirParticle::State::firstBurst);
    EXPECT_NE(popping.getPictureIndex(), large.getPictureIndex());
    run(12);
    EXPECT_NE(large.pos.x, 0) << "it wobbles";
    EXPECT_GT(large.getDrawnSize(), 0.8 * large.size) << "it has appeared";
    EXPECT_LT(large.opacity, 1);
    EXPECT_LT(large.size, 35) << "it grows slowly";
    EXPECT_EQ(popping.state, AirParticle::State::secondBurst);
    EXPECT_NEAR(popping.pos.y, 0.2 * popping.size, 1e-6);
    EXPECT_EQ(engine.getNumActive(), 2);
    run(1);
    EXPECT_EQ(engine.getNumActive(), 1);

    level.setMeterPerPix(1e-5); // among plankton
    const double before = large.pos.y;
    run(1);
    EXPECT_LT((before - large.pos.y) / 0.016, 2 * height) << "it can still be followed";
}

TEST_F(ParticlesTest, TheSpeedTrailFadesTowardsTheSurface)
{
    SpeedDebrisEngine& engine = *addStillPool().getSpeedDebrisEngine();
    const SpeedDebris& above = add(engine, {0, -20}, 0.4f);
    const SpeedDebris& shallow = add(engine, {0, 50}, 0.4f);
    SpeedDebris& deep = add(engine, {0, 500}, 0.4f);
    deep.peakOpacity = 0.8f;

    run(5);
    EXPECT_EQ(above.opacity, 0);
    EXPECT_NEAR(shallow.opacity, 0.5, 0.01);
    EXPECT_EQ(deep.opacity, 0.8f);
    run(15);
    EXPECT_NEAR(deep.opacity, 0.8 / 3, 1e-4);
}

namespace {

class EmitterTest : public EffectsTest {
protected:
    EmitterTest()
    {
        level.sideScroll = true;
        waveEngineOf(level)->activateVisuals();
        bubbles = waveEngineOf(level)->addPool(sea()).getAirParticleEngine();
        diver.level = &level;
        diver.pos = {0, 200};
        diver.area = 5000;
    }
    ~EmitterTest() override { levelServices = {}; }

    int bubblesIn(double seconds)
    {
        bubbles->clearActive();
        for (double time = 0; time < seconds; time += 0.016)
            emitter.update(diver);
        return bubbles->getNumActive();
    }

    const bool hasWater = (levelServices.createWater = WaveEngine::create);
    Level level;
    AirParticleEngine* bubbles;
    Diver diver;
    AirBubbleEmitter emitter;
};

}

TEST_F(EmitterTest, LetsOutTheAirThatItGathers)
{
    EXPECT_NEAR(bubblesIn(100), 500, 250);

    diver.pos.x = width / 2 + 301;
    EXPECT_EQ(bubblesIn(100), 0);
    diver.pos.x = width / 2 + 299;
    EXPECT_NEAR(bubblesIn(10), 50, 30) << "air spent out of sight is gone";

    diver.area = 1e6;
    bubblesIn(10);
    for (const AirParticle& bubble : activeOf(*bubbles)) {
        EXPECT_TRUE(bubble.size < 20 && bubble.lifetime > 1) << "a giant has small bubbles too";
        EXPECT_GT(std::min({bubble.colour.r, bubble.colour.g, bubble.colour.b}), 0.8) << "white";
    }
    diver.area = 5000;

    int pauses = 0;
    for (int i = 0; i < 100; ++i)
        pauses += bubblesIn(0.4) == 0;
    EXPECT_GT(pauses, 10) << "bubbles come in bursts";
}

TEST_F(EmitterTest, MakesNoBubblesInTheAirFromAboveOrWithoutAnArea)
{
    diver.pos.y = -10;
    EXPECT_EQ(bubblesIn(5), 0);
    diver.pos.y = 200;
    level.sideScroll = false;
    EXPECT_EQ(bubblesIn(5), 0);
    level.sideScroll = true;
    diver.area = 0;
    EXPECT_EQ(bubblesIn(5), 0);
    diver.area = 5000;
    EXPECT_GT(bubblesIn(5), 0);
}

TEST_F(EmitterTest, BubblesLeaveFromThePointOrWithoutTheBoneFromTheCentre)
{
    emitter.setEmitPos(0.5, -0.25);
    diver.vel = {50, 0};
    AirBubbleEmitter(emitter).createAirBubble(diver, 3.14159);
    emitter.setEmitBoneName("airbubble");
    emitter.createAirBubble(diver, 3.14159);

    const std::vector<AirParticle> made = activeOf(*bubbles);
    ASSERT_EQ(made.size(), 2u);
    EXPECT_NEAR(made[0].size, 2, 1e-4);
    EXPECT_GE(made[0].vel.x, 0) << "it doesn't shoot out backwards";
    support::expectNear(made[0].pos, {100, 150}, 1.2);
    support::expectNear(made[1].pos, diver.pos, 1.2);
}
