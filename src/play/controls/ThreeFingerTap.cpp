/*
 * Looks in each view for three recent touches, notes the time, and then waits for three recent
 * lifts in the same view.
 */
#include "play/controls/ThreeFingerTap.h"

#include "core/time/Timer.h"
#include "gui/input/MultiTouchTracker.h"
#include "profile/Options.h"

using BGUI::MultiTouch;

namespace {

constexpr int fingers = 3;
constexpr double longestTap = 0.7; // seconds
constexpr double liftedWithin = 0.5;

bool correctPauseTouchScreenArea(int view, int numViews, const MultiTouch& touch)
{
    return numViews != 2 || (touch.x < Options::instance().getWidth() / 2) == (view == 0);
}

}

bool ThreeFingerTap::update(int numViews)
{
    BGUI::MultiTouchTracker& tracker = BGUI::MultiTouchTracker::instance();
    const double now = BGUI::Timer::instance().getTotalTime();

    for (int view = 0; view < numViews; ++view) {
        int fresh = 0;
        tracker.resetIterateTouches();
        while (const MultiTouch* touch = tracker.iterateTouches())
            fresh += now - touch->startTime < longestTap &&
                     correctPauseTouchScreenArea(view, numViews, *touch);
        // The time is renewed while the touches stay fresh. Three that begin at 10.0 keep renewing
        // it until just before 10.7, so their lifts may count until just before 11.4.
        if (fresh >= fingers)
            start = now;
        if (now - start >= longestTap)
            continue;

        int lifted = 0;
        tracker.resetIterateFinishedTouches();
        while (const MultiTouch* touch = tracker.iterateFinishedTouches())
            lifted += now - touch->endTime < liftedWithin &&
                      correctPauseTouchScreenArea(view, numViews, *touch);
        // Going back to the initial start time keeps the same finished touches, which are still
        // recent, from being reported again on the next update.
        if (lifted >= fingers) {
            *this = {};
            return true;
        }
    }
    return false;
}
