/*
 * Holds both directions of the emulation and the state they share. A mouse press sets fingerDown,
 * moves update it and a release clears it; two quick presses also count up pendingDoubleClicks,
 * which simulateMouseEvent later sends as double clicks. A touch that ends starts
 * releaseCountdown, which simulateMouseUp runs down, unless a new press ends it early. No lock
 * guards this state, so the three functions belong on one thread.
 */
#include "platform/TouchEmulation.h"

#include "platform/KMiscTools.h"

#include <optional>

namespace {

struct Position {
    std::int64_t x;
    std::int64_t y;
};

constexpr int fingerButton = 1; // the left one
constexpr int releaseDelay = 20;
constexpr std::uint64_t doubleTapMilliseconds = 499;
constexpr Position offScreen{-1000, -1000};

// The one finger.
std::optional<Position> fingerDown; // where it was last
std::optional<std::uint64_t> lastPressTime;
// Set together with releaseCountdown when a touch ends.
Position pendingRelease{0, 0};
long releaseCountdown = -1; // negative while no release is pending
int pendingDoubleClicks = 0;

void sendMouse(KEventType type, Position position, const KEventCallback& callback)
{
    if (!callback)
        return;

    KEvent event;
    event.type = type;
    event.mouseX = position.x;
    event.mouseY = position.y;
    event.mouseButton = fingerButton;
    callback(&event);
}

void sendRelease(const KEventCallback& callback)
{
    sendMouse(eventButtonReleased, pendingRelease, callback);
    // Moves the pointer away after the release, since a lifted finger points at nothing.
    sendMouse(eventPointerMoved, offScreen, callback);
}

void becomeTouch(KEvent& event, KTouchPhase phase, Position previous)
{
    const Position position{event.mouseX, event.mouseY};
    // Clears the mouse fields, which is why the position is read before this.
    event = {};
    event.type = eventTouch;
    event.touchPhase = phase;
    event.touchTrackId = 1;
    event.touchCount = 1;
    event.touchX = position.x;
    event.touchY = position.y;
    event.touchPrevX = previous.x;
    event.touchPrevY = previous.y;
}

void press(KEvent& event, const KEventCallback& callback)
{
    const std::uint64_t now = KMiscTools::getMilliseconds();
    const Position position{event.mouseX, event.mouseY};

    // Finishes the previous press first. A release still counting down would otherwise arrive
    // after the new press and end it too early. Resetting the countdown keeps simulateMouseUp from
    // sending it again.
    if (fingerDown || releaseCountdown >= 0) {
        releaseCountdown = -1;
        fingerDown.reset();
        sendRelease(callback);
    }

    becomeTouch(event, touchBegan, {-1, -1});
    fingerDown = position;

    // A gap of 499 ms still makes a double tap, one of 500 ms starts over.
    if (!lastPressTime || now - *lastPressTime > doubleTapMilliseconds) {
        lastPressTime = now;
        return;
    }

    // Forgets the time, so a third quick press begins a new pair instead of making another double
    // tap.
    lastPressTime.reset();
    ++pendingDoubleClicks;
    if (callback) {
        KEvent doubleTap;
        doubleTap.type = eventDoubleTap;
        doubleTap.touchX = position.x;
        doubleTap.touchY = position.y;
        // Goes out before the caller gets back the converted event with the touch's beginning.
        callback(&doubleTap);
    }
}

}

void convertToTouchEvent(KEvent* event, const KEventCallback& callback)
{
    const Position position{event->mouseX, event->mouseY};

    switch (event->type) {
    case eventButtonPressed:
    // Treated as a plain press, so that only the timing in press decides what a double tap is.
    case eventDoubleClick:
        if (event->mouseButton == fingerButton)
            press(*event, callback);
        else
            event->type = eventNone;
        break;

    case eventPointerMoved:
        if (fingerDown) {
            becomeTouch(*event, touchMoved, *fingerDown);
            // Updated after the conversion, which needs the old position as the previous one.
            fingerDown = position;
        } else {
            event->type = eventNone;
        }
        break;

    case eventButtonReleased:
        if (!fingerDown || event->mouseButton != fingerButton) {
            event->type = eventNone;
            break;
        }
        [[fallthrough]];
    case eventPauseRequest: // lifts the finger if it is down
        if (fingerDown) {
            becomeTouch(*event, touchEnded, *fingerDown);
            fingerDown.reset();
        }
        break;

    default:
        break;
    }
}

void simulateMouseEvent(const KEvent* event, const KEventCallback& callback)
{
    if (!callback)
        return;

    const Position position{event->touchX, event->touchY};
    if (event->type == eventTouch) {
        switch (event->touchPhase) {
        case touchBegan:
            sendMouse(eventButtonPressed, position, callback);
            sendMouse(eventPointerMoved, position, callback);
            break;
        case touchMoved:
            sendMouse(eventPointerMoved, position, callback);
            break;
        case touchEnded:
            pendingRelease = position;
            releaseCountdown = releaseDelay;
            break;
        }
    }

    // Follows the mouse events of this touch and uses its position. Without a callback the
    // function has already returned, so the count is kept for later.
    for (; pendingDoubleClicks > 0; --pendingDoubleClicks)
        sendMouse(eventDoubleClick, position, callback);
}

void simulateMouseUp(long elapsed, const KEventCallback& callback)
{
    if (releaseCountdown < 0)
        return;

    // With 16 units per call, the first leaves 4 of the 20 and the second sends the release.
    releaseCountdown -= elapsed;
    if (releaseCountdown > 0)
        return;

    releaseCountdown = -1;
    sendRelease(callback);
}
