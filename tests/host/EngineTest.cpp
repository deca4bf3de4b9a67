/*
 * Runs a tiny game on a real engine, without a visible window, and compares what happened with
 * what should have. Game adds a word to one string for each call it gets, so a single comparison
 * checks both the calls and their order. Tests step in through whileDrawing and whileRendering,
 * which run inside a frame. Most use a fixed step of 0.25 s. Those about timing clear the step to
 * get the real clock, and so allow for a slow machine.
 */
#include "host/Engine.h"

#include "host/Device.h"
#include "host/Files.h"
#include "host/QuitSignals.h"
#include "support/AssetRoot.h"
#include "support/LogCapture.h"
#include "support/SdlEvents.h"
#include "support/SoundFolder.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <functional>
#include <thread>

namespace {

// A game that writes down its life.
struct Game : host::Application, host::InputListener {
    struct Scene : host::Scene {
        explicit Scene(Game& game) : game(game) {}
        ~Scene() override
        {
            // A scene may still need everything when it ends, so the engine has to be current and
            // its textures, files and sound usable until the destructor is through.
            host::Engine& engine = *host::Engine::current();
            const std::uint8_t white[] = {255, 255, 255, 255};
            EXPECT_TRUE(host::Texture::create(1, 1, white));
            EXPECT_TRUE(host::files::writeAtomic(host::files::writableFolder() + "end.txt", "x"));
            engine.audio().pauseAll();
            game.life += "end ";
        }
        void draw(host::RenderQueue& queue) override
        {
            game.life += "draw ";
            // Noted before whileDrawing is called, so there deltas.size() is the number of the
            // current frame, starting with 1.
            game.deltas.push_back(host::Engine::current()->frameDelta());
            // It is only queued here and runs after draw() has returned, if the frame is painted
            // at all. So the count of "render" is the count of painted frames.
            const auto render = [this] {
                game.life += "render ";
                if (game.whileRendering)
                    game.whileRendering();
            };
            queue.addCustom(0, render, game.standsStill);
            // Comes last, so what a test adds to life stands between "draw" and "render".
            if (game.whileDrawing)
                game.whileDrawing();
        }
        Game& game;
    };

    void libraryInit() override
    {
        life += "init ";
        // Text and touches reach the game only after this.
        host::Engine::current()->input().add(*this);
    }
    host::SurfaceAttributes surfaceAttributes() override
    {
        life += "attributes ";
        return {};
    }
    bool didFinishLaunching() override
    {
        life += "launch ";
        const std::uint8_t white[] = {255, 255, 255, 255};
        EXPECT_TRUE(host::Texture::create(1, 1, white)); // there is a GL context already
        EXPECT_FALSE(host::Engine::current()->view().exists());
        // Nothing has been created for the game yet, neither view nor scene, when it refuses to
        // start.
        if (!starts)
            return false;
        EXPECT_TRUE(host::Engine::current()->view().create("game"));
        host::Engine::current()->runScene(std::make_unique<Scene>(*this));
        return true;
    }
    void didEnterBackground() override { life += "background "; }
    void willEnterForeground() override { life += "foreground "; }
    void onText(const std::string& text) override { life += text + " "; }
    void onTouch(const host::Touch& touch) override
    {
        // This relies on the order of the phases: those before ended count as a finger that is
        // down, the rest as lifted.
        life += touch.phase < host::TouchPhase::ended ? "touch " : "lift ";
    }

    std::string life;
    std::vector<float> deltas;
    std::function<void()> whileDrawing;
    std::function<void()> whileRendering;
    bool starts = true;
    bool standsStill = false;
};

class Life : public testing::Test {
protected:
    // With frames at 100, the number is only a limit, so that a test whose game fails to end still
    // comes to an end. Each test has a folder of its own, so saved files can't meet.
    host::LaunchSettings settings(int frames) const
    {
        return {.headless = true,
                .size = host::Size{32, 16},
                .frames = frames,
                .step = 0.25,
                .prefsFolder = prefs.path()};
    }

    std::string write(const std::string& name, const std::string& text) const
    {
        std::ofstream(prefs.path() + name) << text;
        return prefs.path() + name;
    }

    int countRendered() const
    {
        const std::string word = "render ";
        int count = 0;
        // The next search starts one letter behind the last hit, or it would find the same word
        // forever.
        for (std::size_t at = 0; (at = game.life.find(word, at)) != std::string::npos; ++at)
            ++count;
        return count;
    }

