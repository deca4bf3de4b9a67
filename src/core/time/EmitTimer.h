#pragma once

namespace BGUI {

// Turns a rate into whole emissions for each game step, carrying the rest over.
class EmitTimer {
public:
    explicit EmitTimer(double rate) : rate(rate) {}

    void setRate(double emissionsPerSecond) { rate = emissionsPerSecond; }
    void setRandomize(bool on) { randomize = on; } // uneven steps, the same rate in the long run
    void randomizeNextEmitTime(); // so that emitters created together don't emit in step
    int update();                 // how many to emit in this step

private:
    double rate;      // per second; nothing is emitted unless it is above 0
    double carry = 0; // seconds
    bool randomize = false;
};

}
