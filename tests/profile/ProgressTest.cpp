/*
 * Checks what counts as a result and how results and positions within levels are stored.
 * LevelProgress holds the wins of the active player, each under its difficulty, level, number of
 * players and deadly form; MidLevelProgress holds the sub-level reached. The tests change these
 * shared objects, save them or let play time pass, and then load the files again with init or read
 * them as text. Some files are written by hand, to show that a senseless time or countdown in them
 * does no harm.
 */
#include "profile/DeveloperSwitches.h"
#include "profile/LevelProgress.h"
#include "profile/MidLevelProgress.h"

#include "core/time/Timer.h"
#include "profile/Profiles.h"
#include "support/EndServices.h"
#include "support/GameFolders.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <string>

// Counts across all tests of the program, so only the difference between two readings means
// anything.
extern std::atomic<int> flushes; // in KilledProcessTest.cpp
// While this is true, saving doesn't get done. A test that sets it must clear it again.
extern std::atomic<bool> isDiskBusy;

namespace {

class ProgressTest : public testing::Test {
protected:
    // The two sub-levels need files of their own, because a position in a sub-level without a file
    // is not kept. The checks are EXPECTs, since an ASSERT can't be used in a constructor.
    ProgressTest()
    {
        std::filesystem::create_directories(folders.data.path() + "game/editabledirect/levels");
        for (const char* subLevel : {"sink1a", "sink1b"})
            EXPECT_TRUE(host::files::writeAtomic(levelFile(subLevel), "<level/>"));
        Profiles::instance().makeSureAProfileIsActive();
    }

    ~ProgressTest() override { support::endServices(); }

    // The path is relative to the data folder, in which the constructor makes these folders.
    static std::string levelFile(const std::string& subLevel)
    {
        return "game/editabledirect/levels/" + subLevel + ".xml";
    }

    static std::string read(const std::string& file) { return host::files::read(file); }

    // Play time passes by calls to update, one for each step of the timer, so the test doesn't
    // really wait that long.
    static void playFor(double seconds)
    {
        for (double time = 0; time < seconds; time += BGUI::Timer::dt)
            MidLevelProgress::instance().update();
    }

    const LevelKey sink = {"sink1", 1};
    // The two paths below are built from these folders. Members are initialized in the order of
    // their declaration, so the folders must stay above them.
    support::GameFolders folders;
    const std::string progressFile =
        folders.prefs.path() + Profiles::getProgressFilename("Player 1") + ".xml";
    const std::string midLevelFile =
        folders.prefs.path() + Profiles::getMidLevelFilename("Player 1") + ".xml";

    support::LogCapture log;
};

}

TEST_F(ProgressTest, OnlyBetterTimesCount)
{
    LevelProgress& progress = LevelProgress::instance();
    const LevelKey level = {"ducky1", 1};
    struct Win {
        int time;
        bool isRecord;
        int best;
    };
    // A time that is equal is no record, like one that is longer: after 40'123, only 39'000 counts
    // again.
    constexpr Win wins[] = {{40'123, true, 40'123},
                            {41'000, false, 40'123},
                            {40'123, false, 40'123},
                            {39'000, true, 39'000}};
    for (const Win& win : wins) {
        EXPECT_EQ(progress.setProgressVars(2, level, true, win.time), win.isRecord);
        EXPECT_EQ(progress.getLevelProgressItem(2, level)->bestTime, win.best);
    }
}

