#pragma once

#include "effects/particles/BasicParticle.h"

// What a light ray and a speck of debris have in common. Both keep their position relative to the
// camera's centre and wrap around the view, so a few of them fill any length of water. Both fade in,
// fade out, and start again elsewhere.
struct Drifter : BasicParticle {
    static constexpr bool recyclesOldest = false;

    // Returns a count that is never negative and never larger than a frame can bear.
    static int boundedCount(double wanted);

    // Returns the value moved by one extent if it lies outside low..high.
    static double wrapped(double value, double low, double high);

    // Starts its life; for the first frame of a level, at a random age.
    void start(float shortestLife, float longestLife, bool atAnyAge);

    // Ages by one step and sets the opacity. Returns false when the life is over.
    bool fade(float fadeTime);

    double parallax = 1; // 1 is fixed in the world, less is farther away
    float peakOpacity = 1;
};
