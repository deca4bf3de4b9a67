/*
 * Checks how levels are loaded, how play moves from one sub-level to the next, and what is saved
 * on the way. The tests write small levels to disk, start them through the game and then compare
 * the window, the player and the saved progress. Many call nextInMultiLevel() directly, so that a
 * move can be examined without eating first. Positions and areas in the river levels are compared
 * after conversion to the scale of the new sub-level. Entities are mostly looked up again by name
 * after a move, while older values are copied before it.
 */
#include "play/PlayFixture.h"

#include "gui/Tessel.h"
#include "host/Files.h"
#include "profile/LevelProgress.h"
#include "profile/MidLevelProgress.h"
#include "profile/Profiles.h"
#include "scripting/ScriptableEntities.h"
#include "support/ExpectNear.h"
#include "support/HeapInUse.h"
#include "support/RunLua.h"

namespace {

class LoadingTest : public PlayFixture {
protected:
    // Looks up the entry afresh on each call, for "river" at the difficulty that is set right now.
    // It is null if nothing is saved, which the tests use as a plain yes or no.
    const MidLevelProgressData* savedPosition()
    {
        return MidLevelProgress::instance().getLevelProgress(Options::instance().getDifficulty(),
                                                             {"river"});
    }
    const LevelStatus& status() { return dynamic_cast<LevelStatus&>(display("levelstatus")); }
    // Fires from a fixed point in the name of the first player, with the angle in degrees. The
    // pointer is empty if no shot was made, as for a name without a definition.
    ElementEntity::Pointer shoot(const char* name, double angle)
    {
        constexpr int layer = 0, drawPriority = 5;
        constexpr double width = 20, speed = 3;
        return game.window().shoot(game.player(), name, *game.window().getLevel(), layer,
                                   drawPriority, {-200, 500}, angle, width, speed);
    }
};

}

TEST_F(LoadingTest, ALevelThatDoesNotLoadNeitherCountsAsPlayedNorCrashesTheGame)
{
    writePond();
    support::TestLevel("empty").save();
    ASSERT_TRUE(game.startLevel("pond"));

    // The first name was never written, the second belongs to a level that was saved without a
    // sub-level. Both must fail and leave no level behind.
    for (const char* name : {"missing", "empty"}) {
        EXPECT_FALSE(game.window().loadLevel(name, 1, false));
        EXPECT_EQ(game.window().getLevel(), nullptr);
        // Input and drawing have to cope with a window whose level is null.
        game.click(100, 100);
        game.draw();
    }
    // Just the start of "pond" counts. Two failed loads must neither replace the name nor raise
    // the number to 3.
    EXPECT_EQ(LevelProgress::instance().getLastPlayedLevel(), "pond");
    EXPECT_EQ(Options::instance().getNumLevelsPlayed(), 1);
}

TEST_F(LoadingTest, OnlyTheBuiltInLevelsShowATimer)
{
    writePond();
    ASSERT_TRUE(game.startLevel("sink1part1"));
    EXPECT_TRUE(display("timerdisplay").isVisible());
    ASSERT_TRUE(game.startLevel("pond"));
    EXPECT_FALSE(display("timerdisplay").isVisible());
}

TEST_F(LoadingTest, ASecondPlayerWithoutAStartBeginsInFrontOfTheFirstAsItsPartner)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond", 2));
    // The fixture's level has a single start, so a second player close to it shows that the start
    // was shared.
    EXPECT_TRUE(game.player(1).getPos().roughlyEqual(start, 20)) << "it begins elsewhere";
    EXPECT_NE(game.player(1).getName(), game.player(0).getName()) << "both look alike";
    EXPECT_GT(game.player(1).getDrawPriority(), game.player(0).getDrawPriority())
        << "the first hides the second";
}

