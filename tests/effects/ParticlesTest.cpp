/*
 * Tests the particle engines by adding single particles, letting time pass and comparing their
 * fields, vertices or pixels with what is expected. Time passes through an engine's own update or
 * through the fixture's run, which updates the water and the engines of its pools. A step lasts
 * 0.016 seconds unless a test sets another. The references that add returns are read after many
 * updates, so an engine must keep an active particle in its place in memory. The last tests let an
 * emitter fill a pool with a diver's bubbles.
 */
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

TEST_F(ParticlesTest, WhenAllParticlesAreInUseANewOneReplacesTheOldest)
{
    // There is room for three, so the fourth takes the place of the one at x = 1. The others are
    // listed from the oldest to the newest.
    ParticleEngine engine(3);
    for (const double x : {1, 2, 3, 4})
        add(engine, {x, 0}, 1);
    std::vector<double> left;
    for (const Particle& particle : activeOf(engine))
        left.push_back(particle.pos.x);
    EXPECT_EQ(left, (std::vector<double>{2, 3, 4}));
}

TEST_F(ParticlesTest, ANewParticleHasNothingOfTheOneThatItReplaces)
{
    ParticleEngine engine(1);
    // The second particle has to reuse the only place there is, and the 99 must not survive in it.
    add(engine, {}, 1).spin = 99;
    EXPECT_EQ(add(engine, {}, 1).spin, 0) << "it spins like the one before";
}

// Blood, bubbles and splashes do without the new particle then. Sparks and smoke replace their oldest one.
TEST_F(ParticlesTest, AnEngineThatHasNoParticleToGiveReturnsNull)
{
    EXPECT_EQ(ParticleEngine(0).popInactive(), nullptr);

    ParticleEngine full(1);
    add(full, {}, 1);
    // Here popInactive would recycle the particle in use, while this variant gives free ones only.
    EXPECT_EQ(full.popInactiveOnlyInactive(), nullptr) << "it gives one that is still in use";

    // The bubble engine's own popInactive never recycles.
    AirParticleEngine bubbles(nullptr, 1);
    add(bubbles, {}, 1);
    EXPECT_EQ(bubbles.popInactive(), nullptr) << "a bubble vanishes to make room for another";
}

TEST_F(ParticlesTest, AParticleMovesSpinsAndGrows)
{
    constexpr double time = 0.25;
    // This step replaces the fixture's for the length of the test. A quarter of a second has an
    // exact binary value, so the results can be compared without a tolerance.
    const support::GameStep step(time);
    ParticleEngine engine(1);
    Particle& particle = add(engine, {}, 2);
    particle.vel = {40, 0};
    particle.angle = 170;
    particle.spin = 80;
    particle.size = 1;
    particle.sizeRate = 8;
    engine.update();
    EXPECT_EQ(particle.pos.x, 40 * time);
    // Angles wrap at half a turn: 170 + 20 = 190 becomes -170.
    EXPECT_EQ(particle.angle, 170 + 80 * time - 360);
    EXPECT_EQ(particle.size, 1 + 8 * time);
}

TEST_F(ParticlesTest, AParticleFadesInAndOutAndIsGone)
{
    const support::GameStep second(1);
    ParticleEngine engine(1);
    Particle& particle = add(engine, {}, 4);
    particle.fadeIn = true;
    particle.fadeInTime = 2;
    engine.update();
    // After one second of a fade-in of two, the opacity is 1 / 2. After three seconds of a life of
    // four, a quarter of the life is left and the opacity is 0.25. The two updates after that take
    // the age to 5, past the end.
    EXPECT_EQ(particle.opacity, 0.5) << "it doesn't fade in";
    engine.update();
    engine.update();
    EXPECT_EQ(particle.opacity, 0.25) << "it doesn't fade out";
    engine.update();
    engine.update();
    EXPECT_EQ(engine.getNumActive(), 0) << "it stays after the end of its life";
}

// One that bursts is replaced by several smaller ones.
TEST_F(ParticlesTest, ABurstInAFullEngineNeverRecyclesTheBurstingParticle)
{
    // Each place of the bursting particle is tried in engines of several sizes, since an update
    // that removes and adds particles while it walks through them can go wrong at the first, the
    // last or the only one.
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
            // A full engine has no free place for the pieces, so a burst among 6 leaves 5. If the
            // pieces recycled others, the ages below would show it: each of the rest must have
            // been updated exactly once.
            EXPECT_EQ(std::ssize(left), capacity - 1) << "another one than the bursting one ends";
            for (const Particle& particle : left)
                EXPECT_FLOAT_EQ(particle.age, 0.016f) << "one isn't updated, or twice";
        }
}

