#include "audio/SoundEffectSystem.h"
#include "effects/EffectsTest.h"
#include "support/Loudness.h"
#include "support/SoundFolder.h"

#include <stdexcept>

using BGUI::Vector2d;
using SplashTest = EffectsTest;

TEST_F(SplashTest, SpeedSizeAndDirectionDecideWhatFlies)
{
    WaterParticleEngine& engine = *addStillPool().getWaterParticleEngine();
    int lastDrops = 1000, lastSpray = 1000, lastFoam = 1000;
    for (const auto& [speed, area] : // from the largest splash to none
         {std::pair(-2000, 20'000), {1500, 10'000}, {1500, 5}, {300, 10'000}}) {
        SCOPED_TRACE(testing::Message() << speed << ' ' << area);
        Diver diver;
        diver.vel = {0, double(speed)};
        diver.area = area;
        engine.clearActive();
        water.splashPosition({700, 3}, 10, diver.vel, diver);

        int drops = 0, spray = 0, foam = 0;
        for (const WaterParticle& particle : activeOf(engine)) {
            ++(particle.floating ? foam : particle.type == WaterParticle::drop ? drops : spray);
            EXPECT_TRUE(particle.floating || particle.vel.y < 0);
            EXPECT_NEAR(particle.pos.x, 700, 35);
        }
        EXPECT_LT(drops, std::exchange(lastDrops, drops));
        EXPECT_LT(spray, std::exchange(lastSpray, spray));
        EXPECT_LE(foam, std::exchange(lastFoam, foam));
        EXPECT_EQ(foam > 0, speed != 300);
    }
}

TEST_F(SplashTest, ASmallSwimmerThrowsSmallSprayAndSmallerDrops)
{
    WaterParticleEngine& engine = *addStillPool().getWaterParticleEngine();
    const auto sizes = [&](double area, bool isDrop) {
        Diver diver;
        diver.vel = {0, 1500};
        diver.area = area;
        engine.clearActive();
        water.splashPosition({}, 10, diver.vel, diver);
        std::vector<float> found;
        for (const WaterParticle& particle : activeOf(engine))
            if (!particle.floating && (particle.type == WaterParticle::drop) == isDrop)
                found.push_back(particle.size);
        for (const WaterParticle& particle : activeOf(engine)) {
            EXPECT_GT(particle.colour.g, WaterLook::of(0).waterMiddle.g) << "it is light";
            EXPECT_GT(particle.colour.a, 0.3) << "it is clearly seen";
        }
        if (found.empty())
            throw std::runtime_error("nothing splashes");
        return std::ranges::minmax(found);
    };
    EXPECT_LT(sizes(5, false).max, sizes(10'000, false).min);
    EXPECT_LT(sizes(5, true).max, sizes(5, false).max);
}

TEST_F(SplashTest, SpeedSizeAndDirectionDecideTheSound)
{
    addStillPool();
    const struct {
        double area, speed;
        const char* sound;
    } cases[] = {{249, 900, "tinysplash"},
                 {250, -900, "smallsplash"},
                 {1500, 900, "splash"},
                 {1500, -900, "splashout"}};
    support::SoundFolder sounds;
    for (const auto& test : cases)
        sounds.addEffect(test.sound);
    for (const auto& test : cases) {
        SoundEffect* const effect = SoundEffectSystem::instance().getSoundEffect(test.sound);
        ASSERT_NE(effect, nullptr);
        EXPECT_FALSE(effect->isPlaying()) << test.sound;
        Diver diver;
        diver.area = test.area;
        diver.vel = {0, test.speed / 100};
        water.splashPosition({}, 10, diver.vel, diver);
        EXPECT_FALSE(effect->isPlaying()) << "too slow to be heard";
        diver.vel = {0, test.speed};
        water.splashPosition({}, 10, diver.vel, diver);
        EXPECT_TRUE(support::isLouderThan(0.3f, *effect)) << test.sound;
    }
}

TEST_F(SplashTest, SplashesShrinkWhenTheParticlesRunOutAndAllComeBack)
{
    WaterParticleEngine& engine = *addStillPool().getWaterParticleEngine();
    Diver diver;
    diver.vel = {0, -1500};
    for (int i = 0; i < 20; ++i)
        water.splashPosition({}, -10, diver.vel, diver);
    EXPECT_EQ(engine.getNumActive(), 2000);
    run(25);
    EXPECT_GT(std::ranges::count(activeOf(engine), WaterParticle::drop, &WaterParticle::type), 0)
        << "the drops are still in the air";
    run(115);
    EXPECT_EQ(engine.getNumActive(), 0);
}

TEST_F(SplashTest, OnlyFastSwimmersJustBelowTheSurfaceLeaveFoam)
{
    WaterParticleEngine& engine = *addStillPool().getWaterParticleEngine();
    Diver diver;
    for (const auto& [depth, speed] : {std::pair(45, 600), {-5, 600}, {10, 100}, {10, -600}}) {
        EXPECT_EQ(engine.getNumActive(), 0);
        diver.pos = Vector2d(0, depth);
        diver.vel = Vector2d(speed, 0);
        water.createSurfaceFoam(diver);
    }

    const std::vector<WaterParticle> foam = activeOf(engine);
    ASSERT_EQ(foam.size(), 6u);
    EXPECT_FLOAT_EQ(foam[0].colour.a, 0.8f);
    EXPECT_NEAR(foam[5].pos.x, 10, 1e-9);
    EXPECT_NEAR(foam[5].vel.x, 33.33, 0.01);
    run(60);
    EXPECT_EQ(engine.getNumActive(), 0) << "the trail is short";
}
