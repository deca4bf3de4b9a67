#pragma once

#include "datamaker/Curve.h"

#include <array>
#include <cstdint>
#include <vector>

namespace datamaker {

constexpr int sampleRate = 44100;
using Samples = std::vector<float>; // one channel, -1 to 1

enum class Wave { sine, triangle, saw, square, noise };

// One of the three frequency bands that make a vowel.
struct Formant {
    Curve frequency;
    Curve loudness;
};

// One voice of a sound: a wave whose pitch, loudness and filters follow curves. Sounds and instruments
// are a few of them at once.
struct Layer {
    Wave wave = Wave::sine;
    Curve loudness = 1; // perceived loudness: 0.5 is a quarter of the amplitude
    Curve pitch = 1;    // in Hz, or in multiples of the note that an instrument plays
    Curve lowPass;      // an empty curve switches a filter off
    Curve highPass;
    Curve bandPass;
    std::array<Formant, 3> vowel;
    double mouth = 1; // the mouth's size: a smaller one sounds brighter
    struct Swing {
        double rate = 0;  // swings a second
        double depth = 0; // the share of the pitch or loudness by which it swings
    } vibrato, tremolo;   // vibrato swings the pitch, tremolo the loudness

    // Drops, bubbles and sparks: the layer sounds `count` times between two moments, each time
    // somewhat higher or lower.
    struct Scatter {
        double count = 1;
        double from = 0;
        double until = 0;
    } scatter;
};

// Renders and mixes the layers. The same seed gives the same noise. The layers' pitches are multiplied
// by `pitch`, which is about 1 for sound effects and the note's frequency for instruments.
Samples play(const std::vector<Layer>& layers, double seconds, double pitch, std::uint32_t seed);

// Like play(), for layers that go on unchanged: the end of the samples leads into their beginning.
// Each pitch, vibrato and tremolo should fit into the length a whole number of times.
Samples playLoop(const std::vector<Layer>& layers, double seconds, std::uint32_t seed);

// Removes the clicks of a sound that starts or stops in the middle of a wave.
void smoothEnds(Samples& samples, double secondsIn, double secondsOut);

}
