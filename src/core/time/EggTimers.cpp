#include "core/time/EggTimers.h"

#include "core/time/EggTimer.h"
#include "core/time/Timer.h"

#include <algorithm>

namespace BGUI {

void EggTimers::addTimer(EggTimer* timer)
{
    if (std::find(timers.begin(), timers.end(), timer) == timers.end())
        timers.push_back(timer);
}

void EggTimers::removeTimer(EggTimer* timer)
{
    std::replace(timers.begin(), timers.end(), timer, static_cast<EggTimer*>(nullptr));
}

void EggTimers::update()
{
    // Timers that are started during this loop wait for the next update. Otherwise a short timer
    // that restarts itself would loop for ever.
    const std::size_t count = timers.size();
    for (std::size_t i = 0; i < count; ++i) {
        if (timers[i])
            timers[i]->update(Timer::dt);
    }
    std::erase(timers, nullptr);
}

}
