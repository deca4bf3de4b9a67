#pragma once

#include "host/Input.h"

#include <SDL_events.h>

#include <vector>

namespace host {

class View;

// Turns the window system's events into the game's input. The left mouse button is a finger, touch 0,
// so that the mouse plays the game as a hand does.
class WindowEvents {
public:
    WindowEvents(Input& input, const View& view) : input(input), view(view) {}

    void handle(const SDL_Event& event);

private:
    void handleMotion(const SDL_MouseMotionEvent& event);
    void handleButton(const SDL_MouseButtonEvent& event);
    void handleFinger(const SDL_TouchFingerEvent& event);
    int idOf(SDL_FingerID finger);

    Input& input;
    const View& view;
    std::vector<SDL_FingerID> fingers; // touch 1 and up, by place
};

}
