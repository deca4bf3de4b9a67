#pragma once

#include "effects/particles/BasicParticle.h"

class ParticleEngine;

// The look of a general particle. Puff and dust share a picture.
enum class ParticleType {
    none = -1,
    puff = 0,
    dust = 1,
    spark = 2,
    cloud = 3,
    drop = 5,
    sparkle = 9
};

// A free-flying sprite of an explosion, a flame or a meal. It moves in a straight line, spins,
// grows, fades, and may burst into five smaller ones.
struct Particle : BasicParticle {
    static constexpr bool recyclesOldest = true;
    static constexpr const char* pictures[] = {
        "particle1", "particle1", "particle2", "particle3", nullptr,
        "particle5", nullptr,     nullptr,     nullptr,     "particle5black"};

    ParticleType type = ParticleType::none;
    float sizeRate = 0; // growth a second
    float spin = 0;     // degrees a second
    bool burst = false;
    float burstDelay = 0; // seconds
    bool fadeIn = false;
    double fadeInTime = 0; // seconds

    void setParticleType(ParticleType newType) { type = newType; }
    int getPictureIndex() const { return static_cast<int>(type); }

    void update(ParticleEngine& engine);
    void doBurst(ParticleEngine& engine); // ends the particle and adds its children to the engine
};
