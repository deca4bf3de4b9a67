#pragma once

#include "core/Singleton.h"

#include <bitset>
#include <cstdint>

struct lua_State;

namespace BGUI {

// The frame clock. Whatever simulates the game advances by the fixed step `dt`; measured time is
// for widgets, animations and the frame-rate figures only. The window manager updates it.
class Timer : public Singleton<Timer> {
public:
    static inline double dt = 0.01;       // seconds
    static inline double inversedt = 100; // 1 / dt
    static inline float fdt = 0.01f;      // dt for code that computes in floats

    void update();

    double getDeltaT() const; // the current step; dt takes this value at the next update
    double getSpeed() const { return speed; }
    void setSpeed(double factor); // ignores a speed that is not finite or is below 1e-8

    // Measured times in seconds.
    double getRawDeltaT() const { return rawDeltaT; }
    double getOriginalDeltaT() const { return windowingDeltaT; }
    double getWindowingDeltaT() const { return windowingDeltaT; } // between 0.001 and 0.04
    double getTotalTime() const { return totalTime; }             // since the clock was made
    std::uint64_t getLastValue() const { return lastValue; }      // ms

    double getFrameRate() const { return frameRate; }
    int countNumberOfFrameRateSwitches() const { return static_cast<int>(switchHistory.count()); }
    void updateFrameRate();
    void trackDeltaT(long) {}
    static bool shouldSwitchToLowFrameRate() { return false; }
    static bool isAprox16ms(double seconds) { return seconds >= 0.015 && seconds <= 0.018; }
    static bool isAprox32ms(double seconds) { return seconds >= 0.024 && seconds <= 0.049; }

    void registerScriptFunctions(lua_State* state);
    int luaGetDeltaT(lua_State* state);
    int luaGetSpeed(lua_State* state);
    int luaSetSpeed(lua_State* state);

private:
    friend class Singleton<Timer>;
    Timer();
    ~Timer() = default;

    double speed = 1;
    double rawDeltaT = 0;
    double windowingDeltaT = 0;
    double totalTime = 0;
    std::uint64_t lastValue; // of the platform's clock, ms

    double frameRate = 0; // of the last full measuring window
    double frameRateTime = 0;
    int frameRateFrames = 0;

    // For each of the last updates, whether the frame time jumped between one and two screen
    // refreshes.
    std::bitset<120> switchHistory;
};

}
