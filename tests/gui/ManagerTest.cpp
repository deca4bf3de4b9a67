/*
 * Puts a game that only keeps a log above the manager, and checks what is called, in which order,
 * and what is drawn. The game registers itself and its parts as the global services, and each
 * notable call adds a word to one string, to which the test's window writes too. The fixture
 * empties that string after the set-up, and the tests take out what has gathered since. The speed
 * of the device is global as well and is reset after each test. The last two tests start the game
 * without the fixture.
 */
#include "gui/Manager.h"

#include "core/Device.h"
#include "gui/GameServices.h"
#include "gui/SlowDeviceTracker.h"
#include "gui/Tessel.h"
#include "gui/Window.h"
#include "host/Files.h"
#include "platform/KEvent.h"
#include "profile/Achievements.h"
#include "support/LogCapture.h"
#include "support/Toolkit.h"

#include <SDL_video.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <utility>

using BGUI::DEvent;
using BGUI::Manager;

namespace {

// The game above the toolkit: plays every role, and writes down when it is called.
struct Game : BGUI::Lifecycle, BGUI::FrameSteps, BGUI::RunningPlay, Achievements {
    Game()
    {
        // The services are plain pointers to this object and its members, so it has to stay in
        // place while they are set. The destructor takes them back.
        BGUI::gameServices = {this, this, &particles, &console, this};
        Achievements::service = this;
    }
    ~Game()
    {
        BGUI::gameServices = {};
        Achievements::service = nullptr;
    }

    // False unless a test sets it, which makes the start of the game fail.
    bool startUp() override { return canRun; }
    void managerCreated(Manager&) override { log += "created "; }
    void loadingFinished() override {}
    void managerEnds() override { log += "ends "; }
    void shutDown() override
    {
        // Remembers whether the shutdown had already been announced when this call came.
        ended = BGUI::Shutdown::hasBegun;
        support::endServices();
    }

    void updateAds() override { log += "ads "; }
    void updateCheats() override { log += "cheats "; }
    void updateProgress() override { log += "progress "; }
    void updateMusic() override { log += "music "; }
    int getScreenPreview() const override { return preview; }
    void gameEvent(DEvent&) override { log += "gameEvent "; }

    void pausePlay() override { log += "pause "; }
    bool isPlayPaused() const override { return false; }
    void deviceSpeedChanged() override { log += "speed "; }

    void update() override { log += "achievements "; }
    bool getOverlayActive() const override { return false; }
    void addTotalEaten(int) override {}
    int getTotalEaten() const override { return 0; }
    void calculateAndReportAll() override {}

    struct Particles : BGUI::ScreenParticles {
        explicit Particles(std::string& log) : log(log) {}
        void update() override { log += "particles "; }
        void draw() override { log += "particles "; }
        ParticleEngine* getParticleEngine() override { return nullptr; }
        ParticleEngine* getAdditiveParticleEngine() override { return nullptr; }
        std::string& log;
    };

    struct Console : BGUI::Console {
        explicit Console(std::string& log) : log(log) {}
        void update() override { log += "console "; }
        void draw() override { log += "console "; }
        bool getConsolePromptOpen() const override { return open; }
        void setConsolePromptOpen(bool newOpen) override { open = newOpen; }
        void messageCallback(DEvent&) override { log += "consoleEvent "; }
        std::string& log;
        bool open = false;
    };

    // The particles, the console and the screen hold references to this string, so their entries
    // stand in the true order of the calls.
    std::string log;
    Particles particles{log};
    Console console{log};
    int preview = 0;
    bool canRun = false;
    bool ended = false;
};

struct Screen : BGUI::Window {
    // Always active, so that it hears keys and text without being clicked first.
    explicit Screen(std::string& log) : log(log) { setAlwaysActive(true); }
    void updateSelf() override
    {
        Window::updateSelf();
        // Updating and drawing leave the same word. The tests tell them apart by taking the log in
        // between.
        log += "windows ";
    }
    void draw() override
    {
        log += "windows ";
        Window::draw();
    }
    void messageMouseMove(int, int, int, bool) override { log += "pointer "; }
    void messageCallback(DEvent&) override { log += "windowEvent "; }

