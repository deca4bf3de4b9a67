#pragma once

#include "effects/particles/SpreadingParticle.h"

// A piece of wreckage. In deep water it floats up, unless it sinks.
struct DebrisParticle : SpreadingParticle {
    static constexpr const char* pictures[] = {"debris1"};

    bool sinks = false;

    void update() { advance({.deepGravity = sinks ? 150.0 : -150.0}); }
};
