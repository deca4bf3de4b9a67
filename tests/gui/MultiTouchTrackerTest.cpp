/*
 * Sends made-up touch events to the shared tracker and checks which ids it lists as live and which
 * as finished. Time passes only when a test asks for it. The tracker itself holds the position of
 * an iteration, so the helpers that collect ids reset it before they read.
 */
#include "gui/input/MultiTouchTracker.h"

#include "core/time/Timer.h"
#include "gui/input/DEvent.h"
#include "platform/KMiscTools.h"
#include "support/EndServices.h"

#include <gtest/gtest.h>

#include <vector>

using BGUI::DEvent;
using BGUI::MultiTouch;
using BGUI::MultiTouchTracker;
using BGUI::Timer;

namespace {

struct MultiTouchTrackerTest : testing::Test {
    ~MultiTouchTrackerTest() override { support::endServices(); }

    void touch(int id, int phase, int x, int y)
    {
        DEvent event;
        event.touchKey = id;
        event.touchPhase = phase;
        event.touchX = x;
        event.touchY = y;
        tracker.touchMessage(event);
    }

    void pass(double seconds)
    {
        // The clock moves first, then the timer takes the new time in, so that the tracker judges
        // the age of its touches by the time that has just passed.
        KMiscTools::incrementMillisecondsBySeconds(static_cast<float>(seconds));
        Timer::instance().update();
        tracker.updateAndClearOld();
    }

    std::vector<int> live()
    {
        std::vector<int> ids;
        tracker.resetIterateTouches();
        while (const MultiTouch* touch = tracker.iterateTouches())
            ids.push_back(static_cast<int>(touch->id));
        return ids;
    }

    std::vector<int> finished()
    {
        std::vector<int> ids;
        tracker.resetIterateFinishedTouches();
        while (const MultiTouch* touch = tracker.iterateFinishedTouches())
            ids.push_back(static_cast<int>(touch->id));
        return ids;
    }

    MultiTouchTracker& tracker = MultiTouchTracker::instance();
};

using Ids = std::vector<int>;

}

// A tap may begin and end between two updates of the game, which looks for it among the finished touches.
TEST_F(MultiTouchTrackerTest, AFinishedTouchCanBeFoundForSomeTime)
{
    touch(7, DEvent::touchBegan, 10, 20);
    touch(3, DEvent::touchBegan, 0, 0);
    touch(7, DEvent::touchMoved, 30, 40);
    // Touch 7 began before touch 3, yet 3 comes first: the ids are listed in rising order.
    EXPECT_EQ(live(), (Ids{3, 7}));
    touch(7, DEvent::touchEnded, 50, 60);
    touch(9, DEvent::touchEnded, 1, 2); // never seen before

    EXPECT_EQ(live(), Ids{3});
    EXPECT_EQ(finished(), (Ids{7, 9}));
    tracker.resetIterateFinishedTouches();
    const MultiTouch* tap = tracker.iterateFinishedTouches();
    // The start is still where the finger came down, and the move to 30, 40 has left no trace.
    EXPECT_EQ(tap->startX, 10);
    EXPECT_EQ(tap->startY, 20);
    EXPECT_EQ(tap->x, 50);
    EXPECT_EQ(tap->y, 60);

    pass(1);
    EXPECT_EQ(finished(), (Ids{7, 9}));
    pass(10);
    EXPECT_EQ(finished(), Ids{});
}

// Some devices forget to tell that a finger has left the screen.
TEST_F(MultiTouchTrackerTest, FingersThatHaveNotMovedForLongAreTakenAwayOneAnUpdate)
{
    touch(1, DEvent::touchBegan, 0, 0);
    touch(2, DEvent::touchBegan, 0, 0);
    touch(3, DEvent::touchBegan, 0, 0);
    pass(5);
    EXPECT_EQ(live(), (Ids{1, 2, 3}));
    for (int second = 0; second < 60 && live().size() == 3; ++second) {
        // Touch 3 moves every second, so only 1 and 2 grow old. Both are equally old when the loop
        // ends, but a single update takes just one.
        touch(3, DEvent::touchMoved, 5, 5);
        pass(1);
    }
    EXPECT_EQ(live(), (Ids{2, 3}));
    // No time passes here. Two updates are enough for both 2 and 3, so 3 must be spared for its
    // recent move.
    pass(0);
    pass(0);
    EXPECT_EQ(live(), Ids{3}) << "a finger that has just moved was taken away";

    touch(1, DEvent::touchMoved, 5, 5);
    EXPECT_EQ(live(), (Ids{1, 3})) << "a finger that was taken away and moves again is ignored";
}

TEST_F(MultiTouchTrackerTest, ATouchMayEndWhileTheGameGoesThroughThemAll)
{
    for (const int id : {1, 2, 3})
        touch(id, DEvent::touchBegan, 0, 0);
    tracker.resetIterateTouches();
    tracker.iterateTouches();
    // The iteration has given 1 and would give 2 next, so it must go on to 3.
    touch(2, DEvent::touchEnded, 0, 0);
    EXPECT_EQ(tracker.iterateTouches()->id, 3);
}