    std::string& log;
};

struct ManagerTest : testing::Test {
    ManagerTest()
    {
        screen.setPixSize(1024, 768);
        toolkit.root().addWindow(&screen);
        toolkit.step();
        // The step above has already written entries, which no test should see.
        game.log.clear();
    }
    // These flags are global, and a slow device would change the number of updates in the next
    // test.
    ~ManagerTest() override { BGUI::device = {}; }

    // Leaves an empty log behind, so each check sees only the calls since the one before.
    std::string logged() { return std::exchange(game.log, {}); }

    // The game comes first and goes last, so the toolkit has its services from start to end. The
    // screen goes before both.
    Game game;
    support::Toolkit toolkit;
    Screen screen{game.log};
};

}

// The windows act on what the steps before them have found out, and the console is drawn last, so that no
// window hides it.
TEST_F(ManagerTest, TheStepsOfAFrameKeepTheirOrder)
{
    // The event is delivered at once, so its two entries stand before those of the update that
    // follows.
    toolkit.hover(10, 10);
    EXPECT_EQ(logged(),
              "windowEvent gameEvent achievements ads cheats progress particles pointer windows "
              "console music ");
    toolkit.draw();
    EXPECT_EQ(logged(), "windows particles console ");
}

TEST_F(ManagerTest, AnOpenConsoleTakesTheEventsAndTheGameHearsThemAll)
{
    // No step follows, so the log holds nothing but the delivery of the event.
    toolkit.input().text("a");
    EXPECT_EQ(logged(), "windowEvent gameEvent ");
    toolkit.manager().setConsolePromptOpen(true);
    toolkit.input().text("a");
    EXPECT_EQ(logged(), "consoleEvent gameEvent ");
}

TEST_F(ManagerTest, AGameThatEndsHearsNoEvents)
{
    toolkit.manager().exit();
    toolkit.input().text("a");
    EXPECT_EQ(logged(), "");
}

// No platform of the game sends such a request.
TEST_F(ManagerTest, APauseRequestPausesThePlayThatIsSeen)
{
    KEvent request{.type = eventPauseRequest};
    screen.setName("gamewindow");
    toolkit.manager().initRun();
    BGUI::managerCallbackFuncTSL(&request);
    // The event is also passed on and leaves entries of its own, so only the beginning is
    // compared.
    EXPECT_TRUE(logged().starts_with("pause ")) << "it isn't paused";
    screen.setVisible(false);
    BGUI::managerCallbackFuncTSL(&request);
    EXPECT_FALSE(logged().starts_with("pause ")) << "it is paused while it is hidden";
}

TEST_F(ManagerTest, TabAndOneShowTheFramerateInRed)
{
    const auto isShown = [&] {
        toolkit.step();
        toolkit.draw();
        // Looks along one line near the lower right corner. Nothing else there has any red, so a
        // single such pixel is enough.
        for (int x = 900; x < 1014; ++x)
            if (toolkit.headless.pixel(x, 750)[0] > 0)
                return true;
        return false;
    };
    toolkit.key(host::Key::digit1);
    EXPECT_FALSE(isShown());
    // Tab stays down for both presses of the digit, the first of which shows the number and the
    // second hides it.
    toolkit.input().key(host::Key::tab, true);
    toolkit.key(host::Key::digit1);
    EXPECT_TRUE(isShown());
    toolkit.key(host::Key::digit1);
    EXPECT_FALSE(isShown());
    toolkit.input().key(host::Key::tab, false);
}

// The play screen hears nothing while it fades in. After that, it looks here for thumbs put down early.
TEST_F(ManagerTest, KeepsTheLastTenTouchesThatBeganOrEnded)
{
    // Six touches begin and end, which makes 12 entries, as moves aren't kept. The two of touch 0
    // drop out, so the list starts with the beginning of touch 1 and ends with the end of touch 5.
    for (int i = 0; i < 6; ++i) {
        toolkit.press(i, 0);
        toolkit.drag(i, 5);
        toolkit.release(i, 7);
    }
    const auto& touches = toolkit.manager().recentTouchEvents;
    ASSERT_EQ(touches.size(), 10u);
    EXPECT_EQ(touches.front().event.touchX, 1);
    EXPECT_EQ(touches.front().event.touchPhase, DEvent::touchBegan);
    EXPECT_EQ(touches.back().event.touchY, 7);
    EXPECT_GE(touches.back().time, touches.front().time);
}

