#include "play/PlayFixture.h"

#include "audio/SoundEffectLoop.h"
#include "audio/SoundEffectSystem.h"
#include "effects/water/WaveEngine.h"
#include "entities/control/ControllerRecords.h"
#include "entities/look/BloodyMouth.h"
#include "scripting/ScriptableEntities.h"
#include "world/elements/ElementDefinedArea.h"
#include "world/elements/ElementPath.h"

using BGUI::Vector2d;

namespace {

class SubLevelMoveTest : public PlayFixture {
protected:
    // The position in the second sub-level of a point of the first.
    static Vector2d moved(const Vector2d& point) { return point / 2 + Vector2d(100, 400); }

    static Vector2d posOf(const char* name)
    {
        const auto entity = ScriptableEntities::instance().getEntity(name);
        return entity ? entity->getPos() : Vector2d(1e9, 1e9);
    }

    // Returns the average value of a colour channel on the screen, from 0 to 255.
    double brightness()
    {
        game.draw();
        const host::Image& frame = game.headless.frame();
        double sum = 0;
        for (std::size_t i = 1; i < frame.pixels.size(); i += std::size_t(frame.channels))
            sum += frame.pixels[i];
        return sum / (frame.width * frame.height);
    }
};

}

TEST_F(SubLevelMoveTest, CreaturesKeepToTheirPathsAndAreasAtTheNewScale)
{
    support::TestLevel level("river");
    addPond(level, "river1a").setPosOnNextMulti({100, 400});

    const auto path = std::make_shared<ElementPath>();
    path->setName("route");
    path->getPath().addPoint({{-900, 900}});
    path->getPath().addPoint({{1500, 900}});
    level.add(path, {});
    const auto following = std::make_shared<ContVarPathFollow>();
    following->pathName = "route";
    following->priority = 1;
    ElementEntity& follower = level.addEntity(food, {-900, 900}, 30000);
    follower.setScriptableName("follower");
    follower.setContVarPathFollow(following);
    follower.setTransferLevels(2);

    const auto area = std::make_shared<ElementDefinedArea>();
    area->setName("nest");
    level.add(area, {-500, 250});
    const auto roaming = std::make_shared<ContVarRandomArea>();
    roaming->definedAreaName = "nest";
    roaming->priority = 1;
    ElementEntity& roamer = level.addEntity(food, {-800, 250}, 30000);
    roamer.setScriptableName("roamer");
    roamer.setContVarRandomArea(roaming);
    roamer.setTransferLevels(2);

    addPond(level, "river1b", 0.02).setPosOnNextMulti({100, 400});
    addPond(level, "river1c", 0.04);
    level.addEntity(food, {900, 900}, 100);
    level.save();
    ASSERT_TRUE(game.startLevel("river"));
    game.wait(1);
    const Vector2d before = posOf("follower");

    game.window().nextInMultiLevel();
    game.wait(0.1);
    EXPECT_LT(ScriptableEntities::instance().getEntity("follower")->getDrawPriority(),
              ScriptableEntities::instance().getEntity("roamer")->getDrawPriority())
        << "what lay before another still does";
    EXPECT_TRUE(posOf("follower").roughlyEqual(moved(before), 40)) << posOf("follower").x;
    game.wait(4);
    EXPECT_NEAR(posOf("follower").y, moved(before).y, 5);
    EXPECT_GT(posOf("follower").x, moved(before).x + 100);
    EXPECT_TRUE(posOf("roamer").roughlyEqual(moved({-500, 250}), 100));

    const double pathY = moved(before).y;
    const Vector2d nest = moved({-500, 250});
    game.window().nextInMultiLevel();
    game.wait(4);
    EXPECT_NEAR(posOf("follower").y, moved({0, pathY}).y, 5);
    EXPECT_TRUE(posOf("roamer").roughlyEqual(moved(nest), 100));
}

