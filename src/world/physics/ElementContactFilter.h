#pragma once

#include <box2d/b2_world_callbacks.h>

// Decides which bodies of a level meet at all. Asked once for a pair, when their boxes first overlap.
class ElementContactFilter : public b2ContactFilter {
public:
    bool ShouldCollide(b2Fixture* fixtureA, b2Fixture* fixtureB) override;
};
