#pragma once

namespace BGUI {

// Frames per second of what calls countFrame(), renewed once a second of measured time.
class FramerateTimer {
public:
    void countFrame() { ++frames; }
    void update();
    double getFramerate() const { return framerate; }

private:
    int frames = 0;
    double time = 0; // seconds
    double framerate = 0;
};

}
