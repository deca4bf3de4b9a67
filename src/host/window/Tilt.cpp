/*
 * Tells Input where gravity points, from the first accelerometer that SDL can open or else from
 * the arrow keys. Key events only store which arrows are down; report works out the angles from
 * them whenever the sensor gives no data.
 */
#include "host/window/Tilt.h"

#include "host/Device.h"

#include <SDL.h>

#include <cmath>
#include <numbers>

namespace host {

Tilt::Tilt(Input& input) : input(input)
{
    if (!device::hasDesktop() || SDL_InitSubSystem(SDL_INIT_SENSOR) != 0)
        return;
    for (int i = 0; i < SDL_NumSensors() && !sensor; ++i)
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL)
            sensor = SDL_SensorOpen(i);
}

Tilt::~Tilt()
{
    if (sensor)
        SDL_SensorClose(sensor);
}

void Tilt::key(Key key, bool pressed)
{
    if (key == Key::left)
        left = pressed;
    else if (key == Key::right)
        right = pressed;
    else if (key == Key::up)
        up = pressed;
    else if (key == Key::down)
        down = pressed;
}

void Tilt::report()
{
    if (!input.isAccelerometerOn())
        return;

    // The sensor measures the force that holds the device up, which is the opposite of gravity.
    if (float force[3]; sensor && SDL_SensorGetData(sensor, force, 3) == 0) {
        // Negative, so that one division turns the force round and converts it to g: lying flat,
        // about 9.81 in z becomes -1.
        constexpr float g = -SDL_STANDARD_GRAVITY;
        input.acceleration(force[0] / g, force[1] / g, force[2] / g);
        return;
    }

    constexpr float degree = std::numbers::pi_v<float> / 180;
    constexpr float lean = 20 * degree; // full speed at the default sensitivity
    // Opposite arrows cancel out. The right one alone gives 20 degrees, and so an x of about 0.34.
    const float roll = lean * float(right - left);
    const float pitch = device::heldAngle() * degree + lean * float(down - up);
    // The vector keeps a length of 1 at any angles; with both at 0 it is (0, 0, -1).
    input.acceleration(std::sin(roll), -std::sin(pitch) * std::cos(roll),
                       -std::cos(pitch) * std::cos(roll));
}

}
