#pragma once

#include "platform/KInput.h"

#include <cstdint>
#include <functional>

enum KEventType : std::int64_t {
    eventNone = 0,
    eventPointerMoved = 1,
    eventButtonReleased = 2,
    eventButtonPressed = 3,
    eventCharacter = 5,
    eventKeyPressed = 6,
    eventKeyReleased = 7,
    eventDoubleClick = 8,
    eventWheel = 11,
    eventPauseRequest = 14,
    eventTouch = 100,
    eventAcceleration = 101,
    eventOrientation = 103,
    eventFlag = 105,
    eventDoubleTap = 106,
};

enum KTouchPhase : std::int64_t { touchBegan = 0, touchMoved = 1, touchEnded = 2 };

// An event that the platform window passes to its callback. It is valid during the call only;
// fields that don't belong to its type are 0. Positions are screen pixels from the top left.
struct KEvent {
    std::int64_t type = eventNone;

    std::int64_t mouseX = 0;
    std::int64_t mouseY = 0;
    std::int64_t mouseButton = 0; // 1 left
    std::int16_t wheelDelta = 0;  // steps, positive is up

    // Typed text arrives one byte of UTF-8 an event, the bytes of one character in a row.
    // Backspace is the character 8. Key events carry the key's unshifted character.
    char character = 0;
    std::int64_t nativeKey = 0; // the host's key code
    EKeyboardLayout key = keyLeft;

    std::int64_t touchPhase = touchBegan;
    std::int64_t touchTrackId = 0;
    std::int64_t touchIndex = 0; // among the live touches, 0 is the oldest
    std::int64_t touchCount = 0; // live touches, this one included
    std::int64_t touchX = 0;
    std::int64_t touchY = 0;
    std::int64_t touchPrevX = 0; // 0 when the touch began
    std::int64_t touchPrevY = 0;
    std::int64_t touchKey = 0; // identifies the touch in the touch trackers

    float accelX = 0;
    float accelY = 0;
    float accelZ = 0;

    std::int64_t auxValue = 0; // orientation, 0 to 3 or -1
    std::int64_t auxFlag = 0;
};

// The result is ignored.
using KEventCallback = std::function<bool(KEvent*)>;
