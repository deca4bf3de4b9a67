/*
 * Supplies the shared life cycle of things that drift around the view: how many to have, where
 * they reappear, and how they fade.
 */
#include "effects/water/Drifter.h"

#include "core/math/Numbers.h"
#include "core/math/RandomNumbers.h"

#include <algorithm>

int Drifter::boundedCount(double wanted)
{
    constexpr int most = 10'000;
    return std::clamp(BGUI::truncateToInt(wanted), 0, most);
}

double Drifter::wrapped(double value, double low, double high)
{
    // Between 0 and 100, -5 becomes 95 and 105 becomes 5, but 250 becomes only 150.
    if (value < low)
        return value + (high - low);
    return value > high ? value - (high - low) : value;
}

void Drifter::start(float shortestLife, float longestLife, bool atAnyAge)
{
    peakOpacity = BGUI::randomFloat(0.7f, 1);
    lifetime = BGUI::randomFloat(shortestLife, longestLife);
    // Mixed ages keep the first generation from fading in and out together.
    age = atAnyAge ? BGUI::randomFloat(0, lifetime) : 0;
}

bool Drifter::fade(float fadeTime)
{
    if (!growOlder())
        return false;
    // The nearer end of life decides: with a lifetime of 2 and a fadeTime of 0.5, ages 0.25 and
    // 1.75 both give half the peak.
    opacity = peakOpacity * std::clamp(std::min(age, lifetime - age) / fadeTime, 0.0f, 1.0f);
    return true;
}