// Each sub-level has a scale and an origin of its own.
TEST_F(ParticlesTest, ParticlesFollowPlayIntoTheNextSubLevel)
{
    const support::FinerLevel levels({30, 0});
    const double scale = levels.oldToCurrentLevelDistance(1);
    ASSERT_EQ(scale, 2);

    ParticleEngine engine(1);
    Particle& particle = add(engine, {100, 200}, 1);
    particle.vel = {10, 0};
    engine.convertOldToCurrentLevel(levels);
    // A point is scaled and moved to the new origin, but a velocity and a size are only scaled: 10
    // becomes 20, and the size of 1 becomes 2.
    EXPECT_EQ(particle.pos, levels.oldToCurrentLevelPoint({100, 200}));
    EXPECT_DOUBLE_EQ(particle.vel.x, 10 * scale);
    EXPECT_FLOAT_EQ(particle.size, scale);
}

TEST_F(ParticlesTest, AParticleIsDrawnAtItsPlaceAndInItsSize)
{
    ParticleEngine engine(1);
    Particle& particle = add(engine, {100, 50}, 1);
    particle.type = ParticleType::puff;
    particle.size = 40;
    // Reads the place and the width from the four corners of the only particle. The height isn't
    // checked.
    const auto expectDrawn = [&](const SpriteToScreen* mapping, double middle, double size) {
        stage.draw([&] { engine.draw(mapping); });
        const std::vector<host::Vertex> corners = stage.vertices();
        ASSERT_EQ(corners.size(), 4u);
        const auto [left, right] = std::ranges::minmax(corners, {}, &host::Vertex::x);
        EXPECT_NEAR((left.x + right.x) / 2, middle, 0.01) << "it is drawn elsewhere";
        EXPECT_NEAR(right.x - left.x, size, 0.01) << "it has another size";
    };
    expectDrawn(nullptr, 100, 40); // in pixels of the screen, as at a victory

    camera.setZoom(2); // shows twice as much of the level, whose origin is in the middle
    const SpriteToScreen mapping = view();
    // The level's origin is at x = 400 on the screen. At this zoom, 100 units are 50 pixels, so
    // the middle is at 450 and the size of 40 shrinks to 20.
    expectDrawn(&mapping, width / 2 + 100 / 2, 40 / 2);
}

TEST_F(ParticlesTest, AParticleWithoutAPictureIsNotDrawn)
{
    ParticleEngine engine(1);
    add(engine, {100, 50}, 1).type = ParticleType::none;
    stage.draw([&] { engine.draw(nullptr); });
    EXPECT_TRUE(stage.vertices().empty());
}

TEST_F(ParticlesTest, AGlowAddsItsColourToWhatIsBehindIt)
{
    ParticleEngine engine(1);
    Particle& glow = add(engine, {100, 50}, 1);
    glow.type = ParticleType::puff;
    glow.size = 40;
    glow.colour = {1, 0, 0, 1};
    glow.additive = true;
    stage.draw([&] {
        // Blue has to be there first. A glow that adds its red leaves the blue at 255, whereas one
        // that covered the background would lower it.
        BGUI::Shapes::instance().drawFillRect(nullptr, 0, 0, width, height, 0, 0, 1, 1);
        engine.draw(nullptr);
    });
    const support::Pixel middle = stage.headless.pixel(100, 50);
    EXPECT_GT(middle[0], 0) << "the red glow can't be seen";
    EXPECT_EQ(middle[2], 255) << "the glow hides the blue behind it";
}

TEST_F(ParticlesTest, ACannonSmokesToTheSideThatItFaces)
{
    constexpr int cannonX = 500;
    for (const bool facesLeft : {false, true}) {
        const support::LuaState lua;
        // The function takes its arguments from the Lua stack in this order: x, y and the side.
        lua_pushnumber(lua.get(), cannonX);
        lua_pushnumber(lua.get(), 100);
        lua_pushboolean(lua.get(), facesLeft);
        ParticleEngine engine(300);
        engine.luaCreateCannonParticles(lua.get());

        // Sums over all puffs allow single ones to stray. Without any puffs both sums stay 0,
        // which fails for either side.
        double side = 0, speed = 0;
        for (const Particle& puff : activeOf(engine)) {
            side += puff.pos.x - cannonX;
            speed += puff.vel.x;
        }
        EXPECT_TRUE(facesLeft ? side < 0 : side > 0) << "the smoke comes from behind";
        EXPECT_TRUE(facesLeft ? speed < 0 : speed > 0) << "the smoke drifts backwards";
    }
}

