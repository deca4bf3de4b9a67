/*
 * Counts down the running rumbles by the frame time and adds up those that remain.
 */
#include "gui/input/RumbleTracker.h"

#include "core/time/Timer.h"

#include <algorithm>

namespace BGUI {

void RumbleTracker::addRumble(double strength, double seconds)
{
    rumbles.push_back({std::clamp(strength, 0.0, 1.0), seconds});
}

double RumbleTracker::update()
{
    for (Rumble& rumble : rumbles)
        rumble.timeLeft -= Timer::dt;
    std::erase_if(rumbles, [](const Rumble& rumble) { return rumble.timeLeft < 0; });

    double sum = 0;
    for (const Rumble& rumble : rumbles)
        sum += rumble.strength;
    // Strengths of 0.7 and 0.6 together give 1, not 1.3.
    return std::min(sum, 1.0);
}

}
