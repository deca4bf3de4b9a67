/*
 * Translates a platform event into the toolkit's event. The type is worked out first and decides
 * which further fields the constructor's switch fills; pointer position, acceleration and
 * character are copied for every type. Shift and control don't come from the event but from the
 * key state that Input reports at construction.
 */
#include "gui/input/DEvent.h"

#include "gui/input/Input.h"
#include "platform/KEvent.h"

namespace BGUI {

namespace {

struct TypePair {
    std::int64_t platform;
    DEvent::Type toolkit;
};

// Searched from the top by typeOf; a platform type without a row becomes `unknown`. The wheel has
// no row because its one platform type splits in two by the sign of its movement.
constexpr TypePair types[] = {
    {eventNone, DEvent::none},
    {eventPointerMoved, DEvent::pointerMoved},
    {eventButtonReleased, DEvent::buttonReleased},
    {eventButtonPressed, DEvent::buttonPressed},
    {eventCharacter, DEvent::characterTyped},
    {eventKeyPressed, DEvent::keyPressed},
    {eventKeyReleased, DEvent::keyReleased},
    {eventDoubleClick, DEvent::doubleClick},
    {13, DEvent::system13},
    {eventPauseRequest, DEvent::pauseRequest},
    {eventTouch, DEvent::touched},
    {eventAcceleration, DEvent::accelerated},
    {eventOrientation, DEvent::orientationChanged},
    {104, DEvent::system18},
    {eventFlag, DEvent::flagChanged},
    {eventDoubleTap, DEvent::doubleTap},
};

DEvent::Type typeOf(const KEvent& event)
{
    if (event.type == eventWheel) {
        if (event.wheelDelta == 0)
            return DEvent::none;
        return event.wheelDelta > 0 ? DEvent::wheelUp : DEvent::wheelDown;
    }
    for (const TypePair& pair : types)
        if (pair.platform == event.type)
            return pair.toolkit;
    return DEvent::unknown;
}

// Looks the value up by position: 1 gives 0 and 3 gives 1. Values outside 0 to 3 give 4.
int orientationOf(std::int64_t platformOrientation)
{
    constexpr int orientations[] = {2, 0, 3, 1};
    constexpr int flat = 4;
    return platformOrientation >= 0 && platformOrientation < 4 ? orientations[platformOrientation]
                                                               : flat;
}

}

// `type` is declared before the other fields, so it is set by the time the switch reads it. Code
// 127 is turned into backspace, so that windows need to test for one code only. The explicit 0 for
// `key` replaces the member's default of 100 for events that aren't about keys.
DEvent::DEvent(const KEvent& event)
    : type(typeOf(event)),
      mouseX(static_cast<int>(event.mouseX)),
      mouseY(static_cast<int>(event.mouseY)),
      accelX(event.accelX),
      accelY(event.accelY),
      accelZ(event.accelZ),
      character(event.character == 127 ? '\b' : event.character),
      key(0)
{
    switch (type) {
    case buttonReleased:
    case buttonPressed:
        // Other button numbers leave the field at 0, which stands for no button.
        if (event.mouseButton >= 1 && event.mouseButton <= 3)
            mouseButton = static_cast<int>(event.mouseButton);
        break;
    case keyPressed:
    case keyReleased:
        key = Input::keyFromSDK(event.key);
        break;
    case touched:
        // A phase out of range leaves the default, touchBegan.
        if (event.touchPhase >= touchBegan && event.touchPhase <= touchEnded)
            touchPhase = event.touchPhase;
        touchKey = event.touchKey;
        touchTrackId = event.touchTrackId;
        touchIndex = event.touchIndex;
        touchCount = event.touchCount;
        touchX = event.touchX;
        touchY = event.touchY;
        touchPrevX = event.touchPrevX;
        touchPrevY = event.touchPrevY;
        break;
    case orientationChanged:
        orientation = orientationOf(event.auxValue);
        break;
    case flagChanged:
        auxFlag = event.auxFlag == 1;
        break;
    default:
        break;
    }

    // isDown is false without focus, so both flags are false then, even if the keys are held.
    const Input& input = Input::instance();
    shift = input.isDown(keyLeftShift) || input.isDown(keyRightShift);
    control = input.isDown(keyLeftControl) || input.isDown(keyRightControl);
}

}
