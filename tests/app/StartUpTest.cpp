/*
 * Checks that the game starts, saves and ends as it should, in two ways. The tests on the fixture
 * run it inside the test process: BGUIinit starts it, they change progress and options through the
 * singletons, save with saveGame or BGUIfini, and then look at the singletons, the written files
 * or the captured log. The RealProgramTest cases run the program as a separate process instead,
 * with a temporary folder for its preferences, and judge it by its exit code and log.
 */
#include "app/StartUp.h"

#include "audio/NewMusicSystem.h"
#include "gui/Manager.h"
#include "gui/Window.h"
#include "host/Files.h"
#include "profile/LevelDefinitions.h"
#include "profile/LevelProgress.h"
#include "profile/Options.h"
#include "profile/Profiles.h"
#include "support/FullDisk.h"
#include "support/HeadlessEngine.h"
#include "support/LogCapture.h"
#include "support/RealProgram.h"

#include <gtest/gtest.h>

using BGUI::Manager;

namespace {

const LevelKey reef = {"sink1part1"};
constexpr int difficulty = 1;

class StartUpTest : public testing::Test {
protected:
    StartUpTest() { BGUIinit(); }
    ~StartUpTest() override
    {
        BGUI::Shutdown::begin(); // from here on, using a deleted service fails an assertion
        BGUIfini();
        // The flag is static, so it would otherwise still be set when the next test starts the
        // game in this process.
        BGUI::Shutdown::hasBegun = false;
        EXPECT_TRUE(BGUI::Shutdown::liveServices.empty())
            << "a service is missing in deleteServices";
    }

    static void play()
    {
        LevelProgress::instance().setProgressVars(difficulty, reef, true, 5000);
        // 0.25 is exact in binary, so the value read back from the file can be compared with
        // EXPECT_EQ.
        Options::instance().setMusicVolume(0.25);
    }

    static std::string saved(const std::string& file)
    {
        return host::files::read(host::files::writableFolder() + file);
    }
    static std::string savedProgress()
    {
        // A new player's profile has this name, as ShowsTheMenuToANewPlayer checks.
        return saved(Profiles::getProgressFilename("Player 1") + ".xml");
    }

    // Members are built before the constructor's body and destroyed after the destructor's, so the
    // log also covers BGUIinit and BGUIfini.
    support::LogCapture log;
    support::HeadlessEngine& headless = support::HeadlessEngine::kept();
};

}

TEST_F(StartUpTest, ShowsTheMenuToANewPlayer)
{
    EXPECT_TRUE(Manager::instance().getChild("mainmenu")->isVisible());
    EXPECT_TRUE(NewMusicSystem::instance().isPlaying());
    EXPECT_TRUE(Profiles::instance().getFirstTimePlayingGame());
    EXPECT_EQ(Profiles::instance().getActiveName(), "Player 1");
}

TEST_F(StartUpTest, FindsTheNextTimeWhatWasReached)
{
    play();
    // Shutdown::begin is not called here, because the game starts again below. The destructor ends
    // that second run.
    BGUIfini();
    // What is still in memory now would not be read from its file.
    EXPECT_EQ(Manager::existing(), nullptr);
    EXPECT_EQ(Options::existing(), nullptr);
    EXPECT_EQ(Profiles::existing(), nullptr);
    EXPECT_EQ(LevelProgress::existing(), nullptr);

    BGUIinit();
    EXPECT_FALSE(Profiles::instance().getFirstTimePlayingGame());
    EXPECT_TRUE(LevelProgress::instance().getLevelComplete(difficulty, reef));
    EXPECT_EQ(Options::instance().getMusicVolume(), 0.25);
    // The two runs are the BGUIinit in the fixture's constructor and the one above.
    EXPECT_EQ(Options::instance().getNumRuns(), 2); // nothing at the end counted another one
}