TEST_F(SubLevelMoveTest, TheMealThatLeadsOnIsFinishedInTheNewSubLevel)
{
    writeRiver();
    Options::instance().setBloodOn(true);
    ASSERT_TRUE(game.startLevel("river"));
    const BGUI::Label& length = *labelsIn(*game.window().getChild("levelstatus")).at(0);
    const double centimetres = std::stod(length.getText());
    game.touchWorld(foodPos);
    ASSERT_TRUE(game.waitUntil([&] { return game.window().getLevelFilename() == "river1b"; }));
    game.step();
    EXPECT_GT(std::stod(length.getText()), centimetres) << length.getText();

    EXPECT_TRUE(
        game.waitUntil([&] { return game.player().getBloodyMouth()->getBloodiness() > 0; }));
    const WaveEngine& water = *waveEngineOf(*game.window().getLevel());
    const BloodParticleEngine& blood = *water.getBloodParticleEngine(game.player().getPos());
    ASSERT_TRUE(game.waitUntil([&] { return blood.getNumActive() > 0; }, 1));
    blood.forEachActive([&](const BloodParticle& cloud) {
        EXPECT_TRUE(cloud.pos.roughlyEqual(moved(foodPos), 100));
    });
    EXPECT_EQ(countMeals(), 1);
    EXPECT_NEAR(game.player().getActualArea(), (startArea + 0.5 * foodArea) / 4, 5)
        << "growth beyond the trigger is kept";
}

TEST_F(SubLevelMoveTest, BubblesOfTheLastMealRiseWhereItWas)
{
    writeRiver();
    ASSERT_TRUE(game.startLevel("river"));
    const WaveEngine& water = *waveEngineOf(*game.window().getLevel());
    game.touchWorld(foodPos);
    ASSERT_TRUE(game.waitUntil([&] { return game.window().getLevelFilename() == "river1b"; }));

    const AirParticleEngine& air = *water.getAirParticleEngine(foodPos);
    ASSERT_TRUE(game.waitUntil([&] { return air.getNumActive() > 5; }, 0.5));
    air.forEachActive([](const AirParticle& bubble) {
        EXPECT_TRUE(bubble.pos.roughlyEqual(foodPos, 100)) << bubble.pos.x << " " << bubble.pos.y;
    });
}

TEST_F(SubLevelMoveTest, APausedOrLeftSubLevelIsSilentAndTheNewOneIsHeard)
{
    support::TestLevel level("river");
    addPond(level, "river1a");
    for (const double x : {-300, 300}) // their sound has two voices
        level.addEntity("nuclearsubmarine_base", {x, 900}, 8000).setTransferLevels(0);
    addPond(level, "river1b", 0.02);
    level.addEntity("crocodile_base", {900, 900}, 100);
    level.save();
    ASSERT_TRUE(game.startLevel("river"));
    game.step(5);

    const SoundEffectSystem& sounds = SoundEffectSystem::instance();
    SoundEffectLoop& motor = *sounds.getSoundEffectLoop("submarine");
    const auto hasFreeVoice = [&] {
        const int voice = motor.play(0.1f, 0, SoundEffectLoop::noVoice, game.player());
        motor.stop(voice, game.player());
        return voice != SoundEffectLoop::noVoice;
    };
    EXPECT_FALSE(hasFreeVoice());
    game.window().setPaused(true);
    EXPECT_TRUE(hasFreeVoice());
    game.window().setPaused(false);
    game.step();
    EXPECT_FALSE(hasFreeVoice());
    game.window().nextInMultiLevel();
    EXPECT_TRUE(hasFreeVoice());
    EXPECT_TRUE(sounds.getSoundEffect("crocodile")->play(1, 0));
}

