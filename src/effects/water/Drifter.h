#pragma once

#include "core/math/Vector2d.h"

#include <algorithm>

// What a light ray and a speck of debris have in common. Both keep their position relative to the
// camera's centre and wrap around the view, so a few of them fill any length of water. Both fade in,
// fade out, and start again elsewhere.
struct Drifter {
    // Returns a count that is never negative and never larger than a frame can bear.
    static int boundedCount(double wanted);

    // Returns the value moved by one extent if it lies outside low..high.
    static double wrapped(double value, double low, double high);

    // Starts a new life; for the first frame of a level, at a random age.
    void restart(float shortestLife, float longestLife, bool atAnyAge);

    // Ages by one step and sets the alpha. Returns false when the life is over.
    bool growOlder(float fadeTime);

    BGUI::Vector2d pos;
    BGUI::Vector2d vel;  // world units a second
    double parallax = 1; // 1 is fixed in the world, less is farther away
    float alphaMaximum = 1;
    float alpha = 0;
    float age = 0;
    float lifetime = 0;
    bool dead = true;
};
