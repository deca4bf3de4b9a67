#pragma once

#include "effects/particles/BloodParticle.h"
#include "effects/particles/SpreadingParticles.h"

// The blood of one pool. The wave engine hands on the drops that fly out of it.
class BloodParticleEngine : public SpreadingParticles<BloodParticle> {
public:
    using SpreadingParticles::SpreadingParticles;

    void draw(const BGUI::Matrix2d& worldToScreen, float opacity) const; // only while blood is on
};