TEST_F(SubLevelMoveTest, AMoveRemovesOldArrowsAndDrawsANewOneOnce)
{
    writeRiver();
    ASSERT_TRUE(game.startLevel("river"));
    const auto countRedCorners = [&] {
        game.draw();
        return std::ranges::count_if(
            game.headless.engine.queue().vertices(),
            [](const host::Vertex& corner) { return corner.r > 0 && corner.g + corner.b == 0; });
    };
    const auto path = std::make_shared<ElementPath>();
    path->getPath().addPoint({{-100, 300}});
    path->getPath().addPoint({{200, 300}});
    path->getPath().segmentPath();
    TutArrowEngine& arrows = game.window().getTutArrowEngine();
    arrows.createTutArrow("old", path);
    game.window().nextInMultiLevel();
    EXPECT_FALSE(arrows.hasTutArrow("old"));
    arrows.createTutArrow("way", path);
    game.wait(0.25);
    const auto duringTheMove = countRedCorners();
    game.wait(0.5);
    EXPECT_GT(duringTheMove, 0);
    EXPECT_EQ(duringTheMove, countRedCorners());
}

TEST_F(SubLevelMoveTest, PlayersKeepTheirSpeedAndTheirSurroundingsOnTheWayToAStart)
{
    support::TestLevel level("river");
    addPond(level, "river1a").setPosOnNextMulti({0, -5000});
    const Vector2d stayerPos = {100, 800};
    level.addEntity(food, stayerPos, 8000).setTransferLevels(0);
    addPond(level, "river1b", 0.02).goToStart = true;
    level.save();
    ASSERT_TRUE(game.startLevel("river"));
    game.player().setBodyTransform({-200, 700}, 0); // where no start is
    game.wait(0.5);
    game.player().setVel({200, 0});
    const Vector2d before = game.player().getPos();
    const MultiLevel& levels = *game.window().getMultiLevel();
    const auto inOldSubLevel = game.window().getZodiDed(0);
    const Vector2d pixel = game.toScreen(stayerPos);
    const auto picture = [&, x = int(pixel.x), y = int(pixel.y)] {
        game.draw();
        return game.pixelsIn({x - 60, y - 40, x + 60, y + 40});
    };
    const std::vector<support::Pixel> usual = picture();

    game.window().nextInMultiLevel();
    const std::vector<support::Pixel> now = picture();
    int changes = 0;
    for (std::size_t i = 0; i < now.size(); ++i)
        changes += std::abs(now[i][0] - usual[i][0]) > 40;
    EXPECT_LT(changes, int(now.size()) / 5) << "the old sub-level is still in sight, in its place";
    EXPECT_TRUE(levels.currentToOldLevelPoint(game.player().getPos()).roughlyEqual(before, 5))
        << "the old sub-level stays in its place";
    game.step();
    EXPECT_GT(game.player().getVel().x, 80) << "at half the scale, it had 100";
    game.wait(0.3);
    EXPECT_TRUE(levels.currentToOldLevelPoint(game.player().getPos())
                    .roughlyEqual(inOldSubLevel->getPos(), 10))
        << "both are drawn, in the same place";

    ASSERT_TRUE(game.waitUntil([&] { return !levels.getTransitioningLevel(); }));
    game.step();
    EXPECT_EQ(levels.getLevel(0)->getPosOnNextMulti(), Vector2d(0, -5000));
}

TEST_F(SubLevelMoveTest, SteeringFadesInWithTheNewSubLevel)
{
    writeRiver();
    ASSERT_TRUE(game.startLevel("river"));
    const auto speedAfterATouch = [&] {
        game.player().setVel({});
        game.press(100, 384);
        game.release(100, 384);
        game.step();
        return game.player().getVel().getR();
    };
    const double usual = speedAfterATouch();

    game.window().nextInMultiLevel();
    EXPECT_LT(speedAfterATouch(), usual / 5);
    ASSERT_TRUE(game.waitUntil(
        [&] { return !game.window().getMultiLevel()->getTransitioningLevel(); }, 1.5));
    EXPECT_GT(speedAfterATouch(), usual / 2);
}

TEST_F(SubLevelMoveTest, AMoveAfterTheLevelIsLostSavesNoPosition)
{
    writeRiver();
    ASSERT_TRUE(game.startLevel("river"));
    game.player().destroySelf();
    ASSERT_TRUE(game.waitUntil([&] { return game.window().isLost(); }));

    game.window().nextInMultiLevel();
    game.step(10);
    ASSERT_TRUE(game.startLevel("river"));
    EXPECT_EQ(game.window().getLevelFilename(), "river1a");
}