TEST_F(ProgressTest, AWinCountsOnlyAsItWasPlayed)
{
    LevelProgress& progress = LevelProgress::instance();
    constexpr int difficulty = 2, players = 1;
    // The win is for difficulty 2, one player and the harmless form. The checks below change one
    // of these at a time.
    progress.setProgressVars(difficulty, {"ducky1", players}, true, 40'000);
    EXPECT_TRUE(progress.getLevelComplete(difficulty, {"ducky1", players}));
    EXPECT_FALSE(progress.getLevelComplete(difficulty + 1, {"ducky1", players}));
    EXPECT_FALSE(progress.getLevelComplete(difficulty, {"ducky1", players + 1}));
    const LevelKey deadly = {"ducky1", players, true};
    EXPECT_FALSE(progress.getLevelComplete(difficulty, deadly));
}

TEST_F(ProgressTest, AWinByCheatingDoesNotCount)
{
    developerSwitches.superFast = true;
    EXPECT_FALSE(LevelProgress::instance().setProgressVars(4, sink, true, 10));
    // The switches are global, so they are reset before anything else can go wrong. The EXPECT
    // above doesn't end the test, so this line is reached even if it fails.
    developerSwitches = {};
    // The win must not even leave an entry, so the pointer is null.
    EXPECT_FALSE(LevelProgress::instance().getLevelProgressItem(4, sink));
}

// "plankton1" is the last level of the map. Its deadly form isn't on it. The game asks this only to show
// promotions more often to those who have completed it.
TEST_F(ProgressTest, WinningTheLastLevelInAnyDifficultyCompletesTheGame)
{
    LevelProgress& progress = LevelProgress::instance();
    const LevelKey last = {"plankton1", 2}, deadly = {"plankton1", 2, true};
    // The deadly form comes first. In the other order its win could not be told from that of the
    // normal form.
    progress.setProgressVars(3, deadly, true, 1000);
    EXPECT_FALSE(progress.getCompletedMainGameAnyDifficulty());
    progress.setProgressVars(3, last, true, 1000);
    EXPECT_TRUE(progress.getCompletedMainGameAnyDifficulty());
}

// The button to the bonus levels pulses until one of them is won. "junk1" is one in its deadly form only.
TEST_F(ProgressTest, KnowsWhetherABonusLevelWasWonByAsManyPlayers)
{
    LevelProgress& progress = LevelProgress::instance();
    const LevelKey harmless = {"junk1", 1, false}, bonus = {"junk1", 1, true};
    // The harmless win comes first for the same reason: it must not count as a bonus level.
    progress.setProgressVars(1, harmless, true, 1000);
    EXPECT_FALSE(progress.getAnyCompletedBonusGame(1, 1));
    progress.setProgressVars(1, bonus, true, 1000);
    EXPECT_TRUE(progress.getAnyCompletedBonusGame(1, 1));
    EXPECT_FALSE(progress.getAnyCompletedBonusGame(1, 2))
        << "one player's win counts for two players";
}

TEST_F(ProgressTest, ResultsComeBackAtTheNextStart)
{
    LevelProgress& progress = LevelProgress::instance();
    const LevelKey deadly = {"junk1", 2, true};
    progress.setProgressVars(4, deadly, true, 23'456);
    progress.setLastPlayedLevel("junk1");
    progress.setVictoriesUntilNag(3);
    progress.getLevelProgressProfile()->highScoreProfileID = 7;
    // Ampersands and quotation marks have a meaning in XML, so they must be escaped when saved and
    // restored when read.
    progress.getLevelProgressProfile()->highScoreName = "Ann & \"Bob\"";
    ASSERT_TRUE(progress.saveActive());

    // This change is not saved. If init left the values in memory alone, the countdown would be 9
    // instead of 3.
    progress.setVictoriesUntilNag(9);
    progress.init("Player 1");
    EXPECT_EQ(progress.getLevelProgressItem(4, deadly)->bestTime, 23'456);
    EXPECT_EQ(progress.getLastPlayedLevel(), "junk1");
    EXPECT_EQ(progress.getVictoriesUntilNag(), 3);
    EXPECT_EQ(progress.getLevelProgressProfile()->highScoreProfileID, 7);
    EXPECT_EQ(progress.getLevelProgressProfile()->highScoreName, "Ann & \"Bob\"");
}

// Only developers load other files while the game runs, from the console.
TEST_F(ProgressTest, AFileOfAnotherKindLeavesTheResultsAlone)
{
    LevelProgress& progress = LevelProgress::instance();
    progress.setProgressVars(4, sink, true, 23'456);
    // The root is that of the other kind of file. It must be refused before the results in memory
    // are cleared.
    ASSERT_TRUE(folders.writePrefs("other.xml", "<midlevelprogress/>"));
    EXPECT_FALSE(progress.readXML("other.xml"));
    EXPECT_TRUE(progress.getLevelComplete(4, sink));
}

TEST_F(ProgressTest, ATimeThatWasEditedInTheFileIsForgottenButTheWinCounts)
{
    LevelProgress& progress = LevelProgress::instance();
    progress.setProgressVars(4, sink, true, 23'456);
    ASSERT_TRUE(progress.saveActive());
    std::string file = read(progressFile);
    // Only the five digits of the time change, so the check number stored beside them no longer
    // fits.
    file.replace(file.find("23456"), 5, "12345");
    ASSERT_TRUE(host::files::writeAtomic(progressFile, file));
    progress.init("Player 1");
    EXPECT_EQ(progress.getLevelProgressItem(4, sink)->bestTime, LevelProgressItem::noTime);
    EXPECT_TRUE(progress.getLevelComplete(4, sink));
}

TEST_F(ProgressTest, ANegativeTimeIsNeverTheBest)
{
    // The file has a check number for each time, so that edited ones are noticed. This one is right.
    const std::string check = std::to_string(LevelProgress::intCheck(-5000, "jump1"));
    // With a matching check number the time can be refused only for being negative. Difficulty and
    // number of players are left out; the level is then found under difficulty 0 and the default
    // of the key.
    ASSERT_TRUE(host::files::writeAtomic(
        progressFile, "<levelprogress><level name='jump1' completed='true' time='-5000' tc='" +
                          check + "'/></levelprogress>"));
    LevelProgress& progress = LevelProgress::instance();
    progress.init("Player 1");
    EXPECT_EQ(progress.getLevelProgressItem(0, {"jump1"})->bestTime, LevelProgressItem::noTime);
    EXPECT_TRUE(progress.getLevelComplete(0, {"jump1"}));
}

// The time played so far must be so long that no best time comes of it.
TEST_F(ProgressTest, WhoGoesOnInALevelWithoutAValidTimeWinsNoBestTime)
{
    // A negative time, zero and no time at all are treated alike.
    for (const char* time : {"leveltime='-300'", "leveltime='0'", ""}) {
        ASSERT_TRUE(host::files::writeAtomic(
            midLevelFile, "<midlevelprogress><midlevel multilevelname='sink1' numplayers='1' "
                          "levelname='sink1b' " +
                              std::string(time) + "/></midlevelprogress>"));
        MidLevelProgress::instance().init("Player 1");
        const MidLevelProgressData* position =
            MidLevelProgress::instance().getLevelProgress(0, {"sink1"});
        ASSERT_TRUE(position) << "the player can't go on";
        // The position holds seconds and the best times are in thousandths. Only a shorter time is
        // a record, so one that starts at "noTime" or above can't become one.
        EXPECT_GE(position->levelTime * 1000, LevelProgressItem::noTime) << time;
    }
}

// Players can go on with a level in the sub-level that they had reached.
TEST_F(ProgressTest, TheSubLevelReachedIsKeptWhileItExists)
{
    MidLevelProgress& positions = MidLevelProgress::instance();
    positions.updateNextLevelInMulti({sink, 2, "sink1a", 12.5, false});
    // The same level, difficulty and number of players as before, so this position replaces the
    // first one.
    positions.updateNextLevelInMulti({sink, 2, "sink1b", 30.25, true});
    positions.updateNextLevelInMulti({sink, 2, "slideeasy2c", 50, false}); // never taken up again
    ASSERT_TRUE(positions.saveActiveIfChanged());

    positions.init("Player 1");
    const MidLevelProgressData* position = positions.getLevelProgress(2, sink);
    ASSERT_TRUE(position);
    // The position in "slideeasy2c" came last and still didn't take the place of this one.
    EXPECT_EQ(position->subLevel, "sink1b");
    EXPECT_EQ(position->levelTime, 30.25);
    EXPECT_TRUE(position->cheated);
    // Positions are kept apart by difficulty and by number of players, like the wins.
    EXPECT_FALSE(positions.multiLevelHasSavedProgress(3, sink));
    EXPECT_FALSE(positions.multiLevelHasSavedProgress(2, {"sink1", 2}));

    // Without its file the sub-level can't be played. The position is no longer offered, and the
    // next saving has to drop it from the file, although no test code changed it.
    ASSERT_TRUE(host::files::remove(levelFile("sink1b")));
    EXPECT_FALSE(positions.multiLevelHasSavedProgress(2, sink));
    ASSERT_TRUE(positions.saveActiveIfChanged());
    EXPECT_EQ(read(midLevelFile).find("sink1b"), std::string::npos);
}

TEST_F(ProgressTest, TheSubLevelReachedIsSavedSomeSecondsAfterTheLastChange)
{
    MidLevelProgress& positions = MidLevelProgress::instance();
    positions.updateNextLevelInMulti({sink, 0, "sink1a", 0, false});
    playFor(3);
    // The wait begins anew with each change. Six seconds after the first one, but only three after
    // this one, nothing may be on disk yet.
    positions.updateNextLevelInMulti({sink, 0, "sink1b", 0, false});
    playFor(3);
    EXPECT_EQ(read(midLevelFile), "") << "it was saved too soon";
    playFor(10);
    EXPECT_NE(read(midLevelFile).find("sink1b"), std::string::npos);

    // Read before the change, so that the difference below covers this one saving.
    const int flushesBefore = flushes;
    // Removing a position is a change too, and is saved after the same wait.
    positions.resetLevelProgress(0, sink);
    playFor(10);
    EXPECT_EQ(read(midLevelFile).find("sink1b"), std::string::npos);
    EXPECT_EQ(flushes, flushesBefore + 2) // the file and its folder
        << "a power cut could empty the file";
}

TEST_F(ProgressTest, PlayGoesOnWhileASlowDiskSaves)
{
    MidLevelProgress::instance().updateNextLevelInMulti({sink, 0, "sink1b", 0, false});
    const int flushesBefore = flushes;
    // Between here and the line that clears the switch there are only EXPECTs. An ASSERT that
    // failed would leave the disk busy for the tests that follow.
    isDiskBusy = true;
    playFor(10);
    EXPECT_NE(read(levelFile("sink1b")), "") << "assets can't be read while the disk is busy";
    EXPECT_EQ(flushes, flushesBefore) << "play stood still until the disk was done";
    isDiskBusy = false;
    // The test doesn't pause after the disk is free again. Reading must give the text that was
    // handed over for saving, even if the writing has only just gone on.
    EXPECT_NE(read(midLevelFile).find("sink1b"), std::string::npos);
}

// After so many victories the game shows a promotion, and begins to count anew.
TEST_F(ProgressTest, ASenselessCountdownFromAFileStaysBelowZero)
{
    LevelProgress& progress = LevelProgress::instance();
    // This is the smallest 32-bit integer. Taking one more away would overflow, which is undefined
    // in C++ and could turn the countdown into a huge positive number.
    ASSERT_TRUE(
        host::files::writeAtomic(progressFile, R"(<levelprogress vicuntilnag="-2147483648"/>)"));
    progress.init("Player 1");
    progress.deductVictoriesUntilNag();
    EXPECT_LT(progress.getVictoriesUntilNag(), 0);
}