TEST_F(LoadingTest, ASinglePlayerUsesAStartForTwoOnlyWithoutAnother)
{
    // With the start for two alone, the player begins at x = -300. Once there is a start of its
    // own, it begins at 300, although that start was added later.
    for (const bool hasOwnStart : {false, true}) {
        support::TestLevel forTwo("fortwo");
        forTwo.addSubLevel("fortwo1a");
        forTwo.addStart({-300, 400}, startArea).setSinglePlayer(false);
        if (hasOwnStart)
            forTwo.addStart({300, 400}, startArea);
        forTwo.save();
        ASSERT_TRUE(game.window().loadLevel("fortwo", 1, false));
        EXPECT_EQ(game.player().getPos(), BGUI::Vector2d(hasOwnStart ? 300 : -300, 400));
    }
}

TEST_F(LoadingTest, ALevelWithoutAStartBeginsInItsMiddle)
{
    support::TestLevel bare("bare");
    // The edges span 2000 by 1400 from the origin, which puts the middle at (1000, 700).
    bare.addSubLevel("bare1a").edges = {0, 0, 2000, 1400};
    bare.save();
    ASSERT_TRUE(game.window().loadLevel("bare", 1, false));
    EXPECT_EQ(game.player().getPos(), BGUI::Vector2d(1000, 700));
}

TEST_F(LoadingTest, AMoveCarriesThePlayerAndTheCameraToTheNewScale)
{
    startRiver();
    // Taken before the move, as afterwards the same call would go by the new camera.
    const BGUI::Vector2d pixel = game.toScreen(game.player().getPos());
    const BGUI::Vector2d before = game.player().getPos();
    // Unusual values, so that a player who is merely created anew with defaults can't pass.
    game.player().setAngle(150);
    game.player().setFlipY(true);

    game.window().nextInMultiLevel();
    EXPECT_EQ(game.window().getLevelFilename(), "river1b");
    support::expectNear(game.player().getPos(), moved(before), 0.01);
    // At half the scale, lengths are halved and areas quartered. The player hasn't eaten here, yet
    // it must arrive with the goal's area divided by 4, not its own.
    EXPECT_NEAR(game.player().getActualArea(), riverGoal / 4, 0.01)
        << "the player doesn't arrive as large as one who has reached the trigger";
    EXPECT_TRUE(game.toScreen(game.player().getPos()).roughlyEqual(pixel, 0.01))
        << "the player jumps on the screen";
    EXPECT_EQ(game.player().getAngle(), 150);
    EXPECT_TRUE(game.player().getFlipY());
    EXPECT_EQ(ScriptableEntities::instance().getEntity("player_0").get(), &game.player())
        << "scripts no longer find the player";
}

TEST_F(LoadingTest, AMoveCarriesLargeCreaturesToTheNewScale)
{
    startRiver();
    // This is a copy of the position. The entity itself is looked up again after the move, since
    // the old one needn't be the one that arrives.
    const BGUI::Vector2d before = ScriptableEntities::instance().getEntity("large")->getPos();

    game.window().nextInMultiLevel();
    const auto large = ScriptableEntities::instance().getEntity("large");
    ASSERT_TRUE(large);
    EXPECT_EQ(large->getLevel(), game.window().getLevel());
    support::expectNear(large->getPos(), moved(before), 1);
    // The area of 8000 becomes about 2000, a quarter, like that of the player.
    EXPECT_NEAR(large->getActualArea(), 8000 / 4, 100);
    EXPECT_EQ(large->getTransferLevels(), 0) << "it would come along once more than it is to";
}

TEST_F(LoadingTest, ASpecialCountsInAsManySubLevelsAsItsNumberSays)
{
    startRiver();
    ScriptableEntities::instance().getEntity("large")->setSpecial(2); // here and in the next one

    game.window().nextInMultiLevel();
    const auto large = ScriptableEntities::instance().getEntity("large");
    ASSERT_TRUE(large);
    EXPECT_EQ(large->getSpecial(), 1); // only here
}

