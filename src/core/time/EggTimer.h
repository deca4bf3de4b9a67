#pragma once

namespace BGUI {

// Counts down in fixed game steps and calls onComplete() once when its time is over. It may stop,
// restart or destroy itself from there.
class EggTimer {
public:
    EggTimer() = default;
    EggTimer(const EggTimer&) = delete;
    EggTimer& operator=(const EggTimer&) = delete;
    virtual ~EggTimer();

    void setTimerLength(double seconds); // and starts again from 0
    void resetTimer() { elapsed = 0; }
    void startTimer(); // goes on from the elapsed time; no effect while it runs
    void stopTimer();
    double getTime() const { return elapsed; } // seconds

    bool update(double step); // true when its time is over
    virtual void onComplete() {}

private:
    double length = 1; // seconds
    double elapsed = 0;
};

}
