/*
 * Plays a whole visit with touches sent through the simulated player, on a level of two sub-levels
 * that the fixture writes under the name of a real one. The fixture leaves each test inside the
 * first sub-level, and the tests then swim right to meals that let the creature grow. One test
 * follows the way out after a victory, the other the two ways out after a failure.
 */
#include "screens/Player.h"

#include "entities/ElementEntity.h"
#include "play/GameWindow.h"
#include "profile/MidLevelProgress.h"

namespace {

// From the main menu into the first level and out again, by touches alone.
class JourneyTest : public testing::Test {
protected:
    JourneyTest()
    {
        support::TestLevel level("sink1part1");
        level.addSubLevel("first").triggerArea = 2050;
        level.addStart({0, 500}, 2000);
        level.addEntity("fish_base", {200, 500}, 1500);
        level.addSubLevel("second").triggerArea = 2200;
        level.addStart({0, 500}, 2000);
        level.addEntity("fish_base", {700, 500}, 1500);
        level.save();

        player.choose("playbutton");
        player.choose("sink1part1");
        player.choose("playlevelwindowplaybutton");
    }

    // Holds a finger to the right of the creature.
    bool swimRightUntil(const std::function<bool()>& condition)
    {
        // The finger is lifted even if the condition isn't met in time, so no touch leaks into the
        // steps that follow.
        player.press(800, 384);
        const bool isMet = player.waitUntil(condition, 10);
        player.release(800, 384);
        return isMet;
    }

    Player player;
    // Declared after the player, because members are initialised in this order and the window is
    // looked up at once.
    GameWindow& play = *GameWindow::find();
};

}

TEST_F(JourneyTest, AVictoryLeadsBackToTheMapWhereTheNextLevelIsOpen)
{
    ASSERT_TRUE(swimRightUntil([&] { return play.isWon(); }));
    ASSERT_TRUE(player.waitFor(ScreenName::victoryWindow));
    player.choose("continue");

    ASSERT_TRUE(player.isShown(ScreenName::levelSelect));
    const LevelDefinition& next = LevelDefinitions::instance().getMainLevels(1)[1];
    EXPECT_TRUE(player.map().getLevelButtonAvailable(next.key.name));
    player.choose("sink1part1");
    EXPECT_FALSE(player.findShown("continue")) << "a level that is won doesn't begin anew";
}

TEST_F(JourneyTest, AFailureLeadsToAnotherTryFromTheStartOrToTheMap)
{
    const auto lose = [&] {
        play.getZodiDed(0)->destroySelf();
        return player.waitFor(ScreenName::failureWindow);
    };
    ASSERT_TRUE(swimRightUntil([&] { return play.getLevelFilename() == "second"; }));
    // Progress that was made at another difficulty doesn't count for this try.
    const int other = Options::instance().getDifficulty() + 1;
    // If the retry went by the option, which now names this other difficulty, it would resume in
    // "second" instead of "first".
    MidLevelProgress::instance().updateNextLevelInMulti({play.getLevelKey(), other, "second"});
    Options::instance().setDifficulty(other); // as in the options that a pause offers
    ASSERT_TRUE(lose());
    player.choose("retry");
    ASSERT_TRUE(player.isShown(ScreenName::gameWindow));
    EXPECT_EQ(play.getLevelFilename(), "first");
    EXPECT_TRUE(swimRightUntil([&] { return play.getLevelFilename() == "second"; }));

    ASSERT_TRUE(lose());
    player.choose("retrylevelselect");
    EXPECT_TRUE(player.isShown(ScreenName::levelSelect));
}