    const support::TemporaryFolder prefs;
    // The scene writes to the game in its destructor. Engines are local to the tests, so they are
    // gone before the game is.
    Game game;
};

TEST_F(Life, EachFrameHearsDrawsAndRenders)
{
    host::LaunchSettings wanted = settings(2);
    // The number in front is the frame: the text arrives in the second one, before it is drawn.
    wanted.inputFile = write("input.txt", "2 text hello\n");
    {
        host::Engine engine(wanted);
        EXPECT_EQ(engine.run(game), 0);
    }
    // The inner block has ended the engine, and with it current() must be empty again.
    EXPECT_EQ(host::Engine::current(), nullptr);
    EXPECT_EQ(game.life, "init attributes launch draw render hello draw render end ");
    EXPECT_EQ(game.deltas, (std::vector<float>{0.25f, 0.25f}));
    EXPECT_TRUE(host::files::exists(prefs.path() + "end.txt"));
}

TEST_F(Life, SavesAPictureOfTheLastFrame)
{
    host::LaunchSettings wanted = settings(2);
    wanted.screenshotFile = prefs.path() + "frame.png";
    EXPECT_EQ(host::Engine(wanted).run(game), 0);
    // Two frames and one more painting for the picture make three.
    EXPECT_EQ(countRendered(), 3) << "the last frame isn't rendered once more for its picture";

    const auto picture = host::decodeImage(wanted.screenshotFile);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->width, 32);
    EXPECT_EQ(picture->height, 16);
}

TEST_F(Life, KnowsTheAddressesOfItsServices)
{
    host::LaunchSettings wanted = settings(1);
    wanted.services = {{"shop", "https://shop.example"}};
    host::Engine engine(wanted);
    EXPECT_EQ(engine.run(game), 0);
    // The services are still known after run(), and one that was never named gives an empty
    // string.
    EXPECT_EQ(host::device::setting("shop"), "https://shop.example");
    EXPECT_EQ(host::device::setting("scores"), "");
}

TEST_F(Life, EndsAfterTheFrameThatAskedForIt)
{
    host::Engine engine(settings(100));
    game.whileDrawing = [&] {
        // Asking twice does no more than asking once. The frame is still rendered, and the other
        // 99 never come.
        engine.endMainLoop();
        engine.endMainLoop();
        game.life += "asked ";
    };
    EXPECT_EQ(engine.run(game), 0);
    EXPECT_EQ(game.life, "init attributes launch draw asked render end ");
}

TEST_F(Life, AStoppedLoopDrawsNothingButCanBeClosed)
{
    host::Engine engine(settings(100));
    // The loop stops inside a frame, which is still finished. After that only events are heard, so
    // the close has to get through without a draw.
    game.whileDrawing = [&] {
        engine.stopFrameLoop();
        SDL_Event close = support::sdl::window(SDL_WINDOWEVENT_CLOSE);
        SDL_PushEvent(&close);
    };
    EXPECT_EQ(engine.run(game), 0);
    EXPECT_EQ(game.life, "init attributes launch draw render end ");
}

TEST_F(Life, ClosingTheWindowAsksButTheEndOfTheDesktopDoesNot)
{
    host::Engine engine(settings(100));
    // Or SDL would send SDL_QUIT after every close.
    EXPECT_FALSE(SDL_GetHintBoolean(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, SDL_TRUE));
    // Returning true keeps the game open. It is asked once, for the close in the first frame, and
    // not for the SDL_QUIT in the second.
    engine.setCloseGuard([&] {
        game.life += "asked ";
        return true;
    });
    game.whileDrawing = [&] {
        if (game.deltas.size() == 1) {
            SDL_Event close = support::sdl::window(SDL_WINDOWEVENT_CLOSE);
            SDL_PushEvent(&close);
            return;
        }
        // The release has to wait for the next frame, but the end can't wait.
        for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP, SDL_QUIT}) {
            // The event is filled in as a click for all three, since for SDL_QUIT only the type
            // counts.
            SDL_Event event = support::sdl::button(type, SDL_BUTTON_LEFT, 1, 1);
            SDL_PushEvent(&event);
        }
    };
    EXPECT_EQ(engine.run(game), 0);
    EXPECT_EQ(game.life, "init attributes launch draw render asked draw render end ");
    SDL_FlushEvents(SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP); // or the next test would get the click
}

