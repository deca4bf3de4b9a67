#pragma once

#include "host/window/Input.h"
#include "host/window/MouseFingers.h"
#include "host/window/Tilt.h"

#include <SDL_events.h>

#include <vector>

namespace host {

class View;

// Turns the window system's events into the input of a phone: touches, keys and tilt.
class WindowEvents {
public:
    WindowEvents(Input& input, View& view) : input(input), view(view) {}

    void beginFrame();

    // True if the event would undo a press or a release of this frame or move it elsewhere, or if it ends a
    // movement of this frame. The game polls the pointer once per update and would miss the click or the
    // end of the movement, so the event and all after it must wait for the next frame. But a movement
    // doesn't delay a mouse button's release if another press is already in the queue.
    bool mustWait(const SDL_Event& event) const;

    void handle(const SDL_Event& event);
    void letGo(); // of the mouse and all fingers, whose releases will not be heard
    void endFrame();

private:
    void handleKey(const SDL_KeyboardEvent& event);
    void handleButton(const SDL_MouseButtonEvent& event);
    void handleFinger(const SDL_TouchFingerEvent& event);

    Input& input;
    View& view;
    MouseFingers mouse{input, view};
    Tilt tilt{input};
    std::vector<SDL_FingerID> fingers; // the index plus 1 is the touch's id

    // In this frame:
    Uint32 changedButtons = 0; // one bit for each
    bool hasMouseMoved = false;
    std::vector<SDL_FingerID> busyFingers; // each that did something
    bool hasLiftedFinger = false;
};

}
