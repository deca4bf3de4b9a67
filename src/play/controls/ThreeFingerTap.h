#pragma once

// Recognises three fingers that touch together and are lifted soon after. With two views, all three
// must be in the same half of the screen.
class ThreeFingerTap {
public:
    bool update(int numViews); // once an update; returns true when such a tap has just ended

private:
    double start = -1000; // seconds of Timer::getTotalTime when three fresh touches were last seen
};
