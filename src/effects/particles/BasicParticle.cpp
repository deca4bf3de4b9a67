/*
 * Holds the steps that kinds of particle share: changing level coordinates, turning, and random
 * pushes.
 */
#include "effects/particles/BasicParticle.h"

#include "core/math/RandomNumbers.h"
#include "world/MultiLevel.h"

void BasicParticle::convertOldToCurrentLevel(const MultiLevel& levels)
{
    pos = levels.oldToCurrentLevelPoint(pos);
    vel = levels.oldToCurrentLevelVel(vel);
    size = static_cast<float>(levels.oldToCurrentLevelDistance(size));
}

void BasicParticle::turn(float degreesPerSecond)
{
    angle += degreesPerSecond * BGUI::Timer::fdt;
    // One correction is enough while a step turns by less than a full circle.
    if (angle < -180)
        angle += 360;
    else if (angle > 180)
        angle -= 360;
}

BGUI::Vector2d randomPush(double strength)
{
    // A strength of 100 and a step of 0.02 seconds change each axis by at most 2.
    const double most = strength * BGUI::Timer::dt;
    return {BGUI::randomDouble(-most, most), BGUI::randomDouble(-most, most)};
}
