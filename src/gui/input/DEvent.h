#pragma once

#include <cstdint>

struct KEvent;

namespace BGUI {

// One input or system event as windows see it. Fields that don't belong to its type are 0.
class DEvent {
public:
    enum Type : std::int32_t {
        unknown = -1,
        none = 0,
        pointerMoved = 1,
        buttonReleased = 2,
        buttonPressed = 3,
        characterTyped = 4,
        keyPressed = 5,
        keyReleased = 6,
        doubleClick = 7,
        wheelUp = 8,
        wheelDown = 9,
        wheelLeft = 10,
        wheelRight = 11,
        system13 = 13, // nothing sends these two
        pauseRequest = 14,
        touched = 15,
        accelerated = 16,
        orientationChanged = 17,
        system18 = 18,
        flagChanged = 19,
        doubleTap = 20,
    };
    enum TouchPhase : std::int32_t { touchBegan = 0, touchMoved = 1, touchEnded = 2 };

    DEvent() = default;
    explicit DEvent(const KEvent& event);

    std::int32_t type = none;

    int mouseX = 0;
    int mouseY = 0;
    int mouseButton = 0; // 1 left, 2 right, 3 middle

    float accelX = 0;
    float accelY = 0;
    float accelZ = 0;

    char character = 'a'; // one byte of UTF-8; 8 is backspace
    int key = 100;        // as Input numbers them
    bool shift = false;   // held when the event was made
    bool control = false;

    std::int64_t touchPhase = touchBegan;
    std::int64_t touchKey = 0; // names the touch in the touch tracker
    std::int64_t touchTrackId = 0;
    std::int64_t touchIndex = 0;
    std::int64_t touchCount = 0;
    std::int64_t touchX = 0; // screen pixels
    std::int64_t touchY = 0;
    std::int64_t touchPrevX = 0;
    std::int64_t touchPrevY = 0;

    std::int64_t orientation = 0;
    std::int64_t auxFlag = 0;
};

struct MouseMessage {
    int x = 0;
    int y = 0;
    int button = 0;
};

}
