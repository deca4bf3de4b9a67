/*
 * Advances one particle by a step and, when its burst delay runs out, replaces it with up to five
 * smaller ones. The children come from the same engine and join the pass that is running, so they
 * take their first step within the current update.
 */
#include "effects/particles/Particle.h"

#include "core/math/RandomNumbers.h"
#include "effects/particles/ParticleEngine.h"

using BGUI::Timer;

void Particle::update(ParticleEngine& engine)
{
    if (!growOlder())
        return;

    move();
    turn(spin);
    // A fadeInTime of 0 skips the first branch, so nothing is divided by it. The fade-out counts
    // from birth: with a lifetime of 1 and a fadeInTime of 0.2, opacity climbs towards 1 and then
    // continues from 0.8.
    opacity =
        fadeIn && fadeInTime > age ? static_cast<float>(age / fadeInTime) : 1 - age / lifetime;
    size += sizeRate * Timer::fdt;

    if (!burst)
        return;
    burstDelay -= Timer::fdt;
    if (burstDelay < 0)
        doBurst(engine);
}

void Particle::doBurst(ParticleEngine& engine)
{
    constexpr int children = 5;
    constexpr double spacing = 360.0 / children; // degrees
    constexpr double jitter = 0.4 * spacing;

    // Within an update, changeEach frees the slot after this call returns, so the children can't
    // take it.
    finished = true;
    const Particle parent = *this; // outside an update, the engine may recycle this very particle
    const double firstDirection = BGUI::randomDouble(0, 360);
    for (int i = 0; i < children; ++i) {
        // The spacing is 72 degrees and the jitter at most 28.8 either way, so neighbours stay at
        // least 14.4 degrees apart.
        const double direction = firstDirection + spacing * i + BGUI::randomDouble(-jitter, jitter);
        Particle* const child = engine.popInactive();
        // Null is possible even though this kind recycles: in an engine of one, the sole particle
        // is the one being updated.
        if (!child)
            continue;

        const float brighter = BGUI::randomFloat(1, 2);
        const BGUI::Colour& tint = parent.colour;
        child->colour = {std::min(tint.r * brighter, 1.0f), std::min(tint.g * brighter, 1.0f),
                         std::min(tint.b * brighter, 1.0f), tint.a * 0.7f};
        child->type = parent.type;
        child->pos = parent.pos;
        child->opacity = parent.opacity;
        child->sizeRate = parent.sizeRate;
        child->angle = parent.angle;
        child->spin = parent.spin;
        child->additive = parent.additive;
        child->size = parent.size * 0.6f;
        // The burst flag isn't copied, so a child keeps the initial false and can't burst in turn.
        child->lifetime = 0.1f;
        child->vel.setPolar(BGUI::randomDouble(150, 300), direction);
        engine.pushActive(child);
    }
}
