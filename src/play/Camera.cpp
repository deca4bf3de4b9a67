/*
 * Keeps the centre of a view in sprite space and writes the matching rectangle to the window.
 * Setters, pans and script calls change only the camera's own state; the window follows at the
 * next update, which first advances a running pan.
 */
#include "play/Camera.h"

#include "core/ScriptBinding.h"
#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "gui/Window.h"

#include <cmath>

using BGUI::Timer;
using BGUI::Vector2d;

// The view size is read once here; a rectangle from 100 to 740 gives a width of 640 and a centre
// of 420.
Camera::Camera(BGUI::Window* window)
    : window(window),
      viewSize(window->getSpriteRight() - window->getSpriteLeft(),
               window->getSpriteBottom() - window->getSpriteTop()),
      pos(Vector2d(window->getSpriteLeft(), window->getSpriteTop()) + viewSize / 2)
{}

bool Camera::panCameraTo(const Vector2d& newDestination, bool accelerated, double limit)
{
    if (panning)
        return false;

    panning = true;
    destination = newDestination;
    accelerate = accelerated;
    speedLimit = limit;
    speed = 0;
    panAngle = (destination - pos).getTheta();
    return true;
}

void Camera::moveCameraToDest()
{
    if (panning)
        pos = destination;
}

void Camera::update()
{
    if (panning)
        pan();

    // The corner is whole and the size fixed, so the rounded width and height stay the same
    // wherever the camera moves.
    const Vector2d corner(std::floor(pos.x - viewSize.x / 2), std::floor(pos.y - viewSize.y / 2));
    window->setSpriteLeft(corner.x);
    window->setSpriteRight(BGUI::roundToInt(corner.x + viewSize.x));
    window->setSpriteTop(corner.y);
    window->setSpriteBottom(BGUI::roundToInt(corner.y + viewSize.y));
}

void Camera::pan()
{
    constexpr double acceleration = 1000;
    constexpr double tinyOffset = 0.005;
    constexpr double largestTurn = 5; // degrees; beyond it the camera has passed the destination

    Vector2d way = destination - pos;
    if (accelerate) {
        // The distance needed to stop is v * v / 2a: at a speed of 500 it is 125 units.
        const double brakingDistance = speed * 0.5 * (speed / acceleration);
        speed += (way.getR() < brakingDistance ? -acceleration : acceleration) * Timer::dt;
    } else {
        speed = speedLimit;
    }
    // The lower bound keeps braking from stopping the camera short of the destination.
    BGUI::clampDouble(speed, 1, speedLimit);

    // A way of almost no length has no useful direction, so it isn't normalized.
    if (std::abs(way.x) > tinyOffset || std::abs(way.y) > tinyOffset)
        way.normalize();
    pos += way * (speed * Timer::dt);

    const Vector2d rest = destination - pos;
    // A step can overshoot. The rest of the way then points back, about 180 degrees from panAngle,
    // and the pan ends exactly on the destination.
    if (std::abs(BGUI::angleDifference(rest.getTheta(), panAngle)) > largestTurn ||
        rest.getR() <= 1) {
        panning = false;
        pos = destination;
    }
}

int Camera::luaSetCameraTo(lua_State* state)
{
    setCameraTo(BGUI::scriptNumber(state, 1), BGUI::scriptNumber(state, 2));
    return 0;
}

int Camera::luaGetCameraPos(lua_State* state)
{
    lua_pushnumber(state, pos.x);
    lua_pushnumber(state, pos.y);
    return 2;
}

int Camera::luaPanCameraTo(lua_State* state)
{
    // A missing fourth argument reads as false, which means constant speed. The script isn't told
    // if a running pan made the call do nothing.
    panCameraTo({BGUI::scriptNumber(state, 1), BGUI::scriptNumber(state, 2)},
                lua_toboolean(state, 4), BGUI::scriptNumber(state, 3));
    return 0;
}

int Camera::luaStopCameraPan(lua_State* state)
{
    stopCameraPan();
    return 0;
}

int Camera::luaIsPanning(lua_State* state)
{
    lua_pushboolean(state, panning);
    return 1;
}

int Camera::luaMoveCameraToDest(lua_State* state)
{
    moveCameraToDest();
    return 0;
}
