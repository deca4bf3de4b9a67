#pragma once

#include "core/Singleton.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <vector>

namespace BGUI {

class DEvent;

struct MultiTouch {
    std::int64_t id = 0; // the touch key of its events
    int startX = 0;      // screen pixels
    int startY = 0;
    double startTime = 0; // these three are seconds of Timer::getTotalTime
    double lastUpdateTime = 0;
    double endTime = 0; // 0 while it is live
    int x = 0;
    int y = 0;
    bool isNew = true; // until the first update that sees it
};

// Tracks every finger on the screen, and keeps lifted ones for three seconds, so that a tap between
// two updates can be found among the finished touches. Records and iterations stay valid until the
// end of the update.
class MultiTouchTracker : public Singleton<MultiTouchTracker> {
public:
    void touchMessage(const DEvent& event);
    void updateAndClearOld(); // once an update; a touch without events for 20 seconds has ended

    void resetIterateTouches() { touchCursor = touches.begin(); }
    MultiTouch* iterateTouches(); // by ascending id; null at the end
    void resetIterateFinishedTouches() { finishedCursor = 0; }
    MultiTouch* iterateFinishedTouches(); // in the order in which they ended

private:
    friend class Singleton<MultiTouchTracker>;
    MultiTouchTracker() = default;
    ~MultiTouchTracker() = default;

    using Touches = std::map<std::int64_t, MultiTouch>;

    void finish(Touches::iterator touch, double time);

    Touches touches;
    Touches::iterator touchCursor = touches.end();
    std::vector<Touches::node_type> finishedTouches; // oldest first
    std::size_t finishedCursor = 0;
};

}