// As Xlib does when it loses its server.
TEST_F(Life, AnExitInTheMiddleOfAFrameDestroysNothing)
{
    // The child then starts the test program afresh instead of going on as a mere fork, which
    // would lack the threads of its parent.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto exitWhileDrawing = [&] {
        // Handlers run in reverse order, so this one comes after any that the engine adds later.
        // An exit code of 2 would mean that the end got as far as the static objects; 1 means that
        // it stopped before.
        std::atexit([] { std::_Exit(2); }); // runs among the destructors of static objects
        host::Engine engine(settings(100));
        game.whileDrawing = [&] {
            // std::exit() destroys no locals and no fixture, so the child has to remove its folder
            // by itself.
            std::filesystem::remove_all(prefs.path());
            std::exit(1);
        };
        engine.run(game);
    };
    EXPECT_EXIT(exitWhileDrawing(), testing::ExitedWithCode(1), "");
}

TEST_F(Life, WhatCannotStartSaysSo)
{
    support::LogCapture log;
    // Each call makes a new engine for the same game, so life gathers what all the attempts did.
    const auto exitCode = [&](const host::LaunchSettings& wanted) {
        return host::Engine(wanted).run(game);
    };

    host::LaunchSettings badInput = settings(1);
    badInput.inputFile = write("input.txt", "1 key down Finn");
    EXPECT_EQ(exitCode(badInput), 1);
    EXPECT_EQ(log.count("input.txt: line 1: not an event: 1 key down Finn"), 1);
    badInput.inputFile = prefs.path() + "missing.txt";
    EXPECT_EQ(exitCode(badInput), 1);
    EXPECT_EQ(log.count("missing.txt: can't be read"), 1);
    // A folder can be opened like a file, but reading it fails. That has to be told from an empty
    // script.
    badInput.inputFile = ".";
    EXPECT_EQ(exitCode(badInput), 1);
    EXPECT_EQ(log.count(".: can't be read"), 1);

    host::LaunchSettings badFolder = settings(1);
    badFolder.prefsFolder = "/proc/nowhere";
    EXPECT_EQ(exitCode(badFolder), 1);
    EXPECT_EQ(log.count("can't write to the folder /proc/nowhere"), 1);
    badFolder = settings(1);
    badFolder.requiredData = "game/";
    // Folders alone don't count as data: "empty" has some but no file, and "nowhere" doesn't even
    // exist. Both give the same message.
    std::filesystem::create_directories(prefs.path() + "empty/game/levels");
    // The engine changes this when it gets a data folder. It belongs to the whole process, so it
    // is put back below for the tests that follow.
    const std::string root = host::files::assetRoot();
    for (const char* folder : {"nowhere", "empty"}) {
        // Cleared for each folder, so that the size shows one single line for each failure.
        log.lines.clear();
        badFolder.dataFolder = prefs.path() + folder;
        EXPECT_EQ(exitCode(badFolder), 1);
        EXPECT_EQ(log.count("data is missing: there are no files in " + badFolder.dataFolder), 1);
        EXPECT_EQ(log.lines.size(), 1u);
    }
    host::files::setAssetRoot(root);
    // All the failures so far came before the first call to the game.
    EXPECT_EQ(game.life, "");

    game.starts = false;
    EXPECT_EQ(exitCode(settings(1)), 1);
    EXPECT_EQ(log.count("the game did not start"), 1);

    game.starts = true;
    host::LaunchSettings badPicture = settings(1);
    // Here the game runs to its end, and only the picture fails. The exit code still has to tell.
    badPicture.screenshotFile = "/proc/nowhere/frame.png";
    EXPECT_EQ(exitCode(badPicture), 1);
    EXPECT_EQ(log.count("could not write /proc/nowhere/frame.png"), 1);
}

TEST_F(Life, ASecondCopyOnTheSameFolderDoesNotStart)
{
    const support::LogCapture log;
    host::Engine engine(settings(1));
    {
        // The lock is given no path. The engine is made before it, as its constructor sets the
        // writable folder.
        const host::files::FolderLock firstCopy;
        EXPECT_EQ(engine.run(game), 1);
        EXPECT_EQ(log.count("already running"), 1);
        EXPECT_EQ(game.life, "");
    }
    // While the game runs, it holds the lock itself. The same engine can start now, because its
    // first try left nothing behind.
    game.whileDrawing = [] { EXPECT_TRUE(host::files::FolderLock().isHeldByAnother()); };
    EXPECT_EQ(engine.run(game), 0);
}

