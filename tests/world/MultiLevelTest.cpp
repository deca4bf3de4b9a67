/*
 * Checks a row of levels that is kept in an XML file and played one after another: loading and
 * saving it, moving on, converting places and sizes between levels of different scale, and editing
 * the row. The fixture writes the row "trip" and saves its three levels, so that load() finds
 * them. A call of next() starts a transition, which update() carries on step by step and
 * setFinishTransition() ends at once; until it is over, the old level keeps its water. In editing
 * mode a row also loads if it is empty, and keeps entries whose level is missing.
 */
#include "world/MultiLevel.h"
#include "graphics/DataFolder.h"
#include "support/ExpectNear.h"
#include "support/LevelModules.h"
#include "support/LogCapture.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

#include <gtest/gtest.h>

using support::expectNear;
using support::LevelModules;

namespace {

class MultiLevelTest : public testing::Test {
protected:
    // A scale is the mantissa times ten to the power of the exponent, which is 0 if left out: 5
    // and -2 give 0.05. Other attributes are left out too, so that tests can see the defaults.
    MultiLevelTest()
    {
        // A pixel is 5 cm, then 50 cm, then 5 m. Writing the file also makes the folders.
        write(R"(<level name="pond" mantissa="5" exponent="-2" posx="100" posy="-20"/>
            <level name="lake" mantissa="0.5" posx="7" triggerarea="900" triggerspecial="2"/>
            <level name="slow" mantissa="5" gootostart="true"/>)");
        for (const char* name : {"pond", "lake", "slow"}) {
            Level level;
            level.setElementEngine(std::make_unique<ElementEngine>(nullptr));
            level.getElementEngine()->addLayer();
            // EXPECT and not ASSERT, since a fatal assertion returns from the function, which
            // googletest doesn't allow in a constructor.
            EXPECT_TRUE(level.save(name));
        }
    }

    void write(const std::string& entries) const
    {
        data.write("game/editabledirect/levels/multilevels/trip.xml",
                   "<multilevel goldtime=\"7\">" + entries + "</multilevel>");
    }
    static bool hasWater(const Level& level)
    {
        // The cast is valid only if the level got its wave engine from LevelModules, so the
        // modules must exist before the level is made.
        return static_cast<LevelModules::Water*>(level.getWaveEngine())->hasVisuals;
    }

    const support::LogCapture quiet;
    const DataFolder data;
    LevelModules modules;
    MultiLevel levels{nullptr};
};

}

TEST_F(MultiLevelTest, ReadsItsRowOfLevels)
{
    EXPECT_EQ(levels.getCurrentLevelIndex(), -1);
    ASSERT_TRUE(levels.load("trip"));
    EXPECT_EQ(levels.getFilename(), "trip");
    // Only the level editor shows these two times. Medals go by those of LevelDefinitions.
    EXPECT_EQ(levels.getGoldTime(), 7);
    EXPECT_EQ(levels.getSilverTime(), 60);
    EXPECT_EQ(levels.getMusicLevelFunction(), "levelmusic_default");
    ASSERT_EQ(levels.getNumLevels(), 3);
    EXPECT_EQ(levels.getCurrentLevel(), levels.getLevelWithName("pond"));

    const Level& pond = *levels.getLevel(0);
    EXPECT_NEAR(pond.getMeterPerPix(), 0.05, 1e-15);
    expectNear(pond.getPosOnNextMulti(), {100, -20});
    EXPECT_EQ(pond.triggerArea, 100000) << "0 would end it at once";
    EXPECT_EQ(pond.triggerSpecial, -1) << "it ends by special meals, not by the player's size";
    EXPECT_EQ(levels.getLevel(1)->triggerArea, 900);
    EXPECT_EQ(levels.getLevel(1)->triggerSpecial, 2);
    EXPECT_TRUE(levels.getLevel(2)->goToStart);
}

// Play knows some sub-levels by their names: those that are heavy to compute, and the colour behind each.
TEST_F(MultiLevelTest, AsksPlayWhatItKnowsOfASubLevel)
{
    ASSERT_TRUE(levels.load("trip"));
    EXPECT_FALSE(levels.getLevelWithName("pond")->reallySlowUpdate);
    EXPECT_TRUE(levels.getLevelWithName("slow")->reallySlowUpdate);
    EXPECT_EQ(levels.getLevelWithName("slow")->averageBackgroundColour.r, 0.5f);
}

