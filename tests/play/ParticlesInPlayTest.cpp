#include "play/PlayFixture.h"

#include "effects/particles/AirBubbleEmitter.h"
#include "effects/water/WaveEngine.h"

using ParticlesInPlayTest = PlayFixture;

TEST_F(ParticlesInPlayTest, BubblesLeaveFromADolphinsBlowholeAndATorpedosTailWhicheverWayTheyFace)
{
    support::TestLevel level("pond");
    level.addSubLevel("pond1a");
    level.addStart(start, 10'000, support::TestLevel::dolphin);
    level.save();
    ASSERT_TRUE(game.startLevel("pond"));
    ElementEntity& dolphin = game.player();
    AirParticleEngine& air = *waveEngineOf(*dolphin.getLevel())->getAirParticleEngine(start);

    // Where a bubble leaves, in widths of the swimmer.
    const auto bubbleFrom = [&](const ElementEntity& swimmer) {
        air.clearActive();
        swimmer.getAirBubbleEmitter()->createAirBubble(swimmer, 1);
        EXPECT_EQ(air.getNumActive(), 1);
        BGUI::Vector2d offset;
        air.forEachActive([&](const AirParticle& bubble) {
            offset = (bubble.pos - swimmer.getPos()) / swimmer.getWidth();
        });
        return offset;
    };
    const ElementEntity::Pointer torpedo = support::TestLevel::makeEntity("torpedo_base", 10'000);
    torpedo->setLevel(dolphin.getLevel());

    EXPECT_TRUE(game.waitUntil([&] { return air.getNumActive() > 0; })) << "it breathes by itself";
    for (const double forward : {1, -1}) {
        game.touchWorld(dolphin.getPos() + BGUI::Vector2d(300 * forward, 0));
        game.wait(2);
        const BGUI::Vector2d breath = bubbleFrom(dolphin);
        EXPECT_NEAR(forward * breath.x, 0.25, 0.2) << forward;
        EXPECT_NEAR(breath.y, -0.15, 0.12) << forward;

        torpedo->setPos(dolphin.getPos());
        torpedo->setAngle(forward > 0 ? 0 : 180);
        torpedo->setFlipY(forward < 0);
        torpedo->calcUnderwater();
        const BGUI::Vector2d wake = bubbleFrom(*torpedo);
        EXPECT_NEAR(forward * wake.x, -0.5, 0.25) << forward;
        EXPECT_NEAR(wake.y, 0, 0.25) << forward;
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
        EXPECT_LT(particle.size, 60) << "it hides no more than its number";
    });
    EXPECT_TRUE(game.waitUntil([&] { return engine.getNumActive() == 0; }));
}