TEST_F(ParticlesTest, AfterTheFlashOfAnExplosionOnlySmokeIsLeft)
{
    const support::LuaState lua;
    lua_pushnumber(lua.get(), 500);
    lua_pushnumber(lua.get(), 100);
    // Both explosions read the same two numbers, so the first call has to leave them on the stack
    // for the second.
    for (const auto explode : {&ParticleEngine::luaCreateInventorExplosionParticles,
                               &ParticleEngine::luaCreateBuilding1ExplosionParticles}) {
        ParticleEngine engine(300);
        (engine.*explode)(lua.get());
        // Flames are told from smoke by their additive drawing.
        const auto countFlames = [&] {
            return std::ranges::count(activeOf(engine), true, &Particle::additive);
        };
        EXPECT_GT(countFlames(), 0) << "there is no flash";
        for (double time = 0; time < 1.5; time += 0.016)
            engine.update();
        EXPECT_EQ(countFlames(), 0) << "the flash lasts too long";
        EXPECT_GT(engine.getNumActive(), 0) << "no smoke is left";
    }
}

TEST_F(ParticlesTest, ADropEndsInTheWaterAndSprayFloatsOn)
{
    WaterParticleEngine& engine = *addStillPool().getWaterParticleEngine();
    // Upwards is negative, so the drop first rises from the surface and then falls back, while the
    // spray heads straight down. Both would live for about 62 steps. A drop that is gone after 40
    // was therefore ended by the water and not by its age.
    add(engine, {}, 1).vel = {0, -100};
    WaterParticle& spray = add(engine, {}, 1);
    spray.vel = {100, 500};
    spray.mayFloat = true;

    run(10);
    EXPECT_EQ(engine.getNumActive(), 2) << "the wave of their own splash swallows them";
    run(30);
    EXPECT_EQ(engine.getNumActive(), 1) << "the drop flies on under water";
    EXPECT_TRUE(spray.floating && spray.pos.y == 0) << "the spray doesn't lie on the surface";
}

TEST_F(ParticlesTest, FoamAndBloodRideTheWaves)
{
    water.activateVisuals();
    // The waves have to move here, so the pool isn't a still one: its columns follow the splash.
    WavePool& pool = water.addPool(sea());
    WaterParticle& foam = add(*pool.getWaterParticleEngine(), {}, 5);
    foam.floating = true;
    BloodParticle& blood = add(*pool.getBloodParticleEngine(), {}, 5);
    blood.type = BloodParticle::Type::nearSurface;

    pool.splashPosition(0, 50); // a trough
    run(3);
    const double troughY = pool.getWaveHeightPrecise(0);
    // Foam is placed exactly on the wave, but blood needs to have covered only half of the way
    // down by then.
    EXPECT_EQ(foam.pos.y, troughY) << "the foam hangs in the air";
    EXPECT_GT(blood.pos.y, troughY / 2) << "the blood hangs in the air"; // it lags behind
}

TEST_F(ParticlesTest, ADropOfBloodFallsIntoTheWaterAndBecomesACloud)
{
    BloodParticleEngine& engine = *addStillPool().getBloodParticleEngine();
    BloodParticle& drop = add(engine, {0, -50}, 5);
    drop.endSize = 20;
    drop.vel = {0, 500};
    // Comes after the position is set, because it chooses between a drop in the air and a cloud in
    // the water.
    drop.setTypeAccordingToPosition();
    const int pictureInAir = drop.getPictureIndex();
    const float sizeInAir = drop.getDrawnSize();

    // At a speed of 500 the drop needs about 0.1 seconds for the 50 units to the surface, some 6
    // steps. The rest of the 15 are spent under water, where it slows down and spreads.
    run(15);
    EXPECT_GT(drop.pos.y, 0) << "it doesn't fall";
    EXPECT_LT(drop.vel.getR(), 250) << "the water doesn't brake it";
    EXPECT_GT(drop.getDrawnSize(), sizeInAir) << "it doesn't spread";
    EXPECT_NE(drop.getPictureIndex(), pictureInAir) << "it still looks like a drop";
}

