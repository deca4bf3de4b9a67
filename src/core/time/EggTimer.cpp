/*
 * Runs a countdown that the shared timer list steps; it joins the list on start and leaves it on
 * stop, completion or destruction.
 */
#include "core/time/EggTimer.h"

#include "core/time/EggTimers.h"

namespace BGUI {

EggTimer::~EggTimer()
{
    stopTimer();
}

void EggTimer::setTimerLength(double seconds)
{
    length = seconds;
    elapsed = 0;
}

void EggTimer::startTimer()
{
    EggTimers::instance().addTimer(this);
}

void EggTimer::stopTimer()
{
    // existing() may return null, and then there is no list to leave.
    if (EggTimers* timers = EggTimers::existing())
        timers->removeTimer(this);
}

bool EggTimer::update(double step)
{
    elapsed += step;
    if (elapsed < length)
        return false;

    stopTimer(); // before the callback, which may restart or destroy the timer
    onComplete();
    return true;
}

}