TEST_F(LoadingTest, AMoveCarriesParticlesToTheirPlaceInTheNewSubLevel)
{
    startRiver();
    // The reference is kept across the move, so the particle must live on in the same place in
    // memory and only have its position changed. It was put on the player and has to be there
    // again.
    const Particle& spark = addParticle(game.window().getParticleEngine(), game.player().getPos());
    game.window().nextInMultiLevel();
    support::expectNear(spark.pos, game.player().getPos(), 1);
}

// A safeguard for scripts: play itself moves on only if there is another sub-level.
TEST_F(LoadingTest, NoMoveLeadsBeyondTheLastSubLevel)
{
    startPond();
    // The address tells whether the player is still the same object, which a mere comparison of
    // positions couldn't.
    const ElementEntity* const player = &game.player();
    game.window().nextInMultiLevel();
    EXPECT_EQ(&game.player(), player);
}

TEST_F(LoadingTest, TheLevelDecidesWhatIsDrawnInFrontOfThePlayer)
{
    writeRiver(); // where the large fish is added after the start
    ASSERT_TRUE(game.startLevel("river"));
    EXPECT_GT(ScriptableEntities::instance().getEntity("large")->getDrawPriority(),
              game.player().getDrawPriority());
}

TEST_F(LoadingTest, ASubLevelMaySendThePlayersToItsStart)
{
    support::TestLevel level("jump");
    addPond(level, "jump1a").setPosOnNextMulti({900, 0});
    // Its goToStart has to win over the position that jump1a hands to the next sub-level.
    // Otherwise the player would arrive at the place derived from {900, 0}.
    Level& second = addPond(level, "jump1b", 0.02);
    second.goToStart = true;
    second.setPosOnNextMulti({900, 0});
    addPond(level, "jump1c", 0.02).goToStartOnResume = true;
    level.save();
    ASSERT_TRUE(game.startLevel("jump"));
    const BGUI::Vector2d pixel = game.toScreen(game.player().getPos());

    game.window().nextInMultiLevel();
    EXPECT_EQ(game.player().getPos(), start);
    // The camera is shifted to fit: the start now appears at the pixel where the player was seen
    // before the move.
    support::expectNear(game.toScreen(start), pixel, 0.01);

    // goToStartOnResume matters for a jump like this one, and again it must win over the {900, 0}
    // of the sub-level before.
    ASSERT_TRUE(game.window().startOnSubLevel("jump1c")); // as when play resumes there
    EXPECT_EQ(game.player().getPos(), start);
}

TEST_F(LoadingTest, TheGrowthBarGivesEachSubLevelItsShare)
{
    startRiver();
    // The step lets the display take up the new area before it is read.
    const auto ratioAt = [&](double area) {
        game.player().setActualArea(area);
        game.step();
        return status().getGrowthRatio();
    };
    EXPECT_NEAR(status().getGrowthRatio(), 0, 0.001);
    const double inTheFirst = ratioAt(2100);
    EXPECT_TRUE(0 < inTheFirst && inTheFirst < 0.5) << inTheFirst;
    EXPECT_NEAR(ratioAt(riverGoal), 0.5, 0.001) << "at the move";
    const double arrival = riverGoal / 4; // at half the scale
    // The trigger is set relative to the area on arrival. The next value lies halfway between the
    // two, so the bar must stand strictly between 0.5, where the second share begins, and 1.
    game.window().getLevel()->triggerArea = arrival + 400;
    const double inTheSecond = ratioAt(arrival + 200);
    EXPECT_TRUE(0.5 < inTheSecond && inTheSecond < 1) << inTheSecond;
}

TEST_F(LoadingTest, TheGrowthBarIsEmptyInANewGame)
{
    writePond(2200);
    ASSERT_TRUE(game.startLevel("pond"));
    // Fills the bar to exactly 1 first, so that a value left over from the last game would show
    // after the restart.
    game.player().setActualArea(2200);
    game.step();
    ASSERT_EQ(status().getGrowthRatio(), 1);
    ASSERT_TRUE(game.startLevel("pond"));
    EXPECT_NEAR(status().getGrowthRatio(), 0, 0.001);
}

