#pragma once

#include "effects/particles/BloodParticle.h"
#include "effects/particles/WavePoolParticles.h"

#include <optional>

// The blood of one pool. Drops that fly out of the pool wait for the wave engine, which hands them
// to the pool that they have reached.
class BloodParticleEngine : public WavePoolParticles<BloodParticle> {
public:
    BloodParticleEngine(const WavePool* pool, int capacity);

    BloodParticle* popInactive(); // null when all are in use

    void update();
    void draw(const BGUI::Matrix2d& worldToScreen, float opacity) const; // only while blood is on

    // Removes and returns one of the drops that left the pool in the last update.
    std::optional<BloodParticle> popNewPool();

private:
    std::vector<BloodParticle> leaving;
};
