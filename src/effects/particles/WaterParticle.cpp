/*
 * Moves a drop or fleck of foam, which flies under gravity until it meets the water and then
 * either floats or ends. Floating is a one-way change: from then on its height comes from the wave
 * at its new x, and it no longer grows.
 */
#include "effects/particles/WaterParticle.h"

#include "core/math/RandomNumbers.h"
#include "effects/water/WavePool.h"

using BGUI::Timer;

int WaterParticle::randomFoam()
{
    // Starting above drop leaves the drop's picture out of the choice.
    return BGUI::randomInt(drop + 1, static_cast<int>(std::size(pictures)));
}

void WaterParticle::update(const WavePool& pool)
{
    constexpr float fadeInTime = 0.15f;

    if (!growOlder())
        return;

    if (!fadeIn)
        opacity = 1;
    else
        opacity = age < fadeInTime ? age / fadeInTime : 1 - age / lifetime;

    turn(spin);
    if (floating) {
        move();
        pos.y = pool.getWaveHeightPrecise(pos.x);
    } else {
        fly(pool);
    }
}

void WaterParticle::fly(const WavePool& pool)
{
    // A young particle is held on the surface, so that the wave of its own splash can't swallow it.
    constexpr float shelteredTime = 0.3f;

    vel.y += gravity * Timer::dt;
    move();
    size += sizeRate * Timer::fdt;

    const double depth = pool.getDistUnderwaterPrecise(pos);
    // Depth counts downward, so subtracting it lifts the particle back to the surface.
    if (depth > 0)
        pos.y -= depth;
    if (age <= shelteredTime)
        return;

    if (depth > 0 && mayFloat) {
        floating = true;
        vel = {vel.x / 2, 0};
    } else if (depth > 0) {
        // Zero opacity makes the test below end the particle. That test also ends a fading one in
        // flight, in about the last hundredth of its life.
        opacity = 0;
    }
    finished = opacity < 0.01f;
}