TEST_F(LoadingTest, PlayResumesInTheSubLevelThatWasReachedUntilTheLevelIsLost)
{
    startRiver();
    ASSERT_TRUE(eatFood());
    ASSERT_TRUE(savedPosition());
    // Copied, because the entry is looked up again after the restart and the old pointer shouldn't
    // be relied on.
    const double time = savedPosition()->levelTime;
    EXPECT_GT(time, 0.1);
    const std::string file =
        host::files::writableFolder() + Profiles::getMidLevelFilename("Player 1") + ".xml";
    // The file needn't exist at once after the move, so the game runs on until it does. Without
    // it, the restart below would have nothing to resume from.
    EXPECT_TRUE(game.waitUntil([&] { return host::files::exists(file); }, 10))
        << "a killed game doesn't resume here";

    game.restart();
    ASSERT_TRUE(game.startLevel("river"));
    EXPECT_EQ(game.window().getLevelFilename(), "river1b");
    EXPECT_NEAR(game.window().getLevelTime(), time, 0.02);
    // Resuming doesn't use up the entry. It stays, with the same time, until the level is lost.
    ASSERT_TRUE(savedPosition());
    EXPECT_NEAR(savedPosition()->levelTime, time, 0.02) << "whoever resumes twice gains time";
    EXPECT_FALSE(game.window().getMultiLevel()->getTransitioningLevel());
    EXPECT_NEAR(game.player().getDisplayArea(), riverGoal / 4, 1);

    game.player().destroySelf();
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow));
    EXPECT_FALSE(savedPosition()) << "a level that is lost doesn't begin anew";
}

TEST_F(LoadingTest, ASavedPositionKeepsTheWholeTimeAndWhetherThePlayerCheated)
{
    support::TestLevel level("river");
    double goal = 5000; // more each time, or a sub-level would be over on arrival
    // The goal is doubled before it is assigned, which gives 10000, 20000 and 40000.
    for (const char* subLevel : {"river1a", "river1b", "river1c"})
        addPond(level, subLevel).triggerArea = goal *= 2;
    level.save();
    ASSERT_TRUE(game.startLevel("river"));
    game.window().setCheated(true);
    // Two stretches of 0.6 seconds make about 1.2 in total. The check for more than 1 therefore
    // fails if only the last stretch is saved.
    for (int move = 0; move < 2; ++move) {
        game.wait(0.6);
        game.window().nextInMultiLevel();
    }
    ASSERT_TRUE(savedPosition());
    // Exact equality holds because no frame is played between the last move and this line.
    EXPECT_EQ(savedPosition()->levelTime, game.window().getLevelTime());
    EXPECT_GT(savedPosition()->levelTime, 1) << "this is the time of the last sub-level alone";
    EXPECT_TRUE(savedPosition()->cheated);
    ASSERT_TRUE(game.startLevel("river"));
    EXPECT_TRUE(game.window().getCheated()) << "resuming hides it";
}

// A safeguard: the game saves positions only in later sub-levels.
TEST_F(LoadingTest, ASavedPositionInTheFirstSubLevelIsABeginningAnew)
{
    writeRiver();
    constexpr double levelTime = 99;
    constexpr bool cheated = true;
    // The entry carries 99 seconds and a cheat, which would both be visible if the start took
    // anything over from it.
    MidLevelProgress::instance().updateNextLevelInMulti(
        {{"river"}, Options::instance().getDifficulty(), "river1a", levelTime, cheated});
    ASSERT_TRUE(game.startLevel("river"));
    EXPECT_LT(game.window().getLevelTime(), 1);
    EXPECT_FALSE(game.window().getCheated());
}

// Play resumes at a saved position by such a jump. Only a script could ask for a jump back.
TEST_F(LoadingTest, PlayJumpsOnlyToSubLevelsThatAreStillToCome)
{
    startRiver();
    // The order matters: an unknown name is refused, then the jump forward succeeds, and only from
    // there is river1a a sub-level that has passed. A refusal leaves the current sub-level in
    // place.
    EXPECT_FALSE(game.window().startOnSubLevel("nowhere"));
    EXPECT_TRUE(game.window().startOnSubLevel("river1b"));
    EXPECT_FALSE(game.window().startOnSubLevel("river1a"));
    EXPECT_EQ(game.window().getLevelFilename(), "river1b");
}