// Debris is the wreckage of something large.
TEST_F(ParticlesTest, DebrisFloatsUpOrSinks)
{
    const WavePool& pool = addStillPool();
    // This engine is made by the test and isn't one of the pool's own, so run wouldn't update it.
    // The test does so itself.
    DebrisParticleEngine engine(&pool, 2);
    DebrisParticle& cork = add(engine, {0, 1000}, 5);
    DebrisParticle& anchor = add(engine, {0, 1000}, 5);
    anchor.sinks = true;
    // Both start at the same depth and differ only in whether they sink. In 60 steps, nearly a
    // second, each must move more than 20 units its own way.
    for (DebrisParticle* const particle : {&cork, &anchor})
        particle->setTypeAccordingToPosition();

    for (int i = 0; i < 60; ++i)
        engine.update();
    EXPECT_LT(cork.pos.y, 980) << "the cork doesn't rise";
    EXPECT_GT(anchor.pos.y, 1020) << "the anchor doesn't sink";
}

TEST_F(ParticlesTest, DebrisIsSeenEvenWithoutBlood)
{
    DebrisParticleEngine engine(&addStillPool(), 1);
    add(engine, {0, 100}, 5);
    Options::instance().setBloodOn(false);
    stage.draw([&] { engine.draw(view().getMatrix(), 1); });
    EXPECT_FALSE(stage.vertices().empty());
}

namespace {

// Gives debris and blood the same start, so that the two tests differ only in the engine: debris
// may come up to the surface, and a cloud must stay under it.
class RisingTest : public EffectsTest {
protected:
    // Shows a large particle that rises from a little below the surface.
    template <class Engine>
    static auto& addRising(Engine& engine)
    {
        auto& particle = add(engine, {0, 40}, 5);
        // Equal sizes at the start and the end keep the particle from growing on its way. Without
        // resistance it would rise from 40 to about 2 in 60 steps. The tests expect less than 30
        // for debris and more than 35 for blood.
        particle.startSize = particle.endSize = particle.size = 50;
        particle.vel = {0, -40};
        particle.setTypeAccordingToPosition();
        return particle;
    }
};

}

TEST_F(RisingTest, DebrisReachesTheSurface)
{
    DebrisParticleEngine engine(&addStillPool(), 1);
    const DebrisParticle& plank = addRising(engine);
    for (int i = 0; i < 60; ++i)
        engine.update();
    EXPECT_LT(plank.pos.y, 30);
}

TEST_F(RisingTest, ACloudOfBloodStaysBelowTheSurface)
{
    const BloodParticle& blood = addRising(*addStillPool().getBloodParticleEngine());
    run(60);
    EXPECT_GT(blood.pos.y, 35);
}

TEST_F(ParticlesTest, BloodAndBubblesCanBeHiddenButNotSplashesAndTrails)
{
    const WavePool& pool = addStillPool();
    add(*pool.getWaterParticleEngine(), {}, 1);
    add(*pool.getSpeedDebrisEngine(), {}, 1);
    add(*pool.getBloodParticleEngine(), {}, 1);
    add(*pool.getAirParticleEngine(), {}, 1);
    // A particle is drawn with four vertices, so a quarter of them is the number of visible
    // particles. Each of the four engines holds one.
    const auto countDrawn = [&] {
        stage.draw([&] { water.drawParticles(view()); });
        return stage.vertices().size() / 4;
    };

    Options::instance().setBloodOn(true);
    EXPECT_EQ(countDrawn(), 4u) << "some can't be seen";
    Options::instance().setBloodOn(false);
    EXPECT_EQ(countDrawn(), 3u) << "the blood isn't hidden, or more than that";
    // The water asks the fixture for this as its play view. The blood is still hidden, so two
    // particles remain.
    drawAirParticles = false; // scripts can do so
    EXPECT_EQ(countDrawn(), 2u) << "the bubble isn't hidden, or more than that";
}

TEST_F(ParticlesTest, ALargeBubbleRisesFasterThanASmallOne)
{
    AirParticleEngine& engine = *addStillPool().getAirParticleEngine();
    AirParticle& large = add(engine, {0, 1000}, 9);
    AirParticle& small = add(engine, {0, 1000}, 9);
    // The size is the only difference between them, as place, lifetime and water are the same.
    large.size = 32;
    small.size = 8;
    run(60);
    EXPECT_LT(small.pos.y, 1000) << "it doesn't rise";
    EXPECT_LT(large.pos.y, small.pos.y);
}

