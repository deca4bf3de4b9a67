#pragma once

#include "core/math/Vector2d.h"

class ElementEntity;

// A point at which an entity is pulled down in the air and pushed up in the water. The functions
// need an entity that stands in a level.
struct GravBuoyPoint {
    bool isAtCentre() const { return localPoint == BGUI::Vector2d(); }
    BGUI::Vector2d getWorldPoint(const ElementEntity& entity) const;
    bool isUnderwater(const ElementEntity& entity) const;      // below the level's water level
    bool isPointUnderwater(const ElementEntity& entity) const; // below the surface of a pool

    // Applies the force of one step. `airFactor`, 0 to 1, fades gravity in after a jump.
    void update(ElementEntity& entity, double airFactor) const;

    BGUI::Vector2d localPoint; // in entity widths from the centre of mass
    double gravity = 2000;     // sprite units a second squared, downward
    double buoyancy = 0;       // the same, upward
};
