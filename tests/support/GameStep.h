#pragma once

#include "core/time/Timer.h"

namespace support {

// The game advances by steps of this many seconds while it lives.
class GameStep {
public:
    explicit GameStep(double seconds) { set(seconds); }
    ~GameStep() { set(previous); }

    GameStep(const GameStep&) = delete;
    GameStep& operator=(const GameStep&) = delete;

private:
    static void set(double seconds)
    {
        BGUI::Timer::dt = seconds;
        BGUI::Timer::inversedt = 1 / seconds;
        BGUI::Timer::fdt = static_cast<float>(seconds);
    }

    const double previous = BGUI::Timer::dt;
};

}
