#pragma once

#include <vector>

// An unseen push that travels along the surface to the right and keeps the water moving. Its
// strength swings between two limits.
struct WaveMaker {
    // Many small, slow makers and a few large, fast ones, spread between left and right.
    static std::vector<WaveMaker> spreadOver(double left, double right, double waveSize);

    void update();

    double x = 0;
    double speed = 0;    // world units a second
    double strength = 0; // the push of each step; negative lifts the water
    double strengthHigh = 0;
    double strengthLow = 0;
    double strengthRate = 0; // the change of strength a second
    double maxStrengthRate = 0;
    bool falling = false;
};