// A window asks in each update for a colour behind all windows.
TEST_F(ManagerTest, TheColourBehindAllWindowsLastsForOneUpdate)
{
    toolkit.manager().setFillBack(1, 0, 0);
    toolkit.draw();
    EXPECT_EQ(toolkit.headless.pixel(5, 5), (support::Pixel{255, 0, 0, 255})) << "it isn't red";
    toolkit.step();
    toolkit.draw();
    EXPECT_EQ(toolkit.headless.pixel(5, 5), (support::Pixel{0, 0, 0, 255})) << "it stays";
}

// As the main menu does on a screen that is wider than its picture.
TEST_F(ManagerTest, AWindowMayCoverTheRestOfTheScreen)
{
    screen.setPixSize(100, 768);
    screen.setFillOutside(true);
    toolkit.step();
    toolkit.manager().setFillBack(1, 1, 1);
    toolkit.draw();
    // The window covers the columns 0 to 99 and draws nothing itself, so the white shows through.
    // Column 100 is the first outside and has to be black.
    EXPECT_EQ(toolkit.headless.pixel(99, 99)[0], 255);
    EXPECT_EQ(toolkit.headless.pixel(100, 99)[0], 0);
}

// Developers see with it how much of the game fits on the screen of another device.
TEST_F(ManagerTest, PreviewDarkensWhatLiesOutsideOfTheOtherScreen)
{
    constexpr int none = 0, black = 2, unknown = 9; // the modes
    for (const auto& [mode, expected] :
         {std::pair{none, 255}, {black, 0}, {unknown, 255 / 4}, {-1, 255 / 4}}) {
        game.preview = mode;
        toolkit.manager().setFillBack(1, 1, 1);
        toolkit.draw();
        // A quarter of 255 is 63.75 but 63 in whole numbers, so the drawn value may differ by one.
        EXPECT_NEAR(toolkit.headless.pixel(50, 384)[0], expected, 1) << mode;
        EXPECT_EQ(toolkit.headless.pixel(512, 384)[0], 255) << mode;
    }
}

// A frame should take some 17 milliseconds. A device that takes clearly longer on average counts as slow, and
// gets fewer effects and frames. Play never reaches the third level, as it expects longer frames by then.
TEST_F(ManagerTest, SlowFramesRaiseOneLevelAfterTheOther)
{
    // Lets frames pass until shortly after the level is reached, at most 1000.
    const auto frames = [](double seconds, const bool& level) {
        int framesAfter = 0;
        for (int i = 0; i < 1000 && framesAfter < 10; ++i) {
            // Moves the game's clock by hand, so the test doesn't wait.
            KMiscTools::incrementMillisecondsBySeconds(static_cast<float>(seconds));
            BGUI::SlowDeviceTracker::instance().update();
            // The level is a reference to the global flag, so a change by the update above is seen
            // at once. The ten frames after it would reveal a next level that follows too soon.
            if (level)
                ++framesAfter;
        }
    };

    frames(0.018, BGUI::device.slowDevice);
    frames(0.150, BGUI::device.slowDevice); // stalls count for nothing
    EXPECT_FALSE(BGUI::device.slowDevice);

    // The same 30 milliseconds raise the first level here and the second one further down, each in
    // a run of its own.
    frames(0.030, BGUI::device.slowDevice);
    EXPECT_TRUE(BGUI::device.slowDevice);
    EXPECT_FALSE(BGUI::device.reallySlowDevice);
    Options& options = Options::instance();
    options.activateEffectsSinglePlayer();
    EXPECT_FALSE(options.getEffectLotsOfDebris() || options.getEffectLotsOfLightRays() ||
                 options.getEffectFrequentAnimationUpdate())
        << "a slow device keeps an effect that it should drop";
    // The change of level was announced once, and not again with each slow frame.
    EXPECT_EQ(logged(), "speed ");
    frames(0.030, BGUI::device.reallySlowDevice);
    EXPECT_TRUE(BGUI::device.reallySlowDevice);
    // Even 1000 frames of 30 milliseconds don't reach the third level. Frames of 90 do, and are
    // still short enough not to be taken for stalls like those of 150.
    frames(0.030, BGUI::device.reallyReallySlowDevice);
    EXPECT_FALSE(BGUI::device.reallyReallySlowDevice) << "it would slow play down";
    frames(0.090, BGUI::device.reallyReallySlowDevice);
    EXPECT_TRUE(BGUI::device.reallyReallySlowDevice);
}

