/*
 * Keeps one record for each finger, found by its touch key, and fills it from touch events. A
 * touch that ends, by its own event or by long silence, moves from the map to the finished list,
 * where updateAndClearOld drops it later. The two cursors let callers walk either collection after
 * a reset.
 */
#include "gui/input/MultiTouchTracker.h"

#include "core/time/Timer.h"
#include "gui/input/DEvent.h"

namespace BGUI {

namespace {

constexpr double keepFinished = 3;  // seconds
constexpr double silentFinger = 20; // seconds

}

void MultiTouchTracker::touchMessage(const DEvent& event)
{
    const double now = Timer::instance().getTotalTime();
    const int x = static_cast<int>(event.touchX);
    const int y = static_cast<int>(event.touchY);

    // The first event of an unknown key makes the record, whatever its phase. Later events leave
    // the start position and time alone.
    const auto [place, isFirst] = touches.try_emplace(event.touchKey);
    MultiTouch& touch = place->second;
    if (isFirst) {
        touch.id = event.touchKey;
        touch.startX = x;
        touch.startY = y;
        touch.startTime = now;
    }
    touch.x = x;
    touch.y = y;
    touch.lastUpdateTime = now;

    if (event.touchPhase == DEvent::touchEnded)
        finish(place, now);
}

// Moves the map node itself, so that pointers to the touch stay valid.
void MultiTouchTracker::finish(Touches::iterator touch, double time)
{
    touch->second.endTime = time;
    // A running iteration must leave this node before it is taken out of the map; it then goes on
    // with the next touch.
    if (touchCursor == touch)
        ++touchCursor;
    finishedTouches.push_back(touches.extract(touch));
}

void MultiTouchTracker::updateAndClearOld()
{
    const double now = Timer::instance().getTotalTime();

    std::erase_if(finishedTouches,
                  [&](const auto& touch) { return now - touch.mapped().endTime > keepFinished; });
    for (const auto& touch : finishedTouches)
        touch.mapped().isNew = false;

    // Ends at most one silent touch per update; the touches after it are checked in the next
    // update.
    for (auto touch = touches.begin(); touch != touches.end(); ++touch) {
        touch->second.isNew = false;
        // Silence counts from the last event, not from the start, so a long drag stays live. The
        // loop has to stop after finish, because `touch` no longer points into the map.
        if (now - touch->second.lastUpdateTime > silentFinger) {
            finish(touch, now);
            break;
        }
    }
}

MultiTouch* MultiTouchTracker::iterateTouches()
{
    return touchCursor == touches.end() ? nullptr : &(touchCursor++)->second;
}

MultiTouch* MultiTouchTracker::iterateFinishedTouches()
{
    return finishedCursor < finishedTouches.size() ? &finishedTouches[finishedCursor++].mapped()
                                                   : nullptr;
}

}
