#pragma once

#include "host/window/Input.h"

namespace host {

class View;

// Plays the part of a hand with the mouse:
// - The left button is one finger.
// - The right button, pressed while the left is down, is a second finger in the lower right corner. The
//   game switches that on while it shows a button there.
// - The right button alone is a short tap with three fingers, which pauses play.
class MouseFingers {
public:
    MouseFingers(Input& input, const View& view) : input(input), view(view) {}

    void beginFrame(); // before the frame's events
    void move(Point position);
    void leftButton(bool pressed, Point position);
    void rightButton(bool pressed, Point position);
    void letGo(); // when the touches are cancelled

private:
    Point corner() const;
    void liftSecondFinger();
    void tap(TouchPhase phase);

    Input& input;
    const View& view;
    Point pointer;
    bool isFirstDown = false;
    bool isSecondDown = false;
    bool isTapping = false;
};

}
