/*
 * Moves a creature up and down and tilts it to and fro with two independent swings, which update
 * advances and the getters read.
 */
#include "play/hud/Rocking.h"

#include "core/math/Angles.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"

#include <algorithm>

using BGUI::randomDouble;

Rocking::Rocking()
    : vertical{randomDouble(-VERT_TO_POS, VERT_TO_POS),
               BGUI::randomBool() ? VERT_ACCEL : -VERT_ACCEL},
      tilt{randomDouble(-ROTATE_TO_ANGLE, ROTATE_TO_ANGLE), ROTATE_ACCEL}
{}

// An uneven pace keeps neighbours from rocking in step.
void Rocking::update()
{
    const double seconds = randomDouble(0.9, 1.1) * BGUI::Timer::dt;
    vertical.advance(seconds, VERT_TO_POS, VERT_MAX_SPEED);
    tilt.advance(seconds, ROTATE_TO_ANGLE, ROTATE_MAX_SPEED);
}

double Rocking::getAngle() const
{
    // The swing also runs through negative angles: -2 comes out as 358.
    return BGUI::wrapAngle(tilt.value);
}

void Rocking::Swing::advance(double seconds, double limit, double maxSpeed)
{
    speed = std::clamp(speed + accel * seconds, -maxSpeed, maxSpeed);
    value += speed * seconds;
    // Past the limit the push turns back towards zero, but the speed first has to wear off. The
    // bobbing, at speed 5 and acceleration 5, thus runs about 2.5 pixels beyond 3.
    if (std::abs(value) > limit)
        accel = std::copysign(accel, -value);
}