TEST_F(ParticlesTest, ABubbleStaysBehindItsDiver)
{
    AirParticle& bubble = add(*addStillPool().getAirParticleEngine(), {0, 1000}, 9);
    bubble.vel = {500, 0}; // that of the diver
    run(60);
    // Unbraked, it would travel 500 * 0.96 = 480 units in these 60 steps.
    EXPECT_LT(bubble.pos.x, 200);
}

TEST_F(ParticlesTest, ABubbleRisesSlowlyEnoughToBeSeenAmongPlanktonAndAmongWhales)
{
    // The scales span five powers of ten. At each of them a bubble must rise by more than 10 units
    // in about a second, but by less than the 600 units of the view's height.
    for (const double metresPerUnit : {1e-5, 0.01, 1.0}) {
        Level level;
        level.setMeterPerPix(metresPerUnit);
        AirParticleEngine& engine = *addStillPool(-5000, 5000, &level).getAirParticleEngine();
        const AirParticle& bubble = add(engine, {0, 1000}, 9);
        run(60);
        EXPECT_LT(bubble.pos.y, 1000 - height / 60) << "it creeps at " << metresPerUnit;
        EXPECT_GT(bubble.pos.y, 1000 - height) << "it races at " << metresPerUnit;
        // The pool was made for this round's level, so it has to go before the level does.
        water.clearPools();
    }
}

TEST_F(ParticlesTest, ABubblePopsAtTheSurfaceInTwoPictures)
{
    AirParticleEngine& engine = *addStillPool().getAirParticleEngine();
    const AirParticle& bubble = add(engine, {0, 2}, 9);
    // Collects each change of picture: the whole bubble and two of the burst make three. The
    // picture is looked at before each step and only while the bubble is active, so nothing is
    // read from a particle that has ended.
    std::vector<int> pictures = {bubble.getPictureIndex()};
    for (int i = 0; i < 60 && engine.getNumActive() > 0; ++i) {
        if (bubble.getPictureIndex() != pictures.back())
            pictures.push_back(bubble.getPictureIndex());
        run(1);
        EXPECT_GE(bubble.pos.y, 0) << "it leaves the water";
    }
    EXPECT_EQ(pictures.size(), 3u) << "it doesn't go from a whole one to two that burst";
    EXPECT_EQ(engine.getNumActive(), 0) << "it stays";
}

TEST_F(ParticlesTest, BloodFoamAndBubblesFadeBeforeTheyEnd)
{
    const WavePool& pool = addStillPool();
    WaterParticle& foam = add(*pool.getWaterParticleEngine(), {}, 1);
    foam.floating = true;
    // The three kinds share a base class with the opacity, so one loop can check them all.
    // References are needed here, as copies wouldn't fade.
    const std::pair<const char*, const BasicParticle&> particles[] = {
        {"the foam", foam},
        {"the blood", add(*pool.getBloodParticleEngine(), {0, 900}, 1)},
        {"the bubble", add(*pool.getAirParticleEngine(), {0, 900}, 1)}};
    // This is 0.88 of their one second, so they must still be visible but at less than half.
    run(55); // they last for 62
    for (const auto& [what, particle] : particles) {
        EXPECT_GT(particle.opacity, 0) << what << " is gone too early";
        EXPECT_LT(particle.opacity, 0.5) << what << " doesn't fade";
    }
}

TEST_F(ParticlesTest, TheSpeedTrailFadesTowardsTheSurfaceAndAtItsEnd)
{
    SpeedDebrisEngine& engine = *addStillPool().getSpeedDebrisEngine();
    const SpeedDebris& above = add(engine, {0, -20}, 0.4f);
    const SpeedDebris& shallow = add(engine, {0, 50}, 0.4f);
    const SpeedDebris& deep = add(engine, {0, 500}, 0.4f);

    // The trail lives for 0.4 seconds, or 25 steps. After 5 the depth decides how clear it is.
    // After 23 the deep one, which the surface doesn't dim, must have lost more than half through
    // its age alone.
    run(5);
    EXPECT_EQ(above.opacity, 0) << "it shows above the water";
    EXPECT_GT(shallow.opacity, 0);
    EXPECT_LT(shallow.opacity, deep.opacity);
    const float clearest = deep.opacity;
    run(18);
    EXPECT_LT(deep.opacity, clearest / 2) << "it doesn't fade before its end";
}