TEST_F(MultiLevelTest, WritesWhatItHasRead)
{
    ASSERT_TRUE(levels.load("trip"));
    // The file gives neither of these, so they are set here to see that saving writes them.
    levels.setVictoryType(MultiLevel::specials);
    levels.setTipScriptFunction("tip");
    ASSERT_TRUE(levels.save("copy"));

    MultiLevel copy(nullptr);
    ASSERT_TRUE(copy.load("copy"));
    EXPECT_EQ(copy.getGoldTime(), 7);
    EXPECT_EQ(copy.getVictoryType(), MultiLevel::specials);
    EXPECT_EQ(copy.getTipScriptFunction(), "tip");
    ASSERT_EQ(copy.getNumLevels(), 3);
    for (int i = 0; i < 3; ++i) {
        const Level& was = *levels.getLevel(i);
        const Level& is = *copy.getLevel(i);
        EXPECT_EQ(is.getFilename(), was.getFilename());
        // Compared as a ratio, so that the tolerance is as strict for 0.05 as for 5.
        EXPECT_NEAR(is.getMeterPerPix() / was.getMeterPerPix(), 1, 1e-5);
        expectNear(is.getPosOnNextMulti(), was.getPosOnNextMulti());
        EXPECT_EQ(is.triggerArea, was.triggerArea);
        EXPECT_EQ(is.triggerSpecial, was.triggerSpecial);
        EXPECT_EQ(is.goToStart, was.goToStart);
    }
}

TEST_F(MultiLevelTest, IgnoresASenselessScale)
{
    levels.setEditing(true);
    levels.addLevel("pond");
    Level& level = *levels.getLevel(0);
    const double usual = level.getMeterPerPix();
    EXPECT_EQ(usual, 100);
    // 1e-19 is refused while the next test stores 3e-18, so the lower limit lies between them. NaN
    // needs care in such a check, since both scale <= 0 and scale > 0 are false for it.
    for (const double wrong : {0.0, -1.0, 1e-19, double(INFINITY), double(NAN)}) {
        level.setMeterPerPix(wrong);
        EXPECT_EQ(level.getMeterPerPix(), usual) << wrong;
    }
}

// The file keeps a scale as a mantissa and an exponent of ten.
TEST_F(MultiLevelTest, ScalesOfAnySizeAreStored)
{
    levels.setEditing(true);
    levels.addLevel("pond");
    Level& level = *levels.getLevel(0);
    for (const double scale : {0.1, 10.0, 100.0, 0.05, 3e-18, 4e200}) {
        level.setMeterPerPix(scale);
        ASSERT_TRUE(levels.save("trip"));
        MultiLevel copy(nullptr);
        ASSERT_TRUE(copy.load("trip"));
        EXPECT_NEAR(copy.getLevel(0)->getMeterPerPix() / scale, 1, 1e-5);
    }

    // The exponent is capped at 300, which gives 2e300. Ten to the power of 2000000000 would be
    // infinite in a double.
    write(R"(<level name="pond" mantissa="2" exponent="2000000000"/>)");
    MultiLevel wild(nullptr);
    ASSERT_TRUE(wild.load("trip"));
    EXPECT_NEAR(wild.getLevel(0)->getMeterPerPix() / 2e300, 1, 1e-9) << "the exponent has no limit";
}

TEST_F(MultiLevelTest, ALevelThatIsMissingLeavesNothingToPlay)
{
    // There is no level "drained". In play the whole row is dropped, even the two levels that
    // exist. In the editor load() returns false as well, but the entry stays with its name.
    write(R"(<level name="pond"/><level name="drained"/><level name="lake"/>)");
    EXPECT_FALSE(levels.load("trip"));
    EXPECT_EQ(levels.getNumLevels(), 0);
    EXPECT_EQ(levels.getCurrentLevel(), nullptr);
    EXPECT_FALSE(levels.load("nowhere"));

    MultiLevel editor(nullptr);
    editor.setEditing(true);
    EXPECT_FALSE(editor.load("trip"));
    ASSERT_EQ(editor.getNumLevels(), 3) << "saving would drop the missing one";
    EXPECT_EQ(editor.getLevel(1)->getFilename(), "drained");
}

TEST_F(MultiLevelTest, MovesOnToTheNextLevelUntilTheLast)
{
    ASSERT_TRUE(levels.load("trip"));
    // The "last" level is the one before the current one, not the end of the row, so there is none
    // yet.
    EXPECT_EQ(levels.getLastLevel(), nullptr);
    levels.next();
    EXPECT_EQ(levels.getCurrentLevelIndex(), 1);
    EXPECT_EQ(levels.getLastLevel(), levels.getLevel(0));
    levels.next();
    EXPECT_FALSE(levels.hasNextLevel());
    // At the end of the row this changes nothing: the index stays 2.
    levels.next();
    EXPECT_EQ(levels.getCurrentLevelIndex(), 2);
}

TEST_F(MultiLevelTest, TheOldLevelKeepsItsWaterUntilTheMoveIsOver)
{
    ASSERT_TRUE(levels.load("trip"));
    levels.next();
    int steps = 0;
    // Each update() is a step of dt seconds, so 5 / dt steps are five seconds. The limit keeps a
    // move that doesn't end from hanging the test.
    for (; levels.getTransitioningLevel() && steps < 5 / BGUI::Timer::dt; ++steps) {
        EXPECT_TRUE(hasWater(*levels.getLevel(0)));
        EXPECT_LT(levels.getTransitionPosition(), 1);
        levels.update();
    }
    EXPECT_GT(steps, 10) << "the move is over at once";
    EXPECT_FALSE(levels.getTransitioningLevel()) << "the move takes more than five seconds";
    EXPECT_EQ(levels.getTransitionPosition(), 1);
    EXPECT_FALSE(hasWater(*levels.getLevel(0)));
    EXPECT_TRUE(hasWater(*levels.getLevel(1)));
}

