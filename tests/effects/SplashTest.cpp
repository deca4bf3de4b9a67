/*
 * Drives the water with single swimmers and checks what a splash produces: how many flecks, how
 * large, where they fly and which sound plays. Most tests go through splash(), which empties the
 * particle engine, triggers one splash and returns the flecks that are active right afterwards,
 * before the simulation takes a step. The sound tests share the one SoundEffectSystem instance, so
 * they register their sounds before the first splash. The last two tests call the water directly,
 * because they need several splashes at once or foam instead of a splash.
 */
#include "audio/SoundEffectSystem.h"
#include "effects/EffectsTest.h"
#include "support/Loudness.h"
#include "support/SoundFolder.h"

using BGUI::Vector2d;

namespace {

class SplashTest : public EffectsTest {
protected:
    static constexpr double largeArea = 10'000;
    static constexpr double smallArea = 5;

    // A swimmer goes through the surface at x = 700. A negative speed brings it out of the water.
    std::vector<WaterParticle> splash(double speed, double area)
    {
        Diver diver;
        diver.vel = {0, speed};
        diver.area = area;
        // Flecks of an earlier call would otherwise be counted again, and tests that compare two
        // calls would compare sums.
        engine.clearActive();
        water.splashPosition({700, 3}, 10, diver.vel, diver);
        return activeOf(engine);
    }

    // The pool is added while the fixture is constructed, so the water has a surface to break
    // before a test body runs.
    WaterParticleEngine& engine = *addStillPool().getWaterParticleEngine();
};

}

TEST_F(SplashTest, GrowsWithSpeedAndSizeAndIsLargestOnTheWayOut)
{
    // The dive that the other lines are measured against. Each of them changes one thing: speed,
    // area or direction.
    const std::size_t usual = splash(1500, largeArea).size();
    EXPECT_LT(splash(700, largeArea).size(), usual) << "a slow diver splashes as much";
    EXPECT_LT(splash(1500, smallArea).size(), usual) << "a small diver splashes as much";
    EXPECT_GT(splash(-1500, largeArea).size(), usual) << "a leap splashes no more than a dive";
    EXPECT_TRUE(splash(100, largeArea).empty()) << "even a swimmer that hardly moves splashes";
}

TEST_F(SplashTest, FliesUpAroundTheSwimmer)
{
    for (const double speed : {-1500, 1500}) {
        const std::vector<WaterParticle> flecks = splash(speed, largeArea);
        // An empty splash would skip the loop below and pass unnoticed.
        EXPECT_FALSE(flecks.empty());
        for (const WaterParticle& fleck : flecks) {
            // y grows downwards, so a negative speed means upwards. Floating flecks are exempt
            // from this rule.
            EXPECT_TRUE(fleck.floating || fleck.vel.y < 0) << "it flies down";
            EXPECT_NEAR(fleck.pos.x, 700, 100) << "it begins somewhere else";
        }
    }
}

TEST_F(SplashTest, ConsistsOfSmallerFlecksForASmallSwimmer)
{
    const auto largestFleck = [&](double area) {
        float largest = 0;
        for (const WaterParticle& fleck : splash(1500, area))
            largest = std::max(largest, fleck.size);
        return largest;
    };
    EXPECT_LT(largestFleck(smallArea), largestFleck(largeArea));
}

TEST_F(SplashTest, SoundsLikeTheSizeAndTheDirectionOfTheSwimmer)
{
    const struct {
        double area, speed;
        const char* sound;
    } cases[] = {{50, 900, "tinysplash"},
                 {700, -900, "smallsplash"},
                 {5000, 900, "splash"},
                 {5000, -900, "splashout"}};
    // The four sounds are registered together, so that a wrong choice is heard playing too.
    support::SoundFolder sounds;
    for (const auto& test : cases)
        sounds.addEffect(test.sound);
    SoundEffectSystem& system = SoundEffectSystem::instance();
    for (const auto& test : cases) {
        // The sound of the previous case could still be playing and would count as a wrong one.
        system.stopAllSounds();
        splash(test.speed, test.area);
        // The names are compared as pointers. That works because both come from the same array, so
        // a case matches just itself.
        for (const auto& other : cases)
            EXPECT_EQ(system.getSoundEffect(other.sound)->isPlaying(), other.sound == test.sound)
                << other.sound
                << (other.sound == test.sound ? " can't be heard" : " is heard as well or instead");
        EXPECT_TRUE(support::isLouderThan(0.3f, *system.getSoundEffect(test.sound)))
            << test.sound << " can hardly be heard";
    }
}

TEST_F(SplashTest, CannotBeHeardWhenTheSwimmerHardlyMovesOrIsFarAway)
{
    support::SoundFolder sounds;
    sounds.addEffect("splash");
    splash(9, largeArea);
    EXPECT_FALSE(SoundEffectSystem::instance().getSoundEffect("splash")->isPlaying());

    Diver farAway;
    farAway.vel = {0, 900};
    // Distance is expressed by a loudness of 0. The speed of 900 does make a sound in the test
    // above.
    farAway.loudness = 0;
    water.splashPosition({}, 10, farAway.vel, farAway);
    EXPECT_FALSE(SoundEffectSystem::instance().getSoundEffect("splash")->isPlaying());
}

TEST_F(SplashTest, ManyAtOnceUseUpTheDropsWhichAllComeBack)
{
    Diver diver;
    diver.vel = {0, -1500};
    // No step runs between these splashes, so no drop can come back before the count is taken.
    for (int i = 0; i < 20; ++i)
        water.splashPosition({}, -10, diver.vel, diver);
    EXPECT_EQ(engine.getNumActive(), engine.getCapacity());
    run(300);
    EXPECT_EQ(engine.getNumActive(), 0) << "later splashes lack the drops that didn't come back";
}

TEST_F(SplashTest, OnlyFastSwimmersJustBelowTheSurfaceLeaveFoam)
{
    const struct {
        const char* who;
        double depth, speed;
        bool leavesFoam;
    } cases[] = {{"a fast one just below the surface", 10, -600, true},
                 {"a slow one", 10, 100, false},
                 {"a deep one", 200, 600, false},
                 {"one in the air", -5, 600, false}};
    for (const auto& test : cases) {
        engine.clearActive();
        Diver diver;
        // Depth counts downwards from the surface at 0, so -5 is in the air. The first case swims
        // to the left, which shows that the direction doesn't matter, just how fast it is.
        diver.pos = {0, test.depth};
        diver.vel = {test.speed, 0};
        water.createSurfaceFoam(diver);
        EXPECT_EQ(engine.getNumActive() > 0, test.leavesFoam) << test.who;
    }
}
