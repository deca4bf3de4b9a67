/*
 * Creates the travelling pushes that keep a pool in motion and advances them. spreadOver lays out
 * two sets, a dense slow one and a sparse fast one; update moves a maker and swings its strength,
 * while the owner applies the push and brings the maker back at the pool's end.
 */
#include "effects/water/WaveMaker.h"

#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"

#include <algorithm>

using BGUI::randomDouble;

std::vector<WaveMaker> WaveMaker::spreadOver(double left, double right, double waveSize)
{
    std::vector<WaveMaker> makers;
    const auto add = [&](double x, double speed, double weakest, double strongest) {
        // The names follow the signed value: with a waveSize of 1, limits of 0.2 and 0.5 give high
        // = -0.2 and low = -0.5.
        const double high = -weakest * waveSize;
        const double low = -strongest * waveSize;
        makers.push_back({.x = x,
                          .speed = speed,
                          .strength = randomDouble(low, high),
                          .strengthHigh = high,
                          .strengthLow = low,
                          .maxStrengthRate = randomDouble(1, 1.5),
                          .falling = BGUI::randomBool()});
    };

    for (double x = left; x < right; x += randomDouble(200, 210)) {
        const double weakest = randomDouble(0.1, 0.25);
        add(x, 300, weakest, randomDouble(0.3, 0.7));
    }
    for (double x = left; x < right; x += 1000) {
        const double weakest = randomDouble(0.4, 0.5);
        add(x, 522, weakest, randomDouble(0.6, 0.7));
    }
    return makers;
}

void WaveMaker::update()
{
    const double dt = BGUI::Timer::dt;
    x += speed * dt;

    // The direction turns only beyond a limit, and the rate then needs up to about 0.15 seconds to
    // reach zero, so the strength overshoots a little.
    if (strength < strengthLow)
        falling = false;
    else if (strength > strengthHigh)
        falling = true;

    const double acceleration = (falling ? -1 : 1) * randomDouble(10, 12);
    strengthRate = std::clamp(strengthRate + acceleration * dt, -maxStrengthRate, maxStrengthRate);
    strength += strengthRate * dt;
}
