/*
 * Moves an air bubble up through its pool until it reaches the surface or its life runs out. Each
 * step ages, fades and moves the bubble, then tests its depth; once it has touched the surface,
 * pop runs every step and leads it through the burst states.
 */
#include "effects/particles/AirParticle.h"

#include "effects/water/WavePool.h"
#include "world/MultiLevel.h"

using BGUI::Timer;

void AirParticle::update(const WavePool& pool)
{
    constexpr float scaleInTime = 0.07f;

    if (!growOlder())
        return;

    if (age < scaleInTime)
        scaleIn = std::max(age / scaleInTime, 0.05f);
    // Full for the first half of the life, then fading evenly: at age 3 of 4 it is 0.5.
    opacity = std::min((lifetime - age) / (0.5f * lifetime), 1.0f);
    rise(pool.getMeterPerPix());

    const double shallowest = 0.2 * size;
    const double depth = pool.getDistUnderwaterPrecise(pos);
    if (depth < shallowest) {
        // Y grows downwards, so this pushes the bubble back under the surface.
        pos.y += shallowest - depth;
        // Taking the larger state keeps a second burst from falling back to the first.
        state = std::max(state, State::firstBurst);
    }
    if (state != State::rising)
        pop();
    if (opacity < 0.01f)
        finished = true;
}

// Large bubbles rise faster, and so do those of a finely scaled level.
void AirParticle::rise(double metresPerUnit)
{
    constexpr double metresPerSecond = 5.0 / 3; // of a bubble of the usual size
    constexpr double usualSize = 8;

    // The limits apply before the size does, so a bubble of size 32 can reach twice 300.
    const double speed =
        std::clamp(metresPerSecond / metresPerUnit, 50.0, 300.0) * std::sqrt(size / usualSize);
    vel -= vel * (10 * Timer::dt);
    wobbleVel += randomPush(speed);
    wobbleVel -= wobbleVel * (0.3 * Timer::dt);
    pos += (vel + wobbleVel + BGUI::Vector2d(0, -speed)) * Timer::dt;
    size += size * 0.05f * Timer::fdt;
}

void AirParticle::pop()
{
    constexpr double pictureTime = 0.1;

    surfaceTime += Timer::dt;
    if (surfaceTime <= pictureTime)
        return;
    // This must read the state before the next line overwrites it.
    finished = state == State::secondBurst;
    state = State::secondBurst;
    surfaceTime = 0;
}

void AirParticle::convertOldToCurrentLevel(const MultiLevel& levels)
{
    BasicParticle::convertOldToCurrentLevel(levels);
    wobbleVel = levels.oldToCurrentLevelVel(wobbleVel);
}
