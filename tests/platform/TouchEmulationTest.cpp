/*
 * Turns mouse events into touches and touches into mouse events, and checks both directions.
 * convertToTouchEvent rewrites the event it is given and sends extra ones, such as a double tap,
 * through the callback. simulateMouseEvent sends its mouse events only through the callback, and
 * the release waits until simulateMouseUp has been told of enough time. The state between calls
 * doesn't belong to an object, so the fixture has to clear it after each test.
 */
#include "platform/TouchEmulation.h"
#include "platform/KMiscTools.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

KEvent mouse(KEventType type, int x, int y, int button = 1)
{
    KEvent event;
    event.type = type;
    event.mouseX = x;
    event.mouseY = y;
    event.mouseButton = button;
    return event;
}

// The platform can take a mouse for a finger, and a finger for a mouse.
class TouchEmulation : public testing::Test {
protected:
    // Leaves no finger, no pending release and no press that a double tap could follow.
    ~TouchEmulation() override
    {
        // The release lifts a finger that is still down, the 1000 sends a release that is still
        // waiting, and the second on the clock makes the last press too old for a double tap.
        convert(mouse(eventButtonReleased, 0, 0));
        simulateMouseUp(1000, callback);
        KMiscTools::incrementMillisecondsBySeconds(1);
    }

    KEvent convert(KEvent event)
    {
        convertToTouchEvent(&event, callback);
        return event;
    }

    std::vector<std::int64_t> takeTypes()
    {
        std::vector<std::int64_t> types;
        for (const KEvent& event : sent)
            types.push_back(event.type);
        sent.clear();
        return types;
    }

    using Types = std::vector<std::int64_t>;
    std::vector<KEvent> sent;
    KEventCallback callback = [this](KEvent* event) {
        // The event is copied, as the pointer needn't be valid after the call.
        sent.push_back(*event);
        return true;
    };
};

TEST_F(TouchEmulation, TheMouseBecomesOneFinger)
{
    // A move without a pressed button and a press of button 2 are no touches, so the event is
    // emptied to eventNone.
    EXPECT_EQ(convert(mouse(eventPointerMoved, 1, 1)).type, eventNone);
    EXPECT_EQ(convert(mouse(eventButtonPressed, 1, 1, 2)).type, eventNone);

    const KEvent began = convert(mouse(eventButtonPressed, 10, 20));
    EXPECT_EQ(began.type, eventTouch);
    EXPECT_EQ(began.touchPhase, touchBegan);
    EXPECT_EQ(began.touchX, 10);
    // A finger that has just come down has no previous place and gives -1. Later phases give the
    // last one: 20 after the press at (10, 20).
    EXPECT_EQ(began.touchPrevX, -1);
    EXPECT_EQ(began.mouseX, 0);

    const KEvent moved = convert(mouse(eventPointerMoved, 11, 21));
    EXPECT_EQ(moved.touchPhase, touchMoved);
    EXPECT_EQ(moved.touchPrevY, 20);

    // Only the button that put the finger down lifts it, and only once, as the last release below
    // shows.
    EXPECT_EQ(convert(mouse(eventButtonReleased, 12, 22, 2)).type, eventNone);
    const KEvent ended = convert(mouse(eventButtonReleased, 12, 22));
    EXPECT_EQ(ended.touchPhase, touchEnded);
    EXPECT_EQ(ended.touchPrevX, 11);
    EXPECT_EQ(convert(mouse(eventButtonReleased, 12, 22)).type, eventNone);
    EXPECT_EQ(takeTypes(), Types{});
}

TEST_F(TouchEmulation, APauseLiftsTheFinger)
{
    EXPECT_EQ(convert(mouse(eventPauseRequest, 0, 0)).type, eventPauseRequest);
    convert(mouse(eventButtonPressed, 10, 20));
    // The pause itself is replaced: the same event comes back as the end of the touch.
    EXPECT_EQ(convert(mouse(eventPauseRequest, 0, 0)).touchPhase, touchEnded);
}

TEST_F(TouchEmulation, TwoQuickPressesAreADoubleTap)
{
    convert(mouse(eventButtonPressed, 1, 1));
    convert(mouse(eventButtonReleased, 1, 1));
    KMiscTools::incrementMillisecondsBySeconds(1.5f);
    convert(mouse(eventButtonPressed, 1, 1));
    EXPECT_EQ(takeTypes(), Types{}) << "a slow press counts as the second one";
    convert(mouse(eventButtonReleased, 1, 1));
    KMiscTools::incrementMillisecondsBySeconds(0.2f);
    convert(mouse(eventButtonPressed, 2, 2));
    // The slow press before it was no second tap but counts as a first one, so 0.2 seconds later
    // the pair is complete.
    EXPECT_EQ(takeTypes(), Types{eventDoubleTap});
    convert(mouse(eventButtonReleased, 2, 2));
    convert(mouse(eventButtonPressed, 2, 2)); // the third starts anew
    EXPECT_EQ(takeTypes(), Types{});

    KEvent touch;
    touch.type = eventTouch;
    simulateMouseEvent(&touch, callback);
    // The phase is left at its default, which acts as a finger coming down. No time has passed
    // since the third press, so a double click follows.
    EXPECT_EQ(takeTypes(), (Types{eventButtonPressed, eventPointerMoved, eventDoubleClick}));
}

TEST_F(TouchEmulation, ALiftedFingerReleasesTheMouseLater)
{
    KEvent touch;
    touch.type = eventTouch;
    touch.touchPhase = touchEnded;
    touch.touchX = 7;
    simulateMouseEvent(&touch, callback);
    simulateMouseUp(19, callback);
    EXPECT_EQ(takeTypes(), Types{});

    // The calls add up: 19 wasn't enough, and one more makes the 20 at which the release is sent.
    simulateMouseUp(1, callback);
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_EQ(sent[0].type, eventButtonReleased);
    EXPECT_EQ(sent[0].mouseX, 7);
    // After the release at the finger's place, the pointer is moved far off the screen, so that it
    // rests on nothing.
    EXPECT_EQ(sent[1].mouseX, -1000);
    takeTypes();
    simulateMouseUp(100, callback);
    EXPECT_EQ(takeTypes(), Types{});

    simulateMouseEvent(&touch, callback);
    convert(mouse(eventButtonPressed, 1, 1)); // doesn't wait for it
    // A new press sends the waiting release at once, so the two can't arrive in the wrong order.
    // Nothing is left for simulateMouseUp afterwards.
    EXPECT_EQ(takeTypes(), (Types{eventButtonReleased, eventPointerMoved}));
    simulateMouseUp(100, callback);
    EXPECT_EQ(takeTypes(), Types{});
}

}
