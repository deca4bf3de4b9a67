#include "core/time/Timer.h"

#include "core/Device.h"
#include "core/time/EggTimer.h"
#include "core/time/EggTimers.h"
#include "core/time/EmitTimer.h"
#include "core/time/FramerateTimer.h"
#include "platform/KMiscTools.h"
#include "support/EndServices.h"
#include "support/LuaState.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>

using BGUI::EggTimer;
using BGUI::EggTimers;
using BGUI::Timer;

namespace {

class TimerTest : public testing::Test {
protected:
    ~TimerTest() override
    {
        BGUI::device = {};
        support::endServices();
    }

    void frame(int milliseconds)
    {
        KMiscTools::incrementMillisecondsBySeconds(milliseconds / 1000.0f);
        Timer::instance().update();
    }

    Timer& timer = (Timer::deleteInstance(), Timer::instance());
};

// Does what its test says when its time is over.
struct Egg : EggTimer {
    explicit Egg(double seconds, std::function<void()> action = [] {}) : action(std::move(action))
    {
        setTimerLength(seconds);
        startTimer();
    }

    void onComplete() override
    {
        ++rings;
        const auto copy = action; // the timer may be gone before the action ends
        copy();
    }

    int rings = 0;
    std::function<void()> action;
};

void step(int times)
{
    for (int i = 0; i < times; ++i)
        EggTimers::instance().update();
}

}

// Play always advances by the same step. How often it does so in a frame is decided elsewhere.
TEST_F(TimerTest, TheGameStepDoesNotFollowTheFrameTime)
{
    for (const int milliseconds : {25, 80}) {
        frame(milliseconds);
        EXPECT_DOUBLE_EQ(Timer::dt, 0.016);
        EXPECT_DOUBLE_EQ(Timer::inversedt, 1 / 0.016);
    }
    EXPECT_DOUBLE_EQ(timer.getRawDeltaT(), 0.08);
    EXPECT_DOUBLE_EQ(timer.getTotalTime(), 0.025 + 0.08);
}

TEST_F(TimerTest, AVeryHeavyLevelGetsOneLongStepInPlaceOfTwo)
{
    BGUI::device.single32Update = true;
    frame(16);
    EXPECT_DOUBLE_EQ(Timer::dt, 2 * 0.016);
}

// Without the limits, a window would jump after a stall.
TEST_F(TimerTest, WindowsMoveByTheFrameTimeWithinLimits)
{
    const std::pair<int, double> cases[] = {{25, 0.025}, {80, 0.04}, {0, 0.001}};
    for (const auto& [milliseconds, seconds] : cases) {
        frame(milliseconds);
        EXPECT_DOUBLE_EQ(timer.getWindowingDeltaT(), seconds);
    }
}

// The frame rate that the game shows has a test below.
TEST_F(TimerTest, TheFrameRateIsMeasuredOverTwoSeconds)
{
    constexpr int framesOfTwoSeconds = 134;
    for (int i = 1; i < framesOfTwoSeconds; ++i)
        frame(15);
    EXPECT_EQ(timer.getFrameRate(), 0) << "it is known too early";
    frame(15);
    EXPECT_NEAR(timer.getFrameRate(), 1 / 0.015, 1e-9);
}

// A switch is a frame that takes two refreshes of the screen after one that took a single one, or the other
// way round.
TEST_F(TimerTest, SwitchesOfTheFrameRateAreCountedOverThe120LastFrames)
{
    frame(15);
    frame(33);
    EXPECT_EQ(timer.countNumberOfFrameRateSwitches(), 1);
    for (int i = 0; i < 119; ++i)
        frame(33);
    EXPECT_EQ(timer.countNumberOfFrameRateSwitches(), 1);
    frame(33);
    EXPECT_EQ(timer.countNumberOfFrameRateSwitches(), 0);
}

TEST_F(TimerTest, TheFrameRateThatIsShownIsThatOfTheLastSecond)
{
    BGUI::FramerateTimer shown;
    for (const int milliseconds : {20, 10}) {
        for (int time = 0; time < 1000; time += milliseconds) {
            frame(milliseconds);
            shown.countFrame();
            shown.update();
        }
        EXPECT_NEAR(shown.getFramerate(), 1000.0 / milliseconds, 1e-9);
    }
}

TEST_F(TimerTest, ScriptsCannotGiveTheGameASpeedThatMakesNoSense)
{
    const support::LuaState state;
    luaL_openlibs(state.get());
    timer.registerScriptFunctions(state.get());
    ASSERT_EQ(luaL_dostring(state.get(), "setSpeed(0.5)"), LUA_OK);
    for (const char* line : {"setSpeed(0)", "setSpeed(-1)", "setSpeed('fast')", "setSpeed()",
                             "setSpeed(math.huge)", "setSpeed(0/0)", "setSpeed({})"}) {
        EXPECT_EQ(luaL_dostring(state.get(), line), LUA_OK) << line;
        EXPECT_EQ(timer.getSpeed(), 0.5) << line;
    }
    ASSERT_EQ(luaL_dostring(state.get(), "return getDeltaT() / getSpeed()"), LUA_OK);
    EXPECT_DOUBLE_EQ(lua_tonumber(state.get(), -1), 0.016);
    frame(16);
    EXPECT_DOUBLE_EQ(Timer::dt, 0.5 * 0.016) << "the game isn't half as fast";
}

// Sound effects know by such a timer when they are over.
TEST_F(TimerTest, AnEggTimerRingsOnceWhenItsTimeIsOver)
{
    frame(16);
    Egg egg(1);
    egg.startTimer(); // a second start changes nothing
    step(62);
    EXPECT_EQ(egg.rings, 0);
    step(1);
    EXPECT_EQ(egg.rings, 1);
    EXPECT_NEAR(egg.getTime(), 63 * 0.016, 1e-9);
    step(100);
    EXPECT_EQ(egg.rings, 1);
}

// A safeguard: only sound effects have such timers, and theirs do none of this.
TEST_F(TimerTest, AnEggTimerMayDoAnythingFromItsOwnRing)
{
    frame(16);
    auto gone = std::make_unique<Egg>(0.01);
    gone->action = [&] { gone.reset(); };

    Egg again(0.01);
    again.action = [&] { again.startTimer(); };

    Egg victim(0.01);
    Egg stopper(0.01, [&] { victim.stopTimer(); });
    victim.stopTimer();
    victim.startTimer(); // now behind the one that stops it

    std::unique_ptr<Egg> made;
    Egg maker(0.01, [&] { made = std::make_unique<Egg>(0.01); });

    step(1);
    EXPECT_EQ(gone, nullptr);
    EXPECT_EQ(again.rings, 1);
    EXPECT_EQ(victim.rings, 0);
    ASSERT_NE(made, nullptr);
    step(1);
    EXPECT_EQ(again.rings, 2);
    EXPECT_EQ(victim.rings, 0);
    EXPECT_EQ(made->rings, 1);
}

TEST_F(TimerTest, EmissionsAddUpToTheRate)
{
    frame(16);
    for (const bool randomize : {false, true}) {
        BGUI::EmitTimer emitter(100);
        emitter.setRandomize(randomize);
        int emissions = 0;
        for (int i = 0; i < 6250; ++i) // 100 seconds
            emissions += emitter.update();
        EXPECT_NEAR(emissions, 100 * 100, randomize ? 300 : 1);
    }

    BGUI::EmitTimer none(0);
    none.randomizeNextEmitTime();
    EXPECT_EQ(none.update(), 0);
}
