#include "effects/water/Drifter.h"

#include "core/math/Numbers.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"

int Drifter::boundedCount(double wanted)
{
    constexpr int most = 10'000;
    return std::clamp(BGUI::truncateToInt(wanted), 0, most);
}

double Drifter::wrapped(double value, double low, double high)
{
    if (value < low)
        return value + (high - low);
    return value > high ? value - (high - low) : value;
}

void Drifter::restart(float shortestLife, float longestLife, bool atAnyAge)
{
    alphaMaximum = BGUI::randomFloat(0.7f, 1);
    lifetime = BGUI::randomFloat(shortestLife, longestLife);
    age = atAnyAge ? BGUI::randomFloat(0, lifetime) : 0;
    dead = false;
}

bool Drifter::growOlder(float fadeTime)
{
    age += BGUI::Timer::fdt;
    dead = age > lifetime;
    alpha = alphaMaximum * std::clamp(std::min(age, lifetime - age) / fadeTime, 0.0f, 1.0f);
    return !dead;
}