TEST_F(ManagerTest, OnlyFramesThatWereSeenTellHowSlowTheDeviceIs)
{
    const auto pairs = [](float unseen, float seen) {
        for (int i = 0; i < 500; ++i) {
            KMiscTools::incrementMillisecondsBySeconds(unseen);
            BGUI::SlowDeviceTracker::instance().skipFrame();
            KMiscTools::incrementMillisecondsBySeconds(seen);
            BGUI::SlowDeviceTracker::instance().update();
        }
    };
    // Both frames together average 34 milliseconds, which would be slow, but only the 18 of the
    // seen one count.
    pairs(0.050f, 0.018f);
    EXPECT_FALSE(BGUI::device.slowDevice);
    // Here the average of 18 would pass as fast, but the seen frames take 30.
    pairs(0.006f, 0.030f);
    EXPECT_TRUE(BGUI::device.slowDevice);
}

// So that the game is as fast with half as many frames.
TEST_F(ManagerTest, ASlowDeviceRunsTwoUpdatesAFrameUnlessItTakesLongSteps)
{
    const auto updates = [&] {
        game.log.clear();
        tesselUpdate();
        // The word has this letter twice and no other entry of an update has it, so the counts are
        // compared with that of a normal frame and not with 1.
        return std::ranges::count(game.log, 'w'); // of "windows"
    };
    const auto single = updates();
    BGUI::device.slowDevice = true;
    EXPECT_EQ(updates(), 2 * single);
    BGUI::device.single32Update = true;
    EXPECT_EQ(updates(), single);
    BGUI::device.single32Update = false;
    // The first level is still set, but with the second one a frame is back to a single update.
    BGUI::device.reallySlowDevice = true;
    EXPECT_EQ(updates(), single);
}

TEST_F(ManagerTest, TheScreenMayDimSomeTimeAfterTheLastTilt)
{
    // 60 seconds divided by 3750 make 16 milliseconds an update.
    const int minute = 3750; // in updates
    Options::instance().setControlMethod(Options::accelerometer);
    toolkit.step(2 * minute);
    EXPECT_FALSE(SDL_IsScreenSaverEnabled()) << "it dims while the player tilts";
    Options::instance().setControlMethod(Options::touch);
    // The delay runs from the last update with tilt control, and a quarter of a minute is too
    // short for it. Another two minutes are enough.
    toolkit.step(minute / 4);
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
    toolkit.step(2 * minute);
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
}

TEST(Tessel, StartsAndEndsTheGameAboveIt)
{
    // The start needs an engine. The next test shows that it fails without one.
    support::HeadlessEngine::kept();
    Game game;
    // The game refuses to run at first, and the start has to report that with null. The same call
    // works once the game agrees.
    EXPECT_EQ(tesselInit(""), nullptr);
    game.canRun = true;
    KWindow* window = tesselInit("");
    ASSERT_NE(window, nullptr);
    EXPECT_EQ(window, Manager::instance().getWindow());
    tesselFinish();
    // True only if the game was shut down and the flag had been set before that.
    EXPECT_TRUE(game.ended);
    // The flag is global and would otherwise stay set for the tests that follow.
    BGUI::Shutdown::hasBegun = false;
}

TEST(Tessel, AWindowThatCannotBeOpenedFailsTheStart)
{
    const support::TemporaryFolder prefs;
    const support::LogCapture log;
    // Takes away the engine that other tests share, so that no window can be opened.
    support::HeadlessEngine::closeKept();
    host::files::setWritableFolder(prefs.path());
    EXPECT_EQ(tesselInit(""), nullptr) << "there is no engine";
    EXPECT_EQ(log.count("no window could be opened"), 1);
    // There is no game here whose shutdown would end the services, so the test does it.
    support::endServices();
}
