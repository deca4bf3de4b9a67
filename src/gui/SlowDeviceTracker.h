#pragma once

#include "core/Singleton.h"

#include <cstdint>
#include <deque>

namespace BGUI {

// Watches the times of painted frames and raises the device's slow levels while frames take longer than they
// should: the first two together, the others one at a time. The last level slows play down, so only much longer
// frames raise it. The levels never fall during a run, so a frame that says nothing about the device's speed must
// not count.
class SlowDeviceTracker : public Singleton<SlowDeviceTracker> {
public:
    void update(); // once a frame
    void recordFrameTime();
    void skipFrame(); // instead of an update; the next frame's time counts from now on
    void setExpectedFrameTime(int milliseconds) { expectedFrameTime = milliseconds; }

private:
    friend class Singleton<SlowDeviceTracker>;
    SlowDeviceTracker() { skipFrame(); }
    ~SlowDeviceTracker() = default;

    void raiseLevel();

    std::deque<std::int64_t> frameTimes; // milliseconds, oldest first
    std::int64_t frameTimeSum = 0;
    std::int64_t lastMilliseconds = 0; // when the current frame began
    int expectedFrameTime = 17;        // milliseconds
};

}
