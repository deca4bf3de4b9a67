#include "play/PlayFixture.h"

#include "effects/particles/AirBubbleEmitter.h"
#include "effects/water/WaveEngine.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "scripting/ScriptableEntities.h"

namespace {

using ParticlesInPlayTest = PlayFixture;

AirParticleEngine& airAround(const ElementEntity& swimmer)
{
    return *waveEngineOf(*swimmer.getLevel())->getAirParticleEngine(swimmer.getPos());
}

// Returns where a bubble leaves, in widths of the swimmer.
BGUI::Vector2d bubbleFrom(const ElementEntity& swimmer)
{
    AirParticleEngine& air = airAround(swimmer);
    air.clearActive();
    swimmer.getAirBubbleEmitter()->createAirBubble(swimmer, 1);
    EXPECT_EQ(air.getNumActive(), 1);
    BGUI::Vector2d offset;
    air.forEachActive([&](const AirParticle& bubble) {
        offset = (bubble.pos - swimmer.getPos()) / swimmer.getWidth();
    });
    return offset;
}

}

TEST_F(ParticlesInPlayTest, BubblesLeaveFromADolphinsBlowholeAndATorpedosTailWhicheverWayTheyFace)
{
    support::TestLevel level("pond");
    level.addSubLevel("pond1a");
    level.addStart(start, 10'000, support::TestLevel::dolphin);
    level.save();
    ASSERT_TRUE(game.startLevel("pond"));
    ElementEntity& dolphin = game.player();
    const ElementEntity::Pointer torpedo = support::TestLevel::makeEntity("torpedo_base", 10'000);
    torpedo->setLevel(dolphin.getLevel());

    EXPECT_TRUE(game.waitUntil([&] { return airAround(dolphin).getNumActive() > 0; }))
        << "it breathes by itself";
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

TEST_F(ParticlesInPlayTest, DiversBreatheSmallBubblesFromTheirHeadsEveryFewSeconds)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond"));
    for (const auto& [name, definition] : ElementEntityDefs::instance().getDefs()) {
        if (definition->getUseOthersInterVars() || !definition->getAirBubbleEmitter() ||
            name.starts_with("torpedo"))
            continue;
        const ElementEntity::Pointer diver = support::TestLevel::makeEntity(name, 10'000);
        diver->setLevel(game.window().getLevel());
        diver->setPos(start);
        diver->calcUnderwater();
        diver->initializeSkeletonState();
        diver->updateSkeleton();
        const BGUI::Vector2d breath = bubbleFrom(*diver);
        EXPECT_GT(breath.x, 0) << name;
        EXPECT_LT(std::abs(breath.y), 0.3) << name;

        AirParticleEngine& air = airAround(*diver);
        double area = 0;
        for (int i = 0; i < 2; ++i) {
            const double before = area;
            for (double time = 0; time < 15; time += 0.016) {
                air.clearActive();
                diver->getAirBubbleEmitter()->update(*diver);
                air.forEachActive(
                    [&](const AirParticle& bubble) { area += bubble.size * bubble.size; });
            }
            EXPECT_GT(area, before) << name << " holds its breath";
        }
        EXPECT_GT(area, 0.025 * diver->getActualArea()) << name;
        EXPECT_LT(area, 2.2 * diver->getActualArea()) << name;
    }
}

TEST_F(ParticlesInPlayTest, TheFireOfAnExplosionGlowsBeforeItsSmoke)
{
    support::TestLevel level("blast");
    addPond(level, "blast1a");
    level.addEntity("mine_pac1", {250, 500}, 6000).setScriptableName("mine");
    level.save();
    ASSERT_TRUE(game.startLevel("blast"));
    ScriptableEntities::instance().getEntity("mine")->destroySelf();
    game.wait(0.1);
    game.draw();
    const BGUI::Vector2d middle = game.toScreen({250, 500});
    const int x = static_cast<int>(middle.x);
    const int y = static_cast<int>(middle.y);
    EXPECT_TRUE(std::ranges::any_of(game.pixelsIn({x - 30, y - 30, x + 30, y + 30}),
                                    [](const auto& pixel) { return pixel[0] > pixel[2] + 60; }));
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
