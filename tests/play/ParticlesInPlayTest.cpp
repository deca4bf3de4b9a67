#include "play/PlayFixture.h"

#include "effects/particles/AirBubbleEmitter.h"
#include "effects/water/WaveEngine.h"

using ParticlesInPlayTest = PlayFixture;

TEST_F(ParticlesInPlayTest, TheDolphinsBubblesLeaveFromItsBlowholeWhicheverWayItFaces)
{
    support::TestLevel level("pond");
    level.addSubLevel("pond1a");
    level.addStart(start, 10'000, support::TestLevel::dolphin);
    level.save();
    ASSERT_TRUE(game.startLevel("pond"));
    ElementEntity& dolphin = game.player();
    AirParticleEngine& air = *waveEngineOf(*dolphin.getLevel())->getAirParticleEngine(start);

    EXPECT_TRUE(game.waitUntil([&] { return air.getNumActive() > 0; })) << "it breathes by itself";
    for (const double forward : {1, -1}) {
        game.touchWorld(dolphin.getPos() + BGUI::Vector2d(300 * forward, 0));
        game.wait(2);
        air.clearActive();
        dolphin.getAirBubbleEmitter()->createAirBubble(dolphin, 1);

        ASSERT_EQ(air.getNumActive(), 1);
        air.forEachActive([&](const AirParticle& bubble) {
            const BGUI::Vector2d offset = (bubble.pos - dolphin.getPos()) / dolphin.getWidth();
            EXPECT_NEAR(forward * offset.x, 0.25, 0.2) << forward;
            EXPECT_NEAR(offset.y, -0.15, 0.12) << forward;
        });
    }
}

TEST_F(ParticlesInPlayTest, TheVictoryWindowsCountThrowsParticlesOverTheScreenUntilTheyFade)
{
    writePond(2050);
    ASSERT_TRUE(game.startLevel("pond"));
    ASSERT_TRUE(eatFood());
    ASSERT_TRUE(game.waitFor(ScreenName::victoryWindow, 15));

    const ParticleEngine& engine = *game.manager().getParticleEngine();
    ASSERT_TRUE(game.waitUntil([&] { return engine.getNumActive() > 0; }));
    const BGUI::Window& window = game.screen(ScreenName::victoryWindow);
    engine.forEachActive([&](const Particle& particle) {
        EXPECT_GT(particle.pos.x, window.getLeft());
        EXPECT_LT(particle.pos.x, window.getRight());
    });
    EXPECT_TRUE(game.waitUntil([&] { return engine.getNumActive() == 0; }));
}
