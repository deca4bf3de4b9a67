#pragma once

#include "effects/particles/BasicParticle.h"

class WavePool;

// Blood falls through the air as a drop, spreads near the surface as a cloud that rides the waves,
// and drifts in deep water. After setting its position, call setTypeAccordingToPosition.
struct BloodParticle : BasicParticle {
    enum class Type { inAir, nearSurface, deep };

    static constexpr bool recyclesOldest = false;
    static constexpr const char* pictures[] = {"airblood4", "particle3", "particle3"};
    static constexpr double MAX_SURFACE_DEPTH = 200; // deeper blood ignores the waves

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
    void copyFromAnotherPool(const BloodParticle& other); // goes on with its life in this pool

    int getPictureIndex() const { return static_cast<int>(type); }
    float getDrawnSize() const { return type == Type::inAir ? size / 2 : size; }
    float getDrawnOpacity() const { return opacity * edgeFade; }

    void update();

private:
    float grow(); // returns the growth of this step
    void drift();
    void rideWaves(float growth);
    void fall();
    void enterWater(double depth);
};
