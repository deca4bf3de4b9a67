#pragma once

#include "effects/particles/BasicParticle.h"

class WavePool;

// The base of blood and debris. It falls through the air, spreads near the surface while it rides
// the waves, and drifts in deep water. After setting its position, call setTypeAccordingToPosition.
struct SpreadingParticle : BasicParticle {
    enum class Type { inAir, nearSurface, deep };

    static constexpr bool recyclesOldest = false;
    static constexpr double MAX_SURFACE_DEPTH = 200; // a deeper one ignores the waves

    // The size goes quickly from the first to the second, and then grows by the rate a second.
    float startSize = 1;
    float endSize = 1;
    float sizeRate = 0;
    float spin = 0;     // degrees a second
    float edgeFade = 1; // below 1 near the ends of a pool that fades its edges

    Type type = Type::inAir;
    double surfaceDepth = 0;        // that it keeps below the waves while it rides them
    bool leftPool = false;          // it finished by flying out of its pool
    const WavePool* pool = nullptr; // set by the engine

    void setType(Type newType) { type = newType; }
    void setTypeAccordingToPosition();

    float getDrawnOpacity() const { return opacity * edgeFade; }

protected:
    struct Kind {
        bool staysSubmerged = false;
        double deepGravity = 0; // world units a second squared, downward
    };
    void advance(const Kind& kind); // by one step

private:
    float grow(); // returns the growth of this step
    void drift();
    void rideWaves(float growth, bool staysSubmerged);
    void fall();
    void enterWater(double depth);
};
