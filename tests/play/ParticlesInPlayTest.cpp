/*
 * Checks where particles appear, how large they are, how they are drawn and when they vanish. For
 * breath, a test places a creature in the level of the window, lets its emitter make a bubble and
 * finds that bubble in the air engine that belongs to the creature's position. The bubble's offset
 * is measured in widths of the creature, so the same limits fit creatures of different sizes. The
 * other tests look at the engines of the game window and of the manager, or at pixels on the
 * screen.
 */
#include "play/PlayFixture.h"

#include "effects/particles/AirBubbleEmitter.h"
#include "effects/water/WaveEngine.h"
#include "scripting/ScriptableEntities.h"

namespace {

// Needs a swimmer that is already in a level and at its place, since the level leads to the wave
// engine and the position to the engine of its air. Neither pointer is checked.
AirParticleEngine& airAround(const ElementEntity& swimmer)
{
    return *waveEngineOf(*swimmer.getLevel())->getAirParticleEngine(swimmer.getPos());
}

// Returns where a bubble leaves, in widths of the swimmer.
BGUI::Vector2d bubbleFrom(const ElementEntity& swimmer)
{
    AirParticleEngine& air = airAround(swimmer);
    // Older bubbles are removed first, so the loop below sees exactly the one made here. If there
    // were several, the last one visited would decide the result.
    air.clearActive();
    swimmer.getAirBubbleEmitter()->createAirBubble(swimmer, 1);
    EXPECT_EQ(air.getNumActive(), 1);
    BGUI::Vector2d offset;
    air.forEachActive([&](const AirParticle& bubble) {
        // Dividing by the width frees the result from the size: a bubble 50 to the left of a
        // swimmer 200 wide gives -0.25. Negative x is left and negative y is up.
        offset = (bubble.pos - swimmer.getPos()) / swimmer.getWidth();
    });
    return offset;
}

class ParticlesInPlayTest : public PlayFixture {
protected:
    void putInPond(ElementEntity& entity)
    {
        entity.setLevel(game.window().getLevel());
        entity.setPos(start);
        // Comes last, once the entity has both its level and its position to be judged by.
        entity.calcUnderwater();
    }

