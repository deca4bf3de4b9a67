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

    void setTimerLength(double seconds); // also resets the elapsed time
    void resetTimer() { elapsed = 0; }
    void startTimer(); // resumes from the elapsed time; does nothing if it is running
    void stopTimer();
    double getTime() const { return elapsed; } // seconds

    bool update(double step); // true when its time is over
    virtual void onComplete() {}

private:
    double length = 1; // seconds
    double elapsed = 0;
};

}