TEST_F(LoadingTest, AShotFliesAlongItsAngleAndIsNeverUpsideDown)
{
    startPond();
    EXPECT_FALSE(shoot("torpedo_base", 90)->getFlipY());
    // At 180 degrees the picture would stand on its head, so it is flipped, while the velocity
    // still points left.
    const auto shotToTheLeft = shoot("torpedo_base", 180);
    EXPECT_TRUE(shotToTheLeft->getFlipY());
    EXPECT_LT(shotToTheLeft->getVel().x, 0);
}

// Without this, a shot could hit its own shooter.
TEST_F(LoadingTest, AShotKnowsWhoHasFiredIt)
{
    startPond();
    EXPECT_EQ(shoot("torpedo_base", 180)->getEntityThatEmittedUs(), &game.player());
}

// A safeguard: creatures that shoot look for the definition first.
TEST_F(LoadingTest, AShotWithoutADefinitionIsNotFired)
{
    startPond();
    EXPECT_FALSE(shoot("nothing", 0));
}

// A slow device shows 30 frames a second, and updates play twice for each. If it is really slow, or in a
// sub-level called dino10, it does a single update of double length instead.
TEST_F(LoadingTest, ASlowDevicePlaysAtTheSameSpeedInFewerFrames)
{
    // Thirty frames give 30 * 0.032 = 0.96 seconds of play for one second on the clock, whichever
    // way the updates are divided.
    constexpr double playInAFrame = 2 * 0.016; // seconds
    const struct {
        const char* subLevel;
        bool isReallySlow;
        bool isOneLongUpdate;
    } cases[] = {{"pond1a", false, false}, {"dino10", false, true}, {"pond1a", true, false}};
    for (const auto& [subLevel, isReallySlow, isOneLongUpdate] : cases) {
        support::TestLevel level("pond");
        addPond(level, subLevel);
        level.save();
        // Both flags must be set before the level starts, as single32Update is checked right after
        // it. Of these cases, only dino10 expects it to be true.
        BGUI::device.slowDevice = true;
        BGUI::device.reallySlowDevice = isReallySlow;
        ASSERT_TRUE(game.startLevel("pond"));
        EXPECT_EQ(BGUI::device.single32Update, isOneLongUpdate) << subLevel;

        const double before = game.window().getGameTime();
        for (int frame = 0; frame < 30; ++frame) {
            // The clock is moved by hand, so the result doesn't depend on the speed of the machine
            // that runs the test.
            KMiscTools::incrementMillisecondsBySeconds(1.0f / 30);
            tesselUpdate();
        }
        EXPECT_NEAR(game.window().getGameTime() - before, 30 * playInAFrame, 0.001) << subLevel;
    }
}

TEST_F(LoadingTest, PlayingALevelAgainAndAgainNeedsNoMoreMemory)
{
    writeRiver();
    std::size_t afterTenth = 0;
    for (int round = 1; round <= 100; ++round) {
        // Otherwise each later round would resume in the second sub-level instead of playing the
        // first one and its move.
        game.window().resetMidLevelProgress(false, Options::instance().getDifficulty());
        ASSERT_TRUE(game.startLevel("river"));
        ASSERT_TRUE(eatFood()); // it leaves in the middle of the move, with the fish in its mouth
        game.window().finish();
        // Garbage that Lua hasn't collected yet would count as growth.
        support::runLua("collectgarbage()");
        // The first ten rounds may fill caches and pools. The 90 after them may add less than
        // 16384 bytes together, so even a leak of 200 bytes a round, 18000 in all, is noticed.
        if (round == 10)
            afterTenth = support::heapInUse();
    }
    EXPECT_LT(support::heapInUse(), afterTenth + 16 * 1024);
}
