/*
 * Moves a particle through three states: falling in air, riding the waves, drifting in deep water.
 * The starting state comes from its position, and from then on a step can only lead from air to
 * the surface and from there to the depths. While it rides, pos.y and surfaceDepth must change
 * together, or the pull towards the waves would undo the movement.
 */
#include "effects/particles/SpreadingParticle.h"

#include "core/math/RandomNumbers.h"
#include "effects/water/WavePool.h"

using BGUI::Timer;

void SpreadingParticle::setTypeAccordingToPosition()
{
    surfaceDepth = pool->getDistUnderwaterPrecise(pos);
    if (surfaceDepth > MAX_SURFACE_DEPTH)
        type = Type::deep;
    else
        type = surfaceDepth > 0 ? Type::nearSurface : Type::inAir;
}

void SpreadingParticle::advance(const Kind& kind)
{
    if (!growOlder())
        return;

    // Growth comes before the movement because rideWaves shifts the particle by the amount it
    // grew.
    const float growth = grow();
    opacity = 1 - age / lifetime;
    turn(spin);

    switch (type) {
    case Type::inAir:
        return fall();
    case Type::nearSurface:
        return rideWaves(growth, kind.staysSubmerged);
    case Type::deep:
        vel.y += kind.deepGravity * Timer::dt;
        return drift();
    }
}

float SpreadingParticle::grow()
{
    constexpr float spurtTime = 0.06f;

    const float before = size;
    // From a startSize of 4 to an endSize of 10, the size at 0.03 seconds is 7.
    if (age < spurtTime)
        size = startSize + age / spurtTime * (endSize - startSize);
    else
        size += sizeRate * Timer::fdt * (type == Type::inAir ? 0.3f : 1);
    return size - before;
}

void SpreadingParticle::drift()
{
    vel += randomPush(60); // turbulence
    // Drag takes a share of the speed in proportion to the step: 2% in a step of 0.02 seconds.
    vel -= vel * Timer::dt;
    move();
}

void SpreadingParticle::rideWaves(float growth, bool staysSubmerged)
{
    const double waveY = pool->getWaveHeightPrecise(pos.x);
    drift();
    surfaceDepth += vel.y * Timer::dt;

    // It spreads downward.
    const double deepness = std::clamp(surfaceDepth / MAX_SURFACE_DEPTH, 0.0, 1.0);
    // Pushing the centre down keeps the growth from rising out of the water. At a depth of 50,
    // deepness is 0.25, so a growth of 2 moves it down by 1.5.
    pos.y += (1 - deepness) * growth;
    surfaceDepth += (1 - deepness) * growth;
    if (staysSubmerged && surfaceDepth < size && vel.y < 0)
        vel.y = 0;

    // The eighth root makes the hold of the waves weaken fast with depth: 1 at the surface, about
    // 0.44 at a depth of 2, 0.16 at 50 and 0 at 200.
    const double following = 1 - std::sqrt(std::sqrt(std::sqrt(deepness)));
    pos.y += following * (waveY + surfaceDepth - pos.y);
    if (pos.y - waveY > MAX_SURFACE_DEPTH)
        type = Type::deep;
}

void SpreadingParticle::fall()
{
    vel.y += gravity * Timer::dt;
    vel -= vel * (0.3 * Timer::dt);
    move();

    const double depth = pool->getDistUnderwaterPrecise(pos);
    if (depth > 0)
        enterWater(depth);
    else if (!pool->isPointInPoolClose(pos))
        finished = leftPool = true;
}

void SpreadingParticle::enterWater(double depth)
{
    constexpr double fastest = 100;
    constexpr double edgeFadeWidth = 100;

    type = Type::nearSurface;
    surfaceDepth = depth;
    // Water takes about 70% of the speed. An entry at 600 leaves 150 to 210, which is over the
    // limit and becomes 70 to 130; the spread keeps fast particles from all moving alike.
    vel *= BGUI::randomDouble(0.25, 0.35);
    if (vel.getR() > fastest)
        vel.setR(BGUI::randomDouble(0.7, 1.3) * fastest);

    if (!pool->getFadeEdges())
        return;
    // The distance to the nearer end, negative outside the pool. At 50 units edgeFade is 0.5, and
    // it doesn't go below 0.2.
    const double inside = std::min(pos.x - pool->getTopLeft().x, pool->getBottomRight().x - pos.x);
    finished = inside < 0;
    edgeFade = static_cast<float>(std::clamp(inside / edgeFadeWidth, 0.2, 1.0));
}