TEST_F(Life, SignalsEndTheGameInOrder)
{
    for (const int signal : {SIGHUP, SIGTERM, SIGINT}) {
        std::signal(signal, SIG_DFL); // the test itself may have been started with it ignored
        host::Engine engine(settings(100));
        game.life.clear();
        // Raised in both frames. The first signal is noticed after its own frame and lets one more
        // pass, and the second, in that last frame, must not cut it short.
        game.whileDrawing = [signal] { std::raise(signal); };
        EXPECT_EQ(engine.run(game), 0);
        EXPECT_EQ(game.life, "init attributes launch draw render draw render end ") << signal;
    }
}

// The time is left for saving. An alarm ends it.
TEST(QuitSignalsDeathTest, AGameThatHangsIsKilledSomeTimeAfterASecondSignal)
{
    const auto hang = [] {
        // The signals are caught as long as this lives.
        const host::QuitSignals signals;
        std::raise(SIGTERM);
        std::raise(SIGTERM);
        // Much longer than the time that is left. If no alarm came, hang() would return and the
        // death test would fail.
        sleep(60);
    };
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(hang(), testing::KilledBySignal(SIGALRM), "");
}

TEST_F(Life, NamesThePlayersOwnDataFilesAtTheStart)
{
    const support::LogCapture log;
    const support::TemporaryFolder data;
    const support::AssetRoot root(data.path());
    std::filesystem::create_directory(data.path() + "game");
    {
        // This engine only makes the preferences folder the place for writing. The relative path
        // then ends up there and not in the data folder.
        const host::Engine engine(settings(1));
        EXPECT_TRUE(host::files::writeAtomic("game/levels/reef.xml", "mine"));
    }
    const host::Engine engine(settings(1));
    // The constructor reports it, without run(). One line for two engines also shows that the
    // first had nothing to name, as the file came later.
    EXPECT_EQ(log.count("using your own " + prefs.path() + "game/levels/reef.xml"), 1);
}

TEST_F(Life, ClockAndSoundStandStillWhileTheLoopDoes)
{
    using namespace std::chrono_literals;
    host::LaunchSettings wanted = settings(1);
    // Without a step, the delta is measured by the real clock.
    wanted.step = std::nullopt;
    host::Engine engine(wanted);

    // The first measurement has nothing before it to compare with, so it gives 0.
    engine.measureDelta();
    EXPECT_EQ(engine.frameDelta(), 0);
    // On a busy machine, a frame may last so long that it counts for nothing.
    for (int i = 0; i < 100 && engine.frameDelta() == 0; ++i) {
        std::this_thread::sleep_for(20ms);
        engine.measureDelta();
    }
    EXPECT_GE(engine.frameDelta(), 0.02f);

    support::SoundFolder sounds;
    const int waves = engine.audio().play(sounds.add("waves.wav", 1), true, 1);
    engine.stopFrameLoop();
    EXPECT_EQ(engine.audio().state(waves), host::Audio::State::paused);
    std::this_thread::sleep_for(20ms);
    // Starting again also starts the measuring anew. Otherwise the next delta would hold the 20 ms
    // of the stop.
    engine.startFrameLoop();
    EXPECT_EQ(engine.audio().state(waves), host::Audio::State::playing);
    engine.measureDelta();
    EXPECT_EQ(engine.frameDelta(), 0);

    // More than a second is taken for a stall and counts as 0, so the game doesn't leap ahead. The
    // 20 ms above did count.
    std::this_thread::sleep_for(1100ms); // a level loads
    engine.measureDelta();
    EXPECT_EQ(engine.frameDelta(), 0);
}

TEST_F(Life, WithoutAFixedStepFramesKeepTheirBeat)
{
    host::LaunchSettings wanted = settings(7);
    wanted.step = std::nullopt;
    host::Engine engine(wanted);
    std::vector<std::chrono::steady_clock::time_point> drawn;
    game.whileDrawing = [&] {
        // It takes effect from the first frame on, so each later one waits for its turn.
        engine.setFrameInterval(1.0 / 30);
        drawn.push_back(std::chrono::steady_clock::now());
    };

    EXPECT_EQ(engine.run(game), 0);
    // Seven frames have six gaps of a thirtieth of a second. Only five are asked for, 5 * 1000 /
    // 30 = 166 ms, which leaves one as slack.
    EXPECT_GE(drawn.back() - drawn.front(), std::chrono::milliseconds(5 * 1000 / 30));
}