namespace {

// A diver lets out air.
class BreathTest : public EffectsTest {
protected:
    BreathTest()
    {
        level.sideScroll = true;
        waveEngineOf(level)->activateVisuals();
        bubbles = waveEngineOf(level)->addPool(sea()).getAirParticleEngine();
        diver.level = &level;
        diver.pos = {0, 200};
        diver.area = 5000;
    }
    // The services are global, so they are reset for the tests that follow.
    ~BreathTest() override { levelServices = {}; }

    // Counts the bubbles that the diver lets out in that time. Only the emitter is updated and not
    // the water, so none of them age, rise or pop in between. The emitter keeps its state from one
    // call to the next.
    int bubblesIn(double seconds)
    {
        bubbles->clearActive();
        for (double time = 0; time < seconds; time += 0.016)
            emitter.update(diver);
        return bubbles->getNumActive();
    }

    // Members are initialised in the order of their declaration, so this must stand before the
    // level, which can then create its water. The flag exists only to carry the assignment.
    const bool hasWater = (levelServices.createWater = WaveEngine::create);
    Level level;
    AirParticleEngine* bubbles;
    Diver diver;
    AirBubbleEmitter emitter;
};

}

TEST_F(BreathTest, ConsistsOfSomeBubblesASecond)
{
    const int bubblesInAMinute = bubblesIn(60);
    EXPECT_GT(bubblesInAMinute, 60);
    EXPECT_LT(bubblesInAMinute, 900);
}

TEST_F(BreathTest, ComesInBursts)
{
    int pauses = 0;
    for (int i = 0; i < 100; ++i)
        pauses += bubblesIn(0.4) == 0;
    EXPECT_GT(pauses, 10) << "the bubbles come in one stream";
}

TEST_F(BreathTest, IsNotSavedUpWhileTheDiverIsFarFromTheView)
{
    // The diver is 4000 units from the camera, far outside the view but still within the pool,
    // which reaches to 5000. The distance alone must stop the bubbles.
    diver.pos.x = 5 * width;
    EXPECT_EQ(bubblesIn(100), 0) << "it makes bubbles that nobody can see";
    diver.pos.x = 0;
    // The limit is 15 a second, the same as 900 a minute. Air saved up over the 100 seconds before
    // would exceed it.
    EXPECT_LT(bubblesIn(10), 150) << "it comes all at once when the diver is seen again";
}

TEST_F(BreathTest, NeedsADiverWithASizeInWaterThatIsSeenFromTheSide)
{
    // Shows that this diver does make bubbles, or the zeros below would prove nothing. Each
    // condition is restored before the next is broken, so that one cause is tested at a time.
    ASSERT_GT(bubblesIn(5), 0);
    level.sideScroll = false;
    EXPECT_EQ(bubblesIn(5), 0) << "there are bubbles in a level that is seen from above";
    level.sideScroll = true;
    diver.pos.y = -10;
    EXPECT_EQ(bubblesIn(5), 0) << "there are bubbles in the air";
    diver.pos.y = 200;
    diver.area = 0;
    EXPECT_EQ(bubblesIn(5), 0) << "a diver without a size makes bubbles";
}

TEST_F(BreathTest, LeavesFromTheMouthOfTheDiver)
{
    // The diver's natural width of 100 is doubled by its transform. The mouth is therefore 100 to
    // the right of and 50 above its position: (0, 200) gives (100, 150).
    constexpr double diversWidth = 200, smallArea = 3;
    const Vector2d mouth = {0.5, -0.25}; // in widths of the diver
    emitter.setEmitPos(mouth.x, mouth.y);
    // The bubble comes from a copy, so the position of the mouth must be copied along.
    AirBubbleEmitter(emitter).createAirBubble(diver, smallArea); // every diver has a copy
    ASSERT_EQ(bubbles->getNumActive(), 1);
    support::expectNear(activeOf(*bubbles)[0].pos, diver.pos + mouth * diversWidth, 2);
}

TEST_F(BreathTest, LeavesFromTheMiddleOfADiverThatLacksTheBoneOfItsMouth)
{
    constexpr double smallArea = 3;
    // The diver returns no skeleton, so the named bone can't be found and the bubble starts at the
    // diver's own position.
    emitter.setEmitBoneName("airbubble");
    emitter.createAirBubble(diver, smallArea);
    ASSERT_EQ(bubbles->getNumActive(), 1);
    support::expectNear(activeOf(*bubbles)[0].pos, diver.pos, 2);
}
