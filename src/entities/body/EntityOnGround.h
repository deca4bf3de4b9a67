#pragma once

#include "core/math/Vector2d.h"

class ElementEntity;

// Detects whether an entity of a side-scroll level stands on something.
class EntityOnGround {
public:
    void update(const ElementEntity& entity);

    bool contactingGround() const { return contacting; }
    const BGUI::Vector2d& getGroundNormal() const { return groundNormal; } // towards the entity
    bool getVirtualOnGround() const { return timeSinceGround <= 0.1; }     // now or a moment ago
    void jumped();

private:
    static constexpr double longAgo = 1000;

    bool contacting = false;
    double timeSinceGround = longAgo; // seconds
    BGUI::Vector2d groundNormal;
};
