#pragma once

#include "effects/particles/BasicParticle.h"
#include "effects/particles/WavePoolParticles.h"

// An air bubble. It loses its starting velocity quickly, rises with a wobble, and pops at the
// surface in two pictures.
struct AirParticle : BasicParticle {
    enum class State { rising, firstBurst, secondBurst };

    static constexpr bool recyclesOldest = false;
    static constexpr const char* pictures[] = {"particleairbubble", "particleairbubbleburst1",
                                               "particleairbubbleburst2"};

    BGUI::Vector2d wobbleVel;
    float scaleIn = 1;           // multiplies the size; grows while the bubble appears
    State state = State::rising; // also chooses the picture
    double surfaceTime = 0;      // seconds in the current burst state

    int getPictureIndex() const { return static_cast<int>(state); }
    float getDrawnSize() const { return size * scaleIn; }

    void update(const WavePool& pool);
    void convertOldToCurrentLevel(const MultiLevel& levels);

private:
    void rise(double metresPerUnit);
    void pop();
};

class AirParticleEngine : public WavePoolParticles<AirParticle> {
public:
    using WavePoolParticles::WavePoolParticles;
};
