#pragma once

#include "effects/particles/SpreadingParticle.h"

// Blood is a small drop in the air and a cloud in the water, out of which it never rises.
struct BloodParticle : SpreadingParticle {
    static constexpr const char* pictures[] = {"airblood4", "particle3", "particle3"};

    int getPictureIndex() const { return static_cast<int>(type); }
    float getDrawnSize() const { return type == Type::inAir ? size / 2 : size; }

    void update() { advance({.staysSubmerged = true}); }
};
