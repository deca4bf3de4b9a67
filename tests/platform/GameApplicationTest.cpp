/*
 * Tests how GameApplication drives a game through its hooks, from launch over frames and the
 * background to the end of the scene. The hooks append words to one shared string, and a test
 * takes that string after each step, so both the calls and their order are checked. Single tests
 * swap one hook for their own.
 */
#include "platform/GameApplication.h"
#include "platform/KMiscTools.h"
#include "platform/KTSL.h"
#include "platform/KWindow.h"
#include "platform/drawing/KGraphicStage.h"
#include "support/HeadlessEngine.h"
#include "support/LogCapture.h"
#include "support/SoundFolder.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <utility>

namespace {

// A game of stand-ins that writes down what the application asks of it.
std::string calls;
// Owned here from the init hook until the finish hook; the application only gets the plain
// pointer.
std::unique_ptr<KWindow> gameWindow;

KWindow* startGame(const char*)
{
    calls += "init ";
    gameWindow = KTSL::createKWindow(rendererStage, false);
    return gameWindow->createGameWindow(640, 480, -1, false, "", 0) ? gameWindow.get() : nullptr;
}

GameHooks hooks()
{
    return {
        .tesselInit = startGame,
        .tesselUpdate = [] { calls += "update "; },
        .tesselDraw =
            [] {
                // Drawing needs the stage to point at the queue of the current engine, so a wrong
                // renderer shows up as a different word.
                calls += KGraphicStage::stageRenderer == &host::Engine::current()->queue()
                             ? "draw "
                             : "draw without a queue ";
            },
        .tesselFinish =
            [] {
                calls += "finish ";
                gameWindow.reset();
            },
    };
}

class Application : public testing::Test {
protected:
    // The string outlives a single test, so what an earlier one left must go.
    Application() { calls.clear(); }
    // Empties the string as well, so each check sees only the calls since the last one.
    std::string take() { return std::exchange(calls, {}); }

    support::HeadlessEngine headless;
};

TEST_F(Application, RunsTheGameFromLaunchToTheEndOfItsScene)
{
    GameApplication application(hooks());
    ASSERT_TRUE(headless.engine.launch(application));
    EXPECT_EQ(take(), "init ");

    const auto before = KMiscTools::getMilliseconds();
    headless.engine.stepFrame(0.0166);
    EXPECT_EQ(take(), "update draw ");
    // 16.6 milliseconds have to count as 17, not be cut to 16.
    EXPECT_EQ(KMiscTools::getMilliseconds() - before, 17);

    headless.engine.endScene();
    EXPECT_EQ(take(), "finish ");
}

// A frame that looks like the one before isn't painted again, which saves power.
TEST_F(Application, AStillFrameLooksLikeTheOneBefore)
{
    GameHooks still = hooks();
    still.tesselDraw = [] { gameWindow->setClipRect(true, 0, 0, 9, 9); }; // for this frame only
    GameApplication application(still);
    ASSERT_TRUE(headless.engine.launch(application));
    headless.engine.stepFrame(0.0166);
    headless.engine.stepFrame(0.0166);
    EXPECT_TRUE(headless.engine.queue().looksAsBefore());
}

// Sounds show whether the frame loop runs.
TEST_F(Application, SavesBeforeTheBackgroundStopsIt)
{
    // Both are static so that the save hook can reach them without a capture.
    static int sound;
    static const auto isRunning = [] {
        return host::Engine::current()->audio().state(sound) == host::Audio::State::playing;
    };
    support::SoundFolder sounds;
    sound = headless.engine.audio().play(sounds.add("sea.wav", 1), true, 1);

    GameHooks saving = hooks();
    // Saving has to happen while the sound still plays; the word tells which came first.
    saving.save = [] { calls += isRunning() ? "save " : "save too late "; };
    GameApplication application(saving);
    application.didEnterBackground();
    EXPECT_EQ(take(), "save ");
    EXPECT_FALSE(isRunning());

    application.willEnterForeground();
    EXPECT_TRUE(isRunning());
}

// A refused launch logs one line, and a later frame must then reach neither update nor draw.
TEST_F(Application, AGameWithoutAWindowDoesNotLaunch)
{
    GameHooks broken = hooks();
    // The return type is spelled out, since nullptr alone would make it std::nullptr_t.
    broken.tesselInit = [](const char*) -> KWindow* { return nullptr; };
    GameApplication application(broken);

    support::LogCapture log;
    EXPECT_FALSE(headless.engine.launch(application));
    EXPECT_EQ(log.count("can't start"), 1);
    headless.engine.stepFrame(0.016);
    EXPECT_EQ(take(), "");
}

}