TEST_F(SubLevelMoveTest, OnePairOfSubLevelsIsJoinedByAFadeThroughBlack)
{
    support::TestLevel level("future");
    addPond(level, "future1zk");
    addPond(level, "future1zl", 0.02);
    level.save();
    for (const int players : {1, 2}) {
        ASSERT_TRUE(game.startLevel("future", players));
        const double usual = brightness();
        const MultiLevel& levels = *game.window().getMultiLevel();

        game.window().nextInMultiLevel();
        ASSERT_TRUE(game.waitUntil([&] { return levels.getTransitionPosition() >= 0.5; }));
        EXPECT_LT(brightness(), usual / 5) << players;
        ASSERT_TRUE(game.waitUntil([&] { return !levels.getTransitioningLevel(); }));
        EXPECT_GT(brightness(), usual / 2) << players;
    }
}

TEST_F(SubLevelMoveTest, ALeapInScaleSwellsThePlayerInABurstOfLight)
{
    support::TestLevel level("river");
    addPond(level, "river1a").triggerArea = 2e7; // a hundred times as long as at the start
    addPond(level, "river1b", 1);
    level.save();
    ASSERT_TRUE(game.startLevel("river"));
    game.wait(0.5);
    const double usual = brightness();
    const MultiLevel& levels = *game.window().getMultiLevel();
    const auto share = [&] {
        return game.player().getDisplayArea() / game.player().getActualArea();
    };

    game.window().nextInMultiLevel();
    const double before = share();
    double brightest = usual;
    while (levels.getTransitionPosition() < 0.25) {
        game.step();
        brightest = std::max(brightest, brightness());
    }
    EXPECT_GT(brightest, 1.5 * usual);
    const Vector2d player = game.toScreen(game.player().getPos());
    const int x = int(player.x);
    const int y = int(player.y);
    const auto pixels = game.pixelsIn({x - 30, y - 30, x + 30, y + 30});
    EXPECT_LT(std::ranges::min(pixels)[0], 130) << "the player stays in front of the light";
    EXPECT_NEAR(share(), std::sqrt(before), 0.2 * std::sqrt(before)) << "half of the way";
    ASSERT_TRUE(game.waitUntil([&] { return levels.getTransitionPosition() >= 0.5; }));
    EXPECT_LT(brightness(), 1.2 * usual) << "the light is gone by then";
    ASSERT_TRUE(game.waitUntil([&] { return !levels.getTransitioningLevel(); }));
    EXPECT_NEAR(share(), 1, 0.01);
    EXPECT_LT(brightness(), 1.2 * usual);
}

TEST_F(SubLevelMoveTest, TwoPlayersStayInTheirViewsInALeapInScale)
{
    support::TestLevel level("river");
    for (const auto& [name, metres] : {std::pair("river1a", 0.01), std::pair("river1b", 1.0)}) {
        Level& part = level.addSubLevel(name, metres);
        part.triggerArea = 2e7;
        part.goToStart = true;
        level.addStart({-100, 500}, startArea).setMultiPlayer1(true);
        level.addStart({100, 500}, startArea, support::TestLevel::dolphin).setMultiPlayer2(true);
    }
    level.save();
    ASSERT_TRUE(game.startLevel("river", 2));
    game.wait(0.5);
    const Vector2d before[] = {game.toScreen(game.player(0).getPos(), 0),
                               game.toScreen(game.player(1).getPos(), 1)};

    game.window().nextInMultiLevel();
    const MultiLevel& levels = *game.window().getMultiLevel();
    while (levels.getTransitioningLevel()) {
        game.step();
        for (int i = 0; i < 2; ++i)
            EXPECT_TRUE(game.toScreen(game.player(i).getPos(), i).roughlyEqual(before[i], 50)) << i;
    }
    EXPECT_NEAR((game.player(1).getPos() - game.player(0).getPos()).x, 200, 20)
        << "as far apart as their starts";
}
