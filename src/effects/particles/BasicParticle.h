#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"
#include "core/time/Timer.h"

class MultiLevel;

// What every kind of particle has. Whoever takes a particle from an engine finds these initial
// values, sets the fields that differ, and hands the particle back with `pushActive`.
struct BasicParticle {
    BGUI::Vector2d pos; // of the centre, in world units; in pixels for an engine without a mapping
    BGUI::Vector2d vel; // a second
    BGUI::Colour colour;
    float size = 1;     // the drawn width
    float angle = 0;    // degrees
    float lifetime = 0; // seconds
    bool additive = false;

    // The particle's update keeps these.
    float opacity = 1;
    float age = 0;
    bool finished = false;

    // Moves the particle into the coordinates of the sub-level that play has just entered.
    void convertOldToCurrentLevel(const MultiLevel& levels);

    // A kind of particle may hide these with its own.
    int getPictureIndex() const { return 0; }
    float getDrawnSize() const { return size; }
    float getDrawnOpacity() const { return opacity; }

protected:
    static constexpr double gravity = 2500; // world units a second squared

    // Ages the particle by one step. Returns false, and finishes it, when its life is over.
    bool growOlder()
    {
        age += BGUI::Timer::fdt;
        finished = finished || age > lifetime;
        return !finished;
    }

    void move() { pos += vel * BGUI::Timer::dt; }
    void turn(float degreesPerSecond);
};

// Returns one step of a random acceleration of at most `strength` along each axis.
BGUI::Vector2d randomPush(double strength);
