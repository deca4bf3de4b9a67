/*
 * Turns the distance between a sound and its listener into a volume. Both placement functions
 * share one linear fade and differ in its range: the loud one stays at full volume farther out and
 * falls silent later. The normalizeVolume overloads stand apart and clamp a volume they are given.
 */
#include "core/SoundPlacement.h"

#include "core/math/Geometry.h"

#include <algorithm>

namespace BGUI {

namespace {

// The volume falls in a straight line between the two limits: with 50 and 600, a distance of 325
// gives 1 - 275 / 550 = 0.5. The division is reached only if silentFrom is greater than fullUntil,
// so equal limits can't divide by zero.
float volumeAt(double distance, double fullUntil, double silentFrom)
{
    if (distance < fullUntil)
        return 1;
    if (distance < silentFrom)
        return 1 - static_cast<float>((distance - fullUntil) / (silentFrom - fullUntil));
    return 0;
}

}

void getVolumeAndPan(const Vector2d& p, const Vector2d& q, float& volume, float& pan)
{
    volume = volumeAt(distanceBetweenPoints(p, q), 50, 600);
    pan = 0;
}

void getVolumeAndPanLoud(const Vector2d& p, const Vector2d& q, float& volume, float& pan)
{
    // At a distance of 325 this gives 1 - 125 / 600, about 0.79, where the normal range gives 0.5.
    volume = volumeAt(distanceBetweenPoints(p, q), 200, 800);
    pan = 0;
}

double normalizeVolume(double v)
{
    return std::clamp(v, 0.0, 1.0);
}
float normalizeVolume(float v)
{
    return std::clamp(v, 0.0f, 1.0f);
}

}
