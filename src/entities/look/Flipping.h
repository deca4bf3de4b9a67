#pragma once

#include "core/math/Matrix2d.h"

class ElementEntity;

// Squashes the picture of a side-view creature while it turns round or rights itself, so that it
// seems to turn through the depth of the screen. Halfway through, it mirrors the entity.
class Flipping {
public:
    enum FLIP_TYPE { turn, spin };

    explicit Flipping(FLIP_TYPE type) : flipType(type) {}

    // A turn ends at `end` and is squashed across `middle`, in degrees. A spin uses neither.
    void start(double middle = 0, double end = 0);
    void update(ElementEntity& entity);               // may rebuild the entity's body
    void drawUpdate(BGUI::Matrix2d& transform) const; // no effect unless active

    bool isActive() const { return active; }
    bool isInFirstHalf() const { return active && !flipped; }
    double getElapsed() const { return elapsed; } // seconds since the last start

private:
    FLIP_TYPE flipType;
    bool active = false;
    bool flipped = false;
    double middleAngle = 0;
    double endAngle = 0;
    double elapsed = 10;
};
