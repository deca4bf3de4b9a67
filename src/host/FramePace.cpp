#include "host/FramePace.h"

namespace host {

namespace {

// A longer delay is not made up for, or play would race after each stall.
constexpr auto longestDelay = std::chrono::milliseconds(100);

}

void FramePace::setInterval(std::chrono::duration<double> seconds)
{
    interval = std::chrono::duration_cast<Clock::duration>(seconds);
}

// Paints at least every other frame, however slow the computer is.
bool FramePace::paintsFrame(Clock::time_point now)
{
    const Clock::duration delay = now - due;
    hasSkipped = !hasSkipped && delay >= interval && delay <= longestDelay;
    return !hasSkipped;
}

FramePace::Clock::time_point FramePace::endFrame(Clock::time_point now)
{
    due += interval;
    if (now - due > longestDelay)
        due = now;
    return due;
}

}
