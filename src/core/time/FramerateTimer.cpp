/*
 * Averages the counted frames over at least one second of raw time, then starts afresh.
 */
#include "core/time/FramerateTimer.h"

#include "core/time/Timer.h"

namespace BGUI {

void FramerateTimer::update()
{
    time += Timer::instance().getRawDeltaT();
    if (time < 1)
        return;

    framerate = frames / time;
    frames = 0;
    time = 0;
}

}
