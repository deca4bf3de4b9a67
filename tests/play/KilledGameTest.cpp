#include "entities/definitions/TotalEntitiesEaten.h"
#include "profile/LevelProgress.h"
#include "support/LogCapture.h"
#include "support/Play.h"
#include "support/TestLevel.h"

#include <gtest/gtest.h>

#include <csignal>
#include <fstream>
#include <random>
#include <thread>
#include <unistd.h>

namespace {

constexpr char levelName[] = "ducky1";
constexpr char folderVariable[] = "MORVIMARINE_KILLED_GAME";

enum class Stage { playing, cheering, windowArrives, windowCounts };

Stage getStage(support::Play& game)
{
    if (game.isShown(ScreenName::victoryWindow))
        return Stage::windowCounts;
    if (game.screen(ScreenName::victoryWindow).isVisible())
        return Stage::windowArrives;
    return game.window().isWon() ? Stage::cheering : Stage::playing;
}

// One meal wins it.
void writeLevel()
{
    support::TestLevel level(levelName);
    Level& pond = level.addSubLevel("pond1a");
    pond.growthRate = 0.5;
    pond.triggerArea = 2200;
    level.addStart({0, 500}, 2000);
    level.addEntity("fish_base", {200, 500}, 800);
    level.save();
}

// Wins the level at the first difficulty, and is killed in the given stage of the second. After each
// frame it adds a line to the file "shown" if the player has seen a victory: its difficulty and time,
// and the meals of all victory windows so far.
void playUntilKilled(const std::string& folder, Stage lastStage)
{
    std::random_device random;
    std::ofstream shown(folder + "shown");
    support::Play game(support::tablet, [&] { host::files::setWritableFolder(folder); });
    writeLevel();

    for (const int difficulty : {0, 1}) {
        Options::instance().setDifficulty(difficulty);
        game.screen(ScreenName::victoryWindow).setVisible(false);
        if (!game.startLevel(levelName))
            return;
        game.touchWorld({200, 500});

        const auto frame = [&] {
            game.step();
            if (game.window().isWon())
                shown << difficulty << ' ' << std::lround(game.window().getLevelTime() * 1000)
                      << ' ' << difficulty + (getStage(game) >= Stage::windowArrives) << std::endl;
        };
        const Stage goal = difficulty == 0 ? Stage::windowCounts : lastStage;
        for (int left = 1000; getStage(game) != goal; frame()) {
            if (--left == 0)
                return;
        }
        if (difficulty == 0)
            continue;

        // The signal comes somewhere in the next frames.
        for (unsigned left = random() % 25; left > 0; --left)
            frame();
        const std::jthread killer([delay = random() % 1000] {
            usleep(delay);
            kill(getpid(), SIGKILL);
        });
        for (int i = 0; i < 3; ++i)
            frame();
    }
}

// The process that is killed is this program, started once more for this one test.
class KilledGameTest : public testing::TestWithParam<Stage> {
protected:
    KilledGameTest()
    {
        GTEST_FLAG_SET(death_test_style, "threadsafe");
        if (!std::getenv(folderVariable))
            setenv(folderVariable, ownFolder.emplace().path().c_str(), 1);
        folder = std::getenv(folderVariable);
    }
    ~KilledGameTest() override { unsetenv(folderVariable); }

    std::optional<support::TemporaryFolder> ownFolder; // the killed process uses its parent's
    std::string folder;
};

}

TEST_P(KilledGameTest, KeepsEveryResultThatItHadShown)
{
    ASSERT_EXIT(
        {
            setenv("TMPDIR", folder.c_str(), 1);
            playUntilKilled(folder, GetParam());
        },
        testing::KilledBySignal(SIGKILL), "");

    const support::LogCapture log;
    const support::Game game(support::tablet, [&] { host::files::setWritableFolder(folder); });
    for (const auto& line : log.lines)
        EXPECT_LT(line.priority, host::LogPriority::warning) << line.text;

    std::ifstream shown(folder + "shown");
    int lines = 0;
    for (int difficulty, time, meals; shown >> difficulty >> time >> meals; ++lines) {
        const LevelProgressItem* result =
            LevelProgress::instance().getLevelProgressItem(difficulty, {levelName});
        ASSERT_TRUE(result && result->completed) << "at difficulty " << difficulty;
        ASSERT_EQ(result->bestTime, time);
        ASSERT_GE(TotalEntitiesEaten::instance().getTotalEntitiesEaten(), meals);
    }
    EXPECT_GT(lines, 0);
}

INSTANTIATE_TEST_SUITE_P(, KilledGameTest,
                         testing::Values(Stage::playing, Stage::cheering, Stage::windowArrives,
                                         Stage::windowCounts));
