#pragma once

#include "core/time/Timer.h"

// The step of one key that moves something. It grows while the key is pressed in quick succession.
class Nudge {
public:
    void update() { sinceLast += BGUI::Timer::dt; }

    // Counts a press and returns how far it moves.
    double press(bool fine)
    {
        const int repeatsBefore = sinceLast < repeatSeconds ? repeats : -1;
        repeats = repeatsBefore + 1;
        sinceLast = 0;
        if (repeatsBefore < 15)
            return fine ? 0.01 : 1;
        if (repeatsBefore < 30)
            return fine ? 0.05 : 5;
        return fine ? 0.3 : 25;
    }

private:
    static constexpr double repeatSeconds = 0.2;

    int repeats = 0;
    double sinceLast = repeatSeconds;
};