// The second move ends the first one at once.
TEST_F(MultiLevelTest, MovingOnTwiceInARowLeavesNoWaterBehind)
{
    ASSERT_TRUE(levels.load("trip"));
    levels.next();
    // This cuts the pond's move short, so the pond loses its water now. The lake becomes the level
    // being left and keeps its own until setFinishTransition().
    levels.next();
    EXPECT_FALSE(hasWater(*levels.getLevel(0)));
    EXPECT_TRUE(hasWater(*levels.getLevel(1))) << "it is still on the screen, and without water";
    levels.setFinishTransition();
    EXPECT_FALSE(hasWater(*levels.getLevel(0)));
    EXPECT_FALSE(hasWater(*levels.getLevel(1)));
    EXPECT_TRUE(hasWater(*levels.getLevel(2)));
}

TEST_F(MultiLevelTest, GoesToALevelByItsNameAtOnce)
{
    ASSERT_TRUE(levels.load("trip"));
    levels.next();
    levels.next();
    // An unknown name changes nothing. A known one may also lead back in the row, and ends the
    // move that next() began.
    levels.setCurrentLevel("unknown");
    EXPECT_EQ(levels.getCurrentLevelIndex(), 2);
    levels.setCurrentLevel("lake");
    EXPECT_EQ(levels.getCurrentLevelIndex(), 1);
    EXPECT_FALSE(levels.getTransitioningLevel());
}

// A pixel of each level is ten times as large as one of the level before, and what comes along must keep
// its real place, size and speed. The first level lies at (100, -20) in the second one, and that at (7, 0) in the third.
TEST_F(MultiLevelTest, ConvertsBetweenItsLevels)
{
    ASSERT_TRUE(levels.load("trip"));
    expectNear(levels.oldToCurrentLevelPoint({30, 40}), {30, 40}); // there is no old one
    EXPECT_EQ(levels.currentToOldLevelDistance(5), 5);

    levels.next();
    // 0.05 / 0.5 is a tenth, so (30, 40) shrinks to (3, 4) before the pond's place (100, -20) is
    // added. Velocities and distances take the factor without the offset.
    expectNear(levels.oldToCurrentLevelPoint({30, 40}), {100 + 3, -20 + 4});
    expectNear(levels.currentToOldLevelPoint({100 + 3, -20 + 4}), {30, 40});
    expectNear(levels.oldToCurrentLevelVel({30, 40}), {3, 4});
    EXPECT_NEAR(levels.oldToCurrentLevelDistance(5), 0.5, 1e-9);
    EXPECT_NEAR(levels.currentToOldLevelDistance(5), 50, 1e-9);

    // Two steps in one: (103, -16) in the lake shrinks to (10.3, -1.6), and adding (7, 0) gives
    // (17.3, -1.6).
    expectNear(levels.convertLevelPoint({30, 40}, 0, 2), {7 + 10.3, -1.6});
    expectNear(levels.convertLevelPoint({7 + 10.3, -1.6}, 2, 0), {30, 40});
    // Numbers outside the row are clamped to its ends, here 0 and 2.
    expectNear(levels.convertLevelPoint({30, 40}, -2'000'000'000, 2'000'000'000), {7 + 10.3, -1.6});
    // Areas take the square of the factor: one level back is 10 * 10, so 3 becomes 300. Below, 5
    // is clamped to 2, and from 2 to 2 nothing changes.
    EXPECT_NEAR(levels.convertLevelArea(3, 2, 1), 300, 1e-6);
    EXPECT_EQ(levels.convertLevelArea(3, 2, 5), 3);
}

TEST_F(MultiLevelTest, TheEditorRearrangesTheRow)
{
    levels.setEditing(true);
    for (const char* name : {"pond", "lake", "slow"})
        levels.addLevel(name);
    EXPECT_FALSE(levels.moveLevelUp(0));
    EXPECT_FALSE(levels.moveLevelDown(2));
    EXPECT_FALSE(levels.moveLevelUp(3));
    // The row goes from pond, lake, slow to pond, slow, lake, and then, as the first one moves
    // down, to slow, pond, lake.
    EXPECT_TRUE(levels.moveLevelUp(2));
    EXPECT_TRUE(levels.moveLevelDown(0));
    EXPECT_EQ(levels.getLevelIndexWithName("slow"), 0);
    EXPECT_EQ(levels.getLevelIndexWithName("pond"), 1);
    EXPECT_EQ(levels.removeLevel(1)->getFilename(), "pond");
    EXPECT_EQ(levels.removeLevel(2), nullptr);
    EXPECT_EQ(levels.getNumLevels(), 2);
}

TEST_F(MultiLevelTest, AnEmptyRowLoadsOnlyForTheEditor)
{
    write("");
    // The file is there and can be read, but a row without levels counts as a failure in play.
    EXPECT_FALSE(levels.load("trip"));

    MultiLevel editor(nullptr);
    editor.setEditing(true);
    EXPECT_TRUE(editor.load("trip"));
}
