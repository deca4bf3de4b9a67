#pragma once

#include "effects/particles/BasicParticle.h"
#include "effects/particles/WavePoolParticles.h"

// A speck of the trail behind a fast player. It fades near the surface, so the trail never shows
// above the water.
struct SpeedDebris : BasicParticle {
    static constexpr bool recyclesOldest = true;
    static constexpr const char* pictures[] = {"particle1"};

    float peakOpacity = 1;

    void update(const WavePool& pool);
};

class SpeedDebrisEngine : public WavePoolParticles<SpeedDebris> {
public:
    using WavePoolParticles::WavePoolParticles;
};
