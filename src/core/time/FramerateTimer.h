#pragma once

namespace BGUI {

// Counts the calls of countFrame() per second. The result is renewed once per second of real time.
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