TEST_F(Life, LateFramesArePaintedLessOftenAndCountAsUnseen)
{
    host::LaunchSettings wanted = settings(2000);
    wanted.step = std::nullopt;
    host::Engine engine(wanted);
    // Painting alone takes longer than a frame should, so the engine falls behind for good and has
    // to leave out paintings.
    game.whileRendering = [] { std::this_thread::sleep_for(std::chrono::milliseconds(20)); };
    int seen = 0, unseen = 0;
    game.whileDrawing = [&] { // tells of the frame before
        if (game.deltas.size() == 1)
            return;
        const bool wasSeen = engine.wasFrameSeen();
        const float delta = engine.frameDelta(); // 0 after a stall
        ++(wasSeen ? seen : unseen);
        // Checked in every frame: a frame counts as seen exactly if it was rendered.
        EXPECT_EQ(countRendered(), seen);
        // The delta of a seen frame holds the 20 ms of its painting, unless it was a stall.
        EXPECT_TRUE(!wasSeen || delta == 0 || delta >= 0.02f) << delta;
        if (unseen == 3)
            engine.endMainLoop();
    };

    EXPECT_EQ(engine.run(game), 0);
    EXPECT_EQ(unseen, 3);
    // However late it gets, no more frames may be dropped than are shown.
    EXPECT_GE(seen, unseen);
}

TEST_F(Life, APictureThatStandsStillIsPaintedNoMore)
{
    host::LaunchSettings wanted = settings(100);
    wanted.step = std::nullopt;
    host::Engine engine(wanted);
    game.standsStill = true;
    int painted = 0;
    game.whileDrawing = [&] {
        // By the 60th frame, painting must have ended for some time: fewer than 40 paintings. The
        // exposed window then has to be painted again, though nothing in it has changed. Fewer
        // than 80 after 100 frames show that it stops once more.
        if (game.deltas.size() == 60) {
            EXPECT_FALSE(engine.wasFrameSeen());
            painted = countRendered();
            SDL_Event exposed = support::sdl::window(SDL_WINDOWEVENT_EXPOSED);
            SDL_PushEvent(&exposed);
        }
    };
    EXPECT_EQ(engine.run(game), 0);
    EXPECT_EQ(game.deltas.size(), 100u);
    EXPECT_LT(painted, 40);
    EXPECT_GT(countRendered(), painted);
    EXPECT_LT(countRendered(), 80);
}

TEST_F(Life, AMinimisedWindowIsTheBackground)
{
    host::Engine engine(settings(1));
    // Only launched and not run, so events are handled exactly when send() asks for it.
    ASSERT_TRUE(engine.launch(game));
    game.life.clear();
    const auto send = [&](Uint8 kind) {
        SDL_Event event = support::sdl::window(kind);
        SDL_PushEvent(&event);
        engine.dispatchEvents();
    };
    SDL_Event press = support::sdl::button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 1, 1);
    SDL_PushEvent(&press);          // its release goes to the desktop
    send(SDL_WINDOWEVENT_RESTORED); // as a window that was enlarged is
    send(SDL_WINDOWEVENT_MINIMIZED);
    // The loop stands still in the background, but coming back has to be heard all the same. The
    // first restore gave no "foreground", since the game hadn't been away.
    engine.stopFrameLoop();
    send(SDL_WINDOWEVENT_RESTORED);
    EXPECT_EQ(game.life, "touch lift background foreground ");
}

// A minimised game stands still.
TEST_F(Life, AGameThatStandsStillEndsWithTheDesktop)
{
    host::Engine engine(settings(1));
    ASSERT_TRUE(engine.launch(game));
    // No further frame will come to notice the end, so dispatchEvents() has to do it alone.
    engine.stopFrameLoop();

    SDL_Event quit = {};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
    engine.dispatchEvents();
    EXPECT_TRUE(engine.isEnding()) << "it goes on when the player logs out";
}

TEST(Device, OpensWebAddressesOnly)
{
    support::LogCapture log;
    for (const char* address :
         {"file:///etc/passwd", "-x https://a.example", "mailto:a@b", "", "javascript:alert(1)"})
        EXPECT_FALSE(host::device::openUrl(address));
    EXPECT_EQ(log.count("not a web address"), 5);
}

TEST(Device, HasAResolution)
{
    // At least 1, so it can be divided by.
    EXPECT_GE(host::device::pixelsPerInch(), 1);
}

}
