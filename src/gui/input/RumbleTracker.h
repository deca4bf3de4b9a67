#pragma once

#include <vector>

namespace BGUI {

// Combines overlapping rumble requests into one strength.
class RumbleTracker {
public:
    void addRumble(double strength, double seconds); // strength from 0 to 1
    double update();                                 // the strength of this update, 0 to 1

private:
    struct Rumble {
        double strength;
        double timeLeft; // seconds
    };

    std::vector<Rumble> rumbles;
};

}
