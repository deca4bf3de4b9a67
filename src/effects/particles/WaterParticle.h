#pragma once

#include "effects/particles/BasicParticle.h"
#include "effects/particles/WavePoolParticles.h"

// A drop or a fleck of foam. It either flies until it falls back into the water, or floats on the
// waves.
struct WaterParticle : BasicParticle {
    static constexpr bool recyclesOldest = false;
    static constexpr const char* pictures[] = {"particle5", "foammid6", "foammid7",
                                               "foammid8",  "foammid9", "foammid10"};
    static constexpr int drop = 0; // every other picture is foam

    int type = drop;    // an index into the pictures
    float sizeRate = 0; // growth a second while it flies
    float spin = 0;     // degrees a second
    bool floating = false;
    bool fadeIn = true;    // it fades in and out; otherwise it stays opaque
    bool mayFloat = false; // it floats when it comes down; otherwise it ends there

    static int randomFoam();
    void setParticleType(int newType) { type = newType; }
    int getPictureIndex() const { return type; }

    void update(const WavePool& pool);

private:
    void fly(const WavePool& pool);
};

class WaterParticleEngine : public WavePoolParticles<WaterParticle> {
public:
    using WavePoolParticles::WavePoolParticles;
};
