/*
 * Turns a group's ranges into the values of one particle, each drawn independently.
 */
#include "effects/particles/Puffs.h"

#include "core/math/RandomNumbers.h"

namespace {

float random(const Puffs::Range& range)
{
    return BGUI::randomFloat(range.low, range.high);
}

BGUI::Colour randomColour(Puffs::Look look, float alpha)
{
    if (look == Puffs::fire)
        return {random({0.9f, 1}), random({0.4f, 0.8f}), random({0.1f, 0.3f}), alpha};
    const float grey = look == Puffs::darkSmoke ? 0.3f : 1;
    return {grey, grey, grey, alpha};
}

}

// Leaves the position unset: emit works it out afterwards, because its place function may need the
// velocity chosen here.
void Puffs::fillIn(Particle& puff, float scale) const
{
    puff.type = type;
    puff.additive = look == fire;
    puff.colour = randomColour(look, random(alpha));
    puff.size = random(size) * scale;
    puff.lifetime = random(lifetime);
    puff.fadeIn = fadeInTime > 0;
    puff.fadeInTime = fadeInTime;
    puff.angle = random({0, 360});
    puff.spin = random({-mostSpin, mostSpin});
    // Scaling speed along with size keeps the effect's proportions: at scale 2, puffs twice as
    // large travel twice as far in the same lifetime.
    const float puffSpeed = random(speed) * scale;
    puff.vel.setPolar(puffSpeed, random(direction));
}
