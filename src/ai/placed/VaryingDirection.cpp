/*
 * Draws a random direction and, if changes are enabled, counts down a random period until the next
 * draw.
 */
#include "ai/placed/VaryingDirection.h"

#include "core/math/Angles.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"

void VaryingDirection::chooseDirection()
{
    // A base of 90 with a variation of 20 gives a direction between 70 and 110.
    direction = BGUI::wrapAngle(baseDirection +
                                BGUI::randomDouble(-directionVariation, directionVariation));
    if (changesDirection())
        timeToDirectionChange =
            BGUI::randomDouble(changeDirectionMinPeriod, changeDirectionMaxPeriod);
}

void VaryingDirection::updateDirection()
{
    if (!changesDirection())
        return;

    timeToDirectionChange -= BGUI::Timer::dt;
    if (timeToDirectionChange <= 0)
        chooseDirection();
}
