/*
 * Measures the real time between updates and, separately, publishes the fixed step for game code.
 * Each update clamps the measured time for windowing, records jumps in it and feeds the frame
 * rate, then derives the step from the speed and the device flags.
 */
#include "core/time/Timer.h"

#include "core/Device.h"
#include "core/ScriptBinding.h"
#include "platform/KMiscTools.h"

#include <algorithm>
#include <cmath>

namespace BGUI {

Timer::Timer() : lastValue(KMiscTools::getMilliseconds()) {}

void Timer::update()
{
    const std::uint64_t now = KMiscTools::getMilliseconds();
    rawDeltaT = static_cast<double>(now - lastValue) / 1000;
    lastValue = now;
    totalTime += rawDeltaT;

    const double previous = windowingDeltaT;
    // A stall of 3 s counts as 0.04 s here but stays whole in the raw time.
    windowingDeltaT = std::clamp(rawDeltaT, 0.001, 0.04);

    switchHistory <<= 1;
    switchHistory[0] = (isAprox16ms(previous) && isAprox32ms(windowingDeltaT)) ||
                       (isAprox32ms(previous) && isAprox16ms(windowingDeltaT));
    updateFrameRate();

    // A speed set since the last update takes effect here, so dt stays constant between updates.
    dt = getDeltaT();
    inversedt = 1 / dt;
    fdt = static_cast<float>(dt);
}

void Timer::updateFrameRate()
{
    constexpr double measuringSeconds = 2;

    ++frameRateFrames;
    frameRateTime += windowingDeltaT;
    if (frameRateTime <= measuringSeconds)
        return;

    frameRate = frameRateFrames / frameRateTime;
    frameRateFrames = 0;
    frameRateTime = 0;
}

double Timer::getDeltaT() const
{
    return speed * (device.reallySlowDevice || device.single32Update ? 0.032 : 0.016);
}

void Timer::setSpeed(double factor)
{
    // The lower limit keeps the step above zero, as update() divides by it.
    if (std::isfinite(factor) && factor >= 1e-8)
        speed = factor;
}

void Timer::registerScriptFunctions(lua_State* state)
{
    bind(state, *this, &Timer::luaGetDeltaT, "getDeltaT");
    bind(state, *this, &Timer::luaGetSpeed, "getSpeed");
    bind(state, *this, &Timer::luaSetSpeed, "setSpeed");
}

int Timer::luaGetDeltaT(lua_State* state)
{
    lua_pushnumber(state, getDeltaT());
    return 1;
}

int Timer::luaGetSpeed(lua_State* state)
{
    lua_pushnumber(state, speed);
    return 1;
}

int Timer::luaSetSpeed(lua_State* state)
{
    setSpeed(lua_tonumber(state, 1));
    return 0;
}

}
