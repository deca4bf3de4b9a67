/*
 * Converts game steps into whole emissions and carries the unused time over.
 */
#include "core/time/EmitTimer.h"

#include "core/math/Numbers.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"

namespace BGUI {

void EmitTimer::randomizeNextEmitTime()
{
    carry = rate > 0 ? randomDouble(0, 1 / rate) : 0;
}

int EmitTimer::update()
{
    if (!(rate > 0))
        return 0;

    const double time = carry + Timer::dt * (randomize ? randomDouble(0.2, 1.8) : 1);
    // At a rate of 100 and a step of 0.016, 1.6 gives one emission and carries 0.006 s.
    const int emissions = roundDownToInt(time * rate);
    carry = time - emissions / rate;
    return emissions;
}

}
