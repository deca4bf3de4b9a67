#pragma once

#include "effects/particles/DebrisParticle.h"
#include "effects/particles/SpreadingParticles.h"

// The wreckage of one pool. Whoever makes an engine updates and draws it; the pools have none.
class DebrisParticleEngine : public SpreadingParticles<DebrisParticle> {
public:
    using SpreadingParticles::SpreadingParticles;

    void convertOldToCurrentLevel(const MultiLevel& levels)
    {
        changeEach([&](DebrisParticle& particle) { particle.convertOldToCurrentLevel(levels); });
    }
};
