/*
 * Moves a speck with small random pushes and sets its opacity from its age and its depth.
 */
#include "effects/particles/SpeedDebris.h"

#include "effects/water/WavePool.h"

void SpeedDebris::update(const WavePool& pool)
{
    constexpr float fadeInTime = 0.05f;
    constexpr float fadeOutTime = 0.24f;
    constexpr double fadeDepth = 100;

    if (!growOlder())
        return;

    vel += randomPush(100);
    move();

    // With a lifetime of 1, an age of 0.88 leaves 0.12 / 0.24, or half.
    const float fade =
        age < fadeInTime ? age / fadeInTime : std::min((lifetime - age) / fadeOutTime, 1.0f);
    // At 25 units below the water level this is 0.25; at or above the level it is 0.
    const double depthFactor = std::clamp((pos.y - pool.getWaterLevel()) / fadeDepth, 0.0, 1.0);
    opacity = fade * static_cast<float>(depthFactor) * peakOpacity;
}
