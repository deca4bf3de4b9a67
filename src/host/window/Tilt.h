#pragma once

#include "host/window/Input.h"

#include <SDL_sensor.h>

namespace host {

// Reports the direction of gravity, in g: x to the right of the screen, y to its top, z out of it.
// Without an accelerometer it reports a device that is held still, and that the arrow keys lean.
class Tilt {
public:
    explicit Tilt(Input& input);
    ~Tilt();
    Tilt(const Tilt&) = delete;
    Tilt& operator=(const Tilt&) = delete;

    void key(Key key, bool pressed);
    void report(); // once a frame; does nothing while the game has the accelerometer switched off

private:
    Input& input;
    SDL_Sensor* sensor = nullptr; // owned; null on most desktops
    bool left = false;
    bool right = false;
    bool up = false;
    bool down = false;
};

}
