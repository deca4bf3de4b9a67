/*
 * Checks that no player loses results when players are added, switched, renamed or removed, when
 * the disk is full, or when files are damaged. Profiles keeps the list and the active player; a
 * win goes into LevelProgress in memory and reaches the disk when everything is saved or the
 * active player changes. The tests drop all of this without saving and start again, so that what
 * they then read comes from the files. The last tests feed in files written by hand and look for
 * copies ending in ".bad", which keep what wasn't taken over.
 */
#include "profile/Profiles.h"

#include "core/files/FileNames.h"
#include "profile/LevelProgress.h"
#include "profile/Options.h"
#include "support/EndServices.h"
#include "support/FullDisk.h"
#include "support/GameFolders.h"
#include "support/LogCapture.h"
#include "support/OtherUser.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <regex>
#include <string>
#include <vector>

namespace {

// Winning and reading the best time use the same key, a level and one player, so both meet the
// same entry.
const LevelKey ducky = {"ducky1", 1};

// In the game, "Player 1" is the only player: the main menu hides the icon for adding, choosing, renaming and
// removing players.
class ProfilesTest : public testing::Test {
protected:
    // The body runs before the folders are destroyed, so the services don't outlive them.
    ~ProfilesTest() override { quit(); }

    // As if the process ended without a word: nothing is saved.
    static void quit()
    {
        Profiles::deleteInstance();
        support::endServices();
    }

    // Unsaved results are lost here, so a test must save first whatever it wants to find again. A
    // reference from an earlier start is no longer valid after this call.
    static Profiles& start()
    {
        quit();
        Profiles::instance().makeSureAProfileIsActive();
        return Profiles::instance();
    }

    // The difficulty is fixed at 2, as in the function below. The time is in thousandths of a
    // second.
    static void win(int time) { LevelProgress::instance().setProgressVars(2, ducky, true, time); }

    // Gives 0 if the active player has no result for the level; the tests of new players rely on
    // that.
    static int bestTime()
    {
        bool isCompleted = false;
        int time = 0;
        LevelProgress::instance().getProgressVars(2, ducky, isCompleted, time);
        return time;
    }

    // These are plain names without the folder, so they can be compared with the prefixes of the
    // players' files.
    std::vector<std::string> files() const { return host::files::list(folders.prefs.path()); }

    support::GameFolders folders;
    support::LogCapture log;
};

}

