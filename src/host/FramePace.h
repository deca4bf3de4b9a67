#pragma once

#include <chrono>

namespace host {

// Tells when frames are due, so that the game keeps its pace whatever the screen and the computer manage.
// When the next frame is due before this one is painted, this one is not painted, which makes up for the
// delay.
class FramePace {
public:
    using Clock = std::chrono::steady_clock;

    void setInterval(std::chrono::duration<double> seconds);
    std::chrono::duration<double> getInterval() const { return interval; }

    bool paintsFrame(Clock::time_point now);           // once a frame, before it is painted
    Clock::time_point endFrame(Clock::time_point now); // returns when the next frame is due

private:
    Clock::duration interval = std::chrono::nanoseconds(1'000'000'000 / 60);
    Clock::time_point due;   // of the current frame
    bool hasSkipped = false; // the last frame was not painted
};

}