    // Makes one of each creature that breathes out.
    std::vector<ElementEntity::Pointer> makeDivers()
    {
        std::vector<ElementEntity::Pointer> divers;
        for (const auto& [name, definition] : ElementEntityDefs::instance().getDefs()) {
            // Torpedoes have an emitter too but leave their bubbles behind them, so they have a
            // test of their own and would break the ones for heads.
            if (definition->getUseOthersInterVars() || !definition->getAirBubbleEmitter() ||
                name.starts_with("torpedo"))
                continue;
            divers.push_back(support::TestLevel::makeEntity(name, 10'000));
            putInPond(*divers.back());
            // The tests call the emitters directly and run no step of play in between, so the
            // skeletons have to be put into a pose here.
            divers.back()->initializeSkeletonState();
            divers.back()->updateSkeleton();
        }
        return divers;
    }
};

}

// Waits for a breath in normal play first, then turns the dolphin to each side and makes a bubble
// by hand.
TEST_F(ParticlesInPlayTest, ADolphinBreathesThroughItsBlowhole)
{
    support::TestLevel level("pond");
    level.addSubLevel("pond1a");
    level.addStart(start, 10'000, support::TestLevel::dolphin);
    level.save();
    ASSERT_TRUE(game.startLevel("pond"));
    ElementEntity& dolphin = game.player();
    EXPECT_TRUE(game.waitUntil([&] { return airAround(dolphin).getNumActive() > 0; }))
        << "it holds its breath";

    for (const double forward : {1, -1}) {
        game.touchWorld(dolphin.getPos() + BGUI::Vector2d(300 * forward, 0));
        // Gives the dolphin time to turn before its breath is measured.
        game.wait(2);
        const BGUI::Vector2d breath = bubbleFrom(dolphin);
        // Multiplying by forward folds both directions into one check: facing left, an x of -0.3
        // becomes 0.3 and passes. The bubble must leave in front of the middle and, by the
        // negative y, above it.
        EXPECT_TRUE(0 < forward * breath.x && forward * breath.x < 0.5) << forward;
        EXPECT_TRUE(-0.3 < breath.y && breath.y < 0) << forward;
    }
}

TEST_F(ParticlesInPlayTest, ATorpedosBubblesRiseBehindIt)
{
    startPond();
    const ElementEntity::Pointer torpedo = support::TestLevel::makeEntity("torpedo_base", 10'000);
    putInPond(*torpedo);
    for (const bool isToTheLeft : {false, true}) {
        // An angle of 180 degrees alone would turn the torpedo upside down, so it is flipped as
        // well, as one that really swims to the left. The wake must then lie at the right, with a
        // positive x.
        torpedo->setAngle(isToTheLeft ? 180 : 0);
        torpedo->setFlipY(isToTheLeft);
        const BGUI::Vector2d wake = bubbleFrom(*torpedo);
        EXPECT_GT(isToTheLeft ? wake.x : -wake.x, 0.2);
        EXPECT_LT(std::abs(wake.y), 0.25);
    }
}

TEST_F(ParticlesInPlayTest, DiversBreatheFromTheirHeads)
{
    startPond();
    for (const ElementEntity::Pointer& diver : makeDivers()) {
        const BGUI::Vector2d breath = bubbleFrom(*diver);
        EXPECT_GT(breath.x, 0) << diver->getName();
        EXPECT_LT(std::abs(breath.y), 0.3) << diver->getName();
    }
}

TEST_F(ParticlesInPlayTest, DiversBreatheInBubblesThatAreSeenAndHideNobody)
{
    startPond();
    for (const ElementEntity::Pointer& diver : makeDivers()) {
        AirParticleEngine& air = airAround(*diver);
        double area = 0; // of all bubbles in half a minute
        // Runs the emitter for about 1875 steps of 0.016 seconds without the rest of play. Bubbles
        // are cleared before each update, so each is added to the sum once and not again in later
        // steps.
        for (double time = 0; time < 30; time += 0.016) {
            air.clearActive();
            diver->getAirBubbleEmitter()->update(*diver);
            air.forEachActive(
                [&](const AirParticle& bubble) { area += bubble.size * bubble.size; });
        }
        // For a diver with an area of 10,000, the squared sizes must add up to something between
        // 200 and 30,000 in the half minute.
        EXPECT_GT(area, 0.02 * diver->getActualArea()) << diver->getName();
        EXPECT_LT(area, 3 * diver->getActualArea()) << diver->getName();
    }
}

TEST_F(ParticlesInPlayTest, AParticleIsGoneAfterItsLifetime)
{
    startPond();
    for (ParticleEngine* engine :
         {&game.window().getParticleEngine(), &game.window().getAdditiveParticleEngine()}) {
        // The lifetime is set on the particle that the engine has taken in, through the returned
        // reference. A wait of 1.1 leaves a small margin beyond the lifetime of 1.
        addParticle(*engine, start).lifetime = 1;
        game.wait(1.1);
        EXPECT_EQ(engine->getNumActive(), 0);
    }
}

TEST_F(ParticlesInPlayTest, TheFireOfAnExplosionGlowsInFrontOfItsSmoke)
{
    support::TestLevel level("blast");
    addPond(level, "blast1a");
    level.addEntity("mine_pac1", {250, 500}, 6000).setScriptableName("mine");
    level.save();
    ASSERT_TRUE(game.startLevel("blast"));
    // The mine in play is made from the saved level, so it can be reached only by its scriptable
    // name. Destroying it sets off the explosion.
    ScriptableEntities::instance().getEntity("mine")->destroySelf();
    game.wait(0.1);
    game.draw();
    const BGUI::Vector2d middle = game.toScreen({250, 500});
    const int x = static_cast<int>(middle.x);
    const int y = static_cast<int>(middle.y);
    // Grey smoke has nearly equal channels, whereas fire has much more red than blue: 200 against
    // 130 passes, 150 against 100 doesn't. One such pixel within 30 of the middle is enough to
    // show that the smoke doesn't cover the fire.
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
    // Particles come only with the count. Without this wait, the loop below could run over an
    // empty engine and check nothing.
    ASSERT_TRUE(game.waitUntil([&] { return engine.getNumActive() > 0; }));
    const BGUI::Window& window = game.screen(ScreenName::victoryWindow);
    engine.forEachActive([&](const Particle& particle) {
        EXPECT_GT(particle.pos.x, window.getLeft());
        EXPECT_LT(particle.pos.x, window.getRight());
        EXPECT_LT(particle.size, 60) << "a particle hides more than its number";
    });
    // The window is still open here, so the count must stop throwing particles and the last ones
    // must fade by themselves.
    EXPECT_TRUE(game.waitUntil([&] { return engine.getNumActive() == 0; }));
}