TEST_F(ProfilesTest, TheFirstRunMakesAPlayer)
{
    Profiles& profiles = start();
    EXPECT_EQ(profiles.getActiveName(), "Player 1");
    // Activating a player also gets the results ready, so nobody has to call init.
    EXPECT_TRUE(LevelProgress::instance().isInitialized());

    win(40'000);
    // Without this the next start would find no time, since quitting saves nothing.
    ASSERT_TRUE(profiles.saveAll());
    start();
    EXPECT_EQ(bestTime(), 40'000);
}

TEST_F(ProfilesTest, EachPlayerHasResultsOfTheirOwn)
{
    Profiles& profiles = start();
    win(40'000);
    ASSERT_TRUE(profiles.addProfile("Ann"));
    // Adding Ann didn't make her active. This call saves the first player's 40'000 and then loads
    // her empty results.
    profiles.setActiveProfile("Ann");
    EXPECT_EQ(bestTime(), 0);
    win(30'000);
    // Ann's 30'000 reach the disk here, without a call to save.
    profiles.setActiveProfile("Player 1");
    EXPECT_EQ(bestTime(), 40'000);

    // Ann's results were saved, so she is in the list even though nobody wrote it.
    ASSERT_TRUE(start().profileExists("Ann"));
    Profiles::instance().setActiveProfile("Ann");
    EXPECT_EQ(bestTime(), 30'000);
}

TEST_F(ProfilesTest, RefusesNamesThatWouldShareFilesAndAnEighthPlayer)
{
    Profiles& profiles = start();
    EXPECT_TRUE(profiles.addProfile("a"));
    EXPECT_FALSE(profiles.addProfile("a"));
    // Different names can lead to the same prefix, so comparing the names alone would let two
    // players write to the same files. The line makes sure that this pair is still such a case.
    ASSERT_EQ(Profiles::getFilenamePrefix("a"), Profiles::getFilenamePrefix("dbkp"));
    EXPECT_FALSE(profiles.addProfile("dbkp"));
    EXPECT_FALSE(profiles.changeProfileName("Player 1", "dbkp"));
    EXPECT_EQ(profiles.getActiveName(), "Player 1");

    // With "Player 1" and "a" these five make seven, which is the limit.
    for (const char* name : {"b", "c", "d", "e", "f"})
        EXPECT_TRUE(profiles.addProfile(name));
    EXPECT_FALSE(profiles.addProfile("eighth"));
}

TEST_F(ProfilesTest, RenamingTakesTheResultsAlong)
{
    Profiles& profiles = start();
    // Bob stands between two others, so the list would show it if a rename moved him to the end.
    profiles.addProfile("Bob");
    profiles.addProfile("Eve");
    profiles.setActiveProfile("Bob");
    win(30'000);
    profiles.setActiveProfile("Player 1");
    win(40'000);

    // Bob isn't active now, and the 40'000 of "Player 1" are not saved yet. The rename makes Rob
    // active, so it has to save them before his results replace them in memory.
    ASSERT_TRUE(profiles.changeProfileName("Bob", "Rob"));
    EXPECT_EQ(profiles.getNames(), (std::vector<std::string>{"Player 1", "Rob", "Eve"}));
    EXPECT_EQ(profiles.getActiveName(), "Rob");
    EXPECT_EQ(bestTime(), 30'000);
    EXPECT_NE(folders.readPrefs(Profiles::getMidLevelFilename("Rob") + ".xml"), "")
        << "the positions reached within levels are lost";
    // The new name must be on disk already, as nothing was saved after the rename.
    EXPECT_EQ(start().getActiveName(), "Rob");
    EXPECT_EQ(bestTime(), 30'000);
    for (const std::string& file : files())
        EXPECT_FALSE(file.starts_with(Profiles::getFilenamePrefix("Bob"))) << file;

    Profiles::instance().setActiveProfile("Player 1");
    EXPECT_EQ(bestTime(), 40'000) << "another player's results are lost";
}

// A safeguard: the window for names refuses such a name.
TEST_F(ProfilesTest, RenamingToANameWithTheSameFilesKeepsThem)
{
    ASSERT_EQ(Profiles::getFilenamePrefix("a"), Profiles::getFilenamePrefix("dbkp"));
    Profiles& profiles = start();
    ASSERT_TRUE(profiles.changeProfileName("Player 1", "a"));
    win(30'000);
    // Old and new name share their files here. Deleting the files of the old name after the rename
    // would delete the results just saved.
    ASSERT_TRUE(profiles.changeProfileName("a", "dbkp"));
    EXPECT_EQ(start().getActiveName(), "dbkp");
    EXPECT_EQ(bestTime(), 30'000);
}

TEST_F(ProfilesTest, AFullDiskLosesNobody)
{
    Profiles& profiles = start();
    profiles.addProfile("Ann");
    win(40'000);
    ASSERT_TRUE(profiles.saveAll());
    {
        // The disk is full only as long as this object lives, hence the block around it.
        const support::FullDisk disk;
        EXPECT_FALSE(profiles.changeProfileName("Player 1", "Rob"));
        EXPECT_EQ(profiles.getActiveName(), "Player 1");
        // If the removal can't be completed, the player has to stay.
        EXPECT_FALSE(profiles.removeProfile("Player 1"));
        // This better time exists only in memory. Switching to Ann would replace it, so the switch
        // is refused as long as the time can't be saved.
        win(35'000);
        EXPECT_FALSE(profiles.setActiveProfile("Ann"));
    }
    ASSERT_TRUE(profiles.saveAll());
    EXPECT_EQ(start().getActiveName(), "Player 1");
    // The 35'000 show that the refused calls left the results in memory alone.
    EXPECT_EQ(bestTime(), 35'000);
}

TEST_F(ProfilesTest, ARenameThatFailsLeavesNothingOfTheNewName)
{
    Profiles& profiles = start();
    win(40'000);
    const std::string inTheWay =
        folders.prefs.path() + Profiles::getProgressFilename("Rob") + ".xml/folder";
    // A folder with something in it bears the name of the new progress file, so the file can't be
    // put there.
    std::filesystem::create_directories(inTheWay);

    EXPECT_FALSE(profiles.changeProfileName("Player 1", "Rob"));
    EXPECT_EQ(profiles.getActiveName(), "Player 1");
    EXPECT_EQ(bestTime(), 40'000);
    // Files may have been written under the new name before the rename failed. They must be gone,
    // or they would later pass for results of a player called Rob.
    for (const std::string& file : files())
        EXPECT_FALSE(file.starts_with(Profiles::getFilenamePrefix("Rob"))) << file;
}

TEST_F(ProfilesTest, ARenameThatFailsKeepsTheActivePlayer)
{
    Profiles& profiles = start();
    win(5000);
    // Ann is in the list but not active. A rename that succeeds makes its player active, so a
    // failed one has to leave "Player 1" and the unsaved time as they were.
    ASSERT_TRUE(profiles.addProfile("Ann"));
    std::filesystem::create_directories(folders.prefs.path() +
                                        Profiles::getProgressFilename("Bob") + ".xml/in the way");

    EXPECT_FALSE(profiles.changeProfileName("Ann", "Bob"));
    EXPECT_EQ(profiles.getActiveName(), "Player 1");
    EXPECT_EQ(bestTime(), 5000);
}

TEST_F(ProfilesTest, RemovingDeletesTheFiles)
{
    Profiles& profiles = start();
    profiles.addProfile("Ann");
    win(40'000);
    ASSERT_TRUE(profiles.removeProfile("Player 1"));
    EXPECT_FALSE(profiles.hasActiveProfile());
    // Only the list may be left, although the win was never saved.
    EXPECT_EQ(files().size(), 1u); // the list

    // Without a player nothing is recorded for good, and nothing is overwritten.
    EXPECT_FALSE(LevelProgress::instance().saveActive());
    profiles.makeSureAProfileIsActive();
    EXPECT_EQ(profiles.getActiveName(), "Player 1");
    // The new player has the name of the removed one and so the same files. A time of 0 shows that
    // the old result is gone from disk and from memory.
    EXPECT_EQ(bestTime(), 0);
}

// Renaming and removing change the list from which their caller may have taken the name.
TEST_F(ProfilesTest, NamesMayComeFromTheListItself)
{
    Profiles& first = start();
    win(40'000);
    ASSERT_TRUE(first.changeProfileName(first.getNames()[0], "Rob"));

    Profiles& next = start();
    EXPECT_EQ(next.getNames(), std::vector<std::string>{"Rob"});
    EXPECT_EQ(bestTime(), 40'000);
    ASSERT_TRUE(next.removeProfile(next.getActiveName()));
    EXPECT_TRUE(next.getNames().empty());
    EXPECT_EQ(files().size(), 1u); // the list
}

// Each entry with a name is a player, whatever its tag, and even if the name is there twice.
TEST_F(ProfilesTest, AnOddListLosesOnlyEntriesWithoutAName)
{
    // Of the four entries the one without a name is dropped. The other three keep their order.
    ASSERT_TRUE(host::files::writeAtomic(Profiles::getPathname(),
                                         "<profiles active='Eve'><profile name='Eve'/><profile/>"
                                         "<player name='Ann'/><profile name='Eve'/></profiles>"));
    EXPECT_EQ(start().getNames(), (std::vector<std::string>{"Eve", "Ann", "Eve"}));
}

TEST_F(ProfilesTest, IfTheActivePlayerIsNotInTheListTheFirstOneIsActive)
{
    // The name "nobody" has no entry. The game takes Eve rather than adding a "Player 1".
    ASSERT_TRUE(host::files::writeAtomic(
        Profiles::getPathname(), "<profiles active='nobody'><profile name='Eve'/></profiles>"));
    EXPECT_EQ(start().getActiveName(), "Eve");
}

TEST_F(ProfilesTest, OneMissingFileTakesNothingFromTheOthers)
{
    Profiles& profiles = start();
    win(40'000);
    ASSERT_TRUE(profiles.saveAll());
    // The results lie in another file, so they must load even though this one is gone.
    ASSERT_TRUE(host::files::remove(folders.prefs.path() +
                                    Profiles::getMidLevelFilename("Player 1") + ".xml"));
    start();
    EXPECT_EQ(bestTime(), 40'000);
}

TEST_F(ProfilesTest, AnUnreadableFileIsSetAsideAndNotOverwritten)
{
    const std::string name = Profiles::getProgressFilename("Player 1") + ".xml";
    start();
    win(40'000);
    ASSERT_TRUE(Profiles::instance().saveAll());
    const std::string saved = folders.readPrefs(name);

    // Only the rights of the file are taken away, not those of its folder. On Unix, renaming needs
    // rights to the folder only, so the file can be set aside unread.
    std::filesystem::permissions(folders.prefs.path() + name, std::filesystem::perms::none);
    {
        // The superuser of a Unix system reads files whatever their rights, so the test has to act
        // as somebody else here.
        const support::OtherUser user(folders.prefs.path());
        EXPECT_TRUE(start().saveAll());
    }
    EXPECT_EQ(log.count("can't be read"), 1);
    // The rights went along with the renamed file, so they must be given back before it can be
    // read.
    std::filesystem::permissions(folders.prefs.path() + name + ".bad", std::filesystem::perms::all);
    EXPECT_EQ(folders.readPrefs(name + ".bad"), saved);
}

TEST_F(ProfilesTest, WhatIsNotTakenOverFromAFileLeavesACopy)
{
    const std::string progress = Profiles::getProgressFilename("Player 1") + ".xml";
    // Each case damages one thing: the name of the root, a tag, an attribute, a time that then no
    // longer fits its check number, a section of the settings, or a name in the list of players.
    const struct {
        std::string file;
        std::string intact, damaged;
    } cases[] = {
        {progress, "levelprogress", "levelprogresz"},
        {progress, "<level ", "<levek "},
        {progress, "completed=", "complated="},
        {progress, "40000", "40001"},
        {"options.xml", "<sound ", "<soumd "},
        {BGUI::stripFolder(Profiles::getPathname()), "name=", "mame="},
    };
    // The settings are written first; then the start reads the players' files and saves them
    // again. A copy of a damaged file must be made in between, as saving replaces the original.
    const auto saveEverything = [] { return Options::instance().writeXML() && start().saveAll(); };

    for (const auto& [file, intact, damaged] : cases) {
        start();
        win(40'000);
        // The win must be saved before "saveEverything", whose start would drop it.
        ASSERT_TRUE(Profiles::instance().saveAll() && saveEverything());
        // Reading the whole settings file as well shows that it leaves no copy either.
        Options::instance().readXML();
        ASSERT_EQ(folders.readPrefs(file + ".bad"), "") << "a whole file was copied as damaged";

        // The replaced texts have no characters with a special meaning in a regular expression, so
        // they match literally.
        const std::string text =
            std::regex_replace(folders.readPrefs(file), std::regex(intact), damaged);
        ASSERT_TRUE(folders.writePrefs(file, text));
        // This must come before the next saving, which would otherwise overwrite the damaged
        // settings unread.
        Options::instance().readXML();
        ASSERT_TRUE(saveEverything());
        EXPECT_EQ(folders.readPrefs(file + ".bad"), text) << damaged;
        // Several cases damage the same file, and each begins by checking that there is no copy.
        host::files::remove(folders.prefs.path() + file + ".bad");
    }
}

// A later version of the game must find what players have saved, and understand all of it. What it doesn't
// take over stays beside the file in a copy.
TEST_F(ProfilesTest, SavesOfThisVersionWillAlwaysCount)
{
    // The files must fit together. The number 12844 in the settings also begins the names of the
    // players' files, and "tc" must suit the time 23456. Zoé is the second in the list, so if the
    // active name were not understood, Ann would be active and files of hers would appear.
    const std::map<std::string, std::string> saved = {
        {"12844p123.xml",
         R"(<profiles active="Zoé"><profile name="Ann"/><profile name="Zoé"/></profiles>)"},
        {"128449826714pr.xml",
         R"(<levelprogress vicuntilnag="3" highscoreprofileid="7" highscorename="Zoé" lastplayedlevel="sink1">
            <level name="ducky1" gameversion="1" difficulty="hard" numplayers="2" deadly="true"
                completed="true" time="23456" tc="10153565"/></levelprogress>)"},
        {"128449826714ml.xml",
         R"(<midlevelprogress><midlevel multilevelname="sink1" difficulty="veryhard" numplayers="2"
                deadly="true" levelname="sink1b" leveltime="30.25" cheated="true"/></midlevelprogress>)"},
        {"options.xml",
         R"(<options lih="12844" tigt="5400.5" v1="1" v2="2" v3="3" v4="4" v5="5" numlevelsplayed="40"
                shownunlockedbonus="true" probablytablet="true" blood="true" bloodamount="0.75"
                allowattracttoedible="false" highdetail="false" customcursor="false" difficulty="normal"
                playedcredits="true" trackpadsensitivity="0.5" developercode="sesame">
            <display width="1138" height="640" depth="16" windowed="false" splitscreen="true"
                splitscreenhorizontal="true" numruns="41" numthreefing="6"/>
            <control sensitivity="0.25" joystickonnew2="true"/>
            <sound musicvolume="0.3" effectvolume="0.6"/>
            <controlmethod type="trackpad"/><defaultcontrolmethod type="slide"/>
            <tilt calangle="50" sens="0.7"/>
            <controljoystick floating="false" joysticksize="0.9"/></options>)"},
    };
    for (const auto& [name, text] : saved)
        ASSERT_TRUE(folders.writePrefs(name, text));

    ASSERT_TRUE(start().saveAll() && Options::instance().writeXML());
    // Neither a copy nor a file under another name may turn up beside the four.
    for (const std::string& file : files())
        EXPECT_TRUE(saved.contains(file)) << file << " keeps what was not understood";
}

TEST_F(ProfilesTest, ACutListGainsNoNamelessProfile)
{
    // The cut entry never gets as far as its name, so only Ann counts.
    ASSERT_TRUE(host::files::writeAtomic(
        Profiles::getPathname(), R"(<profiles active="Ann"><profile name="Ann" /><profile na)"));
    EXPECT_EQ(start().getNames(), std::vector<std::string>{"Ann"});
}