// The game saves when its window is minimised, since the process may be ended then without another word.
TEST_F(StartUpTest, SavesForTheBackgroundAndGoesOn)
{
    play();
    saveGame();
    // The closing quote is left out of the pattern, so more digits may follow, as in 0.250000.
    EXPECT_NE(saved("options.xml").find("musicvolume=\"0.25"), std::string::npos);
    EXPECT_NE(savedProgress().find("sink1part1"), std::string::npos);
    EXPECT_TRUE(LevelProgress::instance().getLevelComplete(difficulty, reef));
}

TEST_F(StartUpTest, SavesTheProgressEvenIfItCannotSaveTheSettings)
{
    const std::string settings = host::files::writableFolder() + "options.xml";
    // A folder can't be created where a file of that name exists, so a file must go first.
    std::filesystem::remove(settings);
    std::filesystem::create_directory(settings); // no file can take its place
    play();
    saveGame();
    EXPECT_NE(savedProgress().find("sink1part1"), std::string::npos);
}

// It says so in the log, not on the screen.
TEST_F(StartUpTest, SaysWhenItCannotSave)
{
    const std::string before = saved("options.xml");
    {
        // The block ends the life of disk before the settings are read again and before the
        // fixture ends the game.
        const support::FullDisk disk;
        play();
        saveGame();
    }
    EXPECT_EQ(saved("options.xml"), before) << "the settings of the last save are lost";
    EXPECT_EQ(log.count("not all settings and progress were saved"), 1);
}

TEST(RealProgramTest, FailsIfTheLastSaveDoes)
{
    const support::TemporaryFolder prefs;
    std::filesystem::create_directory(prefs.path() + "options.xml"); // no file can take its place
    support::RealProgram game({"--headless", "--prefs=" + prefs.path(), "--frames=1"});
    EXPECT_EQ(game.waitForEnd(), 1);
    EXPECT_NE(game.getLog().find("not all settings and progress were saved"), std::string::npos);
}

TEST(RealProgramTest, SavesAlsoWhenNobodyReadsItsLogAnyMore)
{
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    // With no reader left, a write to the pipe raises SIGPIPE, which by default ends the process,
    // or fails with EPIPE.
    close(ends[0]);
    const support::TemporaryFolder prefs;
    support::RealProgram game({"--headless", "--prefs=" + prefs.path(), "--frames=1", "--verbose"},
                              {}, ends[1]);
    // A failed last save gives 1, as the test above shows, so 0 means more than that the process
    // survived its log.
    EXPECT_EQ(game.waitForEnd(), 0);
    close(ends[1]);
}

TEST(RealProgramTest, DrawsByTheProcessorIfTheGraphicsCardIsTooOld)
{
    const support::TemporaryFolder prefs;
    // The override makes Mesa report OpenGL ES 2.0 whatever the card can do, so the test doesn't
    // need an old one.
    support::RealProgram game(
        {"--headless", "--prefs=" + prefs.path(), "--frames=1"},
        {"MESA_GLES_VERSION_OVERRIDE=2.0",
         "ASAN_OPTIONS=detect_leaks=0"}); // a graphics driver leaks when it is unloaded
    EXPECT_EQ(game.waitForEnd(), 0);
    EXPECT_NE(game.getLog().find("the processor draws"), std::string::npos);
}

// Players see "for two" only in the list of online best times, and "deadly" nowhere.
TEST_F(StartUpTest, FindsANameForEveryLevel)
{
    const LevelDefinitions& levels = LevelDefinitions::instance();
    for (const auto* list : {&levels.getMainLevels(2), &levels.getBonusLevels(2)}) {
        for (const LevelDefinition& level : *list) {
            const std::string plain = levels.getLevelDisplayName(level.key, false, false);
            const std::string full = levels.getLevelDisplayName(level.key, true, true);
            for (const std::string& name : {plain, full})
                EXPECT_EQ(name.find_first_of("#%"), std::string::npos)
                    << level.key.name << " shows a placeholder: " << name;
            EXPECT_NE(full, plain) << "the name doesn't say that the level is for two";
        }
    }
}
