#pragma once

#include "core/math/Vector2d.h"

struct lua_State;

namespace BGUI {
class Window;
}

// Moves the sprite rectangle of one window over a larger sprite space, at once or as a pan. Its owner
// calls update once a step. The views of play use SpriteCamera instead.
class Camera {
public:
    explicit Camera(BGUI::Window* window); // not owned; the rectangle keeps its present size

    void setCameraTo(double x, double y) { pos = {x, y}; }
    void moveCameraBy(double dx, double dy) { pos += {dx, dy}; }
    const BGUI::Vector2d& getPos() const { return pos; }
    void getCameraPos(double& x, double& y) const { pos.getCartesian(x, y); }

    // The limit is in sprite units a second. Returns false while another pan runs.
    bool panCameraTo(const BGUI::Vector2d& newDestination, bool accelerated, double limit);
    void stopCameraPan() { panning = false; }
    bool isPanning() const { return panning; }
    void moveCameraToDest(); // the next update ends the pan

    void update();

    // This camera never fades.
    void getFadeColour(double& r, double& g, double& b, double& a) const { r = g = b = a = 0; }
    double getFadeOpacity() const { return 0; }
    void drawFadeColour() const {}

    int luaSetCameraTo(lua_State* state);
    int luaGetCameraPos(lua_State* state);
    int luaPanCameraTo(lua_State* state); // x, y, speed limit, accelerate
    int luaStopCameraPan(lua_State* state);
    int luaIsPanning(lua_State* state);
    int luaMoveCameraToDest(lua_State* state);

private:
    void pan();

    BGUI::Window* window;
    BGUI::Vector2d viewSize;
    BGUI::Vector2d pos;

    bool panning = false;
    BGUI::Vector2d destination;
    double panAngle = 0; // towards the destination, when the pan began
    bool accelerate = false;
    double speedLimit = 1;
    double speed = 1;
};
