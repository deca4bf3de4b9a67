/*
 * Turns mouse events into touches of made-up fingers, with flags for what is down at the moment.
 * While the left button is up, movement is passed on as hovering; while it is down, as that of a
 * finger. A tap begins with the right button and ends at the next beginFrame, which must therefore
 * run in every frame.
 */
#include "host/window/MouseFingers.h"

#include "host/window/View.h"

#include <utility>

namespace host {

namespace {

// The fingers of a real touch screen are numbered from 1.
constexpr int firstFinger = 0;
constexpr int secondFinger = 100;
constexpr int tapFingers[] = {101, 102, 103};

}

void MouseFingers::beginFrame()
{
    if (std::exchange(isTapping, false))
        tap(TouchPhase::ended);
}

void MouseFingers::move(Point position)
{
    pointer = position;
    if (isFirstDown)
        input.touch(firstFinger, TouchPhase::moved, position);
    else
        input.mouseMove(position);
}

void MouseFingers::leftButton(bool pressed, Point position)
{
    // The same state twice means that the other half was never seen, or that letGo has forgotten
    // the press.
    if (std::exchange(isFirstDown, pressed) == pressed)
        return; // the press went to another window
    pointer = position;
    input.touch(firstFinger, pressed ? TouchPhase::began : TouchPhase::ended, position);
    if (!pressed)
        input.mouseMove(position); // the finger was kept in the picture, the mouse wasn't
}

void MouseFingers::rightButton(bool pressed, Point position)
{
    // Done on a press as well, so that the second finger never begins twice without an end.
    liftSecondFinger();
    if (!pressed)
        return;

    pointer = position;
    if (isFirstDown) {
        isSecondDown = input.isCornerFingerOn();
        if (isSecondDown)
            input.touch(secondFinger, TouchPhase::began, corner());
    } else if (!std::exchange(isTapping, true)) {
        tap(TouchPhase::began);
    }
}

void MouseFingers::letGo()
{
    // Sends nothing, but keeps a later release from ending a finger that was already cancelled.
    isFirstDown = isSecondDown = isTapping = false;
}

Point MouseFingers::corner() const
{
    const Size area = view.designResolution();
    // In an area of 1280 by 720 the margin is 72, and the finger goes to (1208, 72).
    const float margin = float(area.height) / 10;
    return {float(area.width) - margin, margin};
}

void MouseFingers::liftSecondFinger()
{
    if (std::exchange(isSecondDown, false))
        input.touch(secondFinger, TouchPhase::ended, corner());
}

void MouseFingers::tap(TouchPhase phase)
{
    for (const int finger : tapFingers)
        input.touch(finger, phase, pointer);
}

}
