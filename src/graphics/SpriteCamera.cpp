/*
 * Moves and zooms a camera by one time step and keeps its view inside the level. The update method
 * builds a temporary SpriteToScreen from the camera's position and zoom and measures the visible
 * edges with it. The velocity is limited first, then position and zoom advance, and the
 * corrections for the creature's box and the level's edges come last, each from a freshly built
 * view.
 */
#include "graphics/SpriteCamera.h"

#include "core/Display.h"
#include "core/time/Timer.h"
#include "graphics/SpriteToScreen.h"
#include "host/Geometry.h"
#include "profile/DeveloperSwitches.h"
#include "profile/Options.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

// The screen sizes that the developer cheat simulates; cheat value 1 is the first.
constexpr std::array<host::Size, 8> simulatedScreens = {{
    {800, 600},
    {800, 600},
    {1024, 768},
    {1024, 768},
    {1136, 640},
    {1136, 640},
    {960, 640},
    {960, 640},
}};

// Cheat values 1 to 8 pick a table entry, so 3 gives index 2, 1024 by 768. Other values use the
// size from the options.
host::Size screenSize()
{
    const int simulated = developerSwitches.simulatedScreenSize;
    if (simulated >= 1 && simulated <= static_cast<int>(simulatedScreens.size()))
        return simulatedScreens[simulated - 1];
    return {Options::instance().getGameWidth(), Options::instance().getGameHeight()};
}

// Returns the screen's safe-area insets as they apply to one player's view. With two players each
// has half the screen, and may sit at a different side of the device.
BGUI::Insets viewInsets(int cameraIndex, int playerCount)
{
    const BGUI::Insets& device = BGUI::display.safeAreaRender;
    const bool isFirst = cameraIndex == 0;

    if (playerCount < 2)
        return device;
    // The order is left, top, right, bottom, and the edge where the two views meet gets 0. Here
    // the views are turned by a quarter, so the device's top or bottom lies at a view's left.
    if (Options::instance().isSplitScreenUpsideDown())
        return isFirst ? BGUI::Insets{device.top, 0, device.bottom, device.left}
                       : BGUI::Insets{device.bottom, 0, device.top, device.right};
    if (Options::instance().isSplitScreenVertical())
        return isFirst ? BGUI::Insets{0, device.top, device.right, device.bottom}
                       : BGUI::Insets{device.left, device.top, 0, device.bottom};
    return isFirst ? BGUI::Insets{device.left, device.top, device.right, 0}
                   : BGUI::Insets{device.left, 0, device.right, device.bottom};
}

}

void SpriteCamera::setZoom(double newZoom)
{
    zoom = std::max(smallestZoom, newZoom);
}

void SpriteCamera::setZoomType(int type)
{
    zoomType = type;
    resetZoomOutAccel();
    // Zooming in takes the type's default too; a later setZoomOutAccel doesn't change it.
    if (zoomType == 0 || zoomType == 1)
        zoomInAccel = zoomOutAccel;
}

void SpriteCamera::resetZoomOutAccel()
{
    if (zoomType == 0)
        zoomOutAccel = 0.2;
    else if (zoomType == 1)
        zoomOutAccel = 0.3;
}

void SpriteCamera::addDontDrawElement(const std::shared_ptr<Element>& element)
{
    dontDrawElements.push_back(element);
}

void SpriteCamera::addDontDrawElements(const ElementList& elements)
{
    dontDrawElements.insert(dontDrawElements.end(), elements.begin(), elements.end());
}

void SpriteCamera::drawColourOverlay(int left, int top, int right, int bottom) const
{
    injureOverlay.draw(left, top, right, bottom);
}

bool SpriteCamera::panCameraTo(const BGUI::Vector2d& destination, bool, double)
{
    if (panning)
        return false;
    panDestination = destination;
    panning = true;
    return true;
}

// The pan stays under way afterwards, so panCameraTo refuses another until stopCameraPan is
// called.
void SpriteCamera::moveCameraToDest()
{
    if (panning)
        pos = panDestination;
}

void SpriteCamera::update(double levelLeft, double levelRight, double levelTop, double levelBottom,
                          bool keepInView, double boxLeft, double boxRight, double boxTop,
                          double boxBottom, int cameraIndex, int playerCount)
{
    const host::Size screen = screenSize();
    SpriteToScreen view;
    const auto look = [&] {
        view.setToCamera(*this, 1, 1, 0, 0, screen.width, screen.height, false, {});
    };
    look();

    // The level's edge may slide under a notch, but no farther.
    const BGUI::Insets insets = viewInsets(cameraIndex, playerCount);
    // Insets are pixels and bounds are world units: at zoom 2, an inset of 40 pixels moves the
    // bound out by 80 units.
    const Edges bounds{levelLeft - view.screenToSpriteWidth(insets.left),
                       levelTop - view.screenToSpriteHeight(insets.top),
                       levelRight + view.screenToSpriteWidth(insets.right),
                       levelBottom + view.screenToSpriteHeight(insets.bottom)};

    slowDownAtEdges(view, bounds);
    pos += vel * BGUI::Timer::dt;
    // The view must not outgrow the bounds in either direction, or the last correction below could
    // not satisfy both edges. Bounds of 3000 by 1200 on a screen of 1000 by 600 allow min(3, 2) =
    // 2.
    easeZoom(std::min((bounds.right - bounds.left) / screen.width,
                      (bounds.bottom - bounds.top) / screen.height));

    if (keepInView) {
        look();
        pos.x += std::min(boxLeft - view.getSpriteLeft(), 0.0) +
                 std::max(boxRight - view.getSpriteRight(), 0.0);
        pos.y += std::min(boxTop - view.getSpriteTop(), 0.0) +
                 std::max(boxBottom - view.getSpriteBottom(), 0.0);
    }

    // Comes after the box, so the level's edges win if both can't be met. A view that begins 50
    // units left of the bounds moves right by 50.
    look();
    pos.x += std::max(bounds.left - view.getSpriteLeft(), 0.0) +
             std::min(bounds.right - view.getSpriteRight(), 0.0);
    pos.y += std::max(bounds.top - view.getSpriteTop(), 0.0) +
             std::min(bounds.bottom - view.getSpriteBottom(), 0.0);

    injureOverlay.update();
}

void SpriteCamera::slowDownAtEdges(const SpriteToScreen& view, const Edges& bounds)
{
    // The speed towards a bound falls to 0 over the last world units before it.
    const auto limit = [](double space) {
        constexpr double brakingDistance = 200;
        constexpr double topSpeed = 12000;
        // With 50 units left the limit is 0.25 * 12000 = 3000 units a second; at the bound or past
        // it, 0.
        return std::clamp(space / brakingDistance, 0.0, 1.0) * topSpeed;
    };
    vel.x = std::max(vel.x, -limit(view.getSpriteLeft() - bounds.left));
    vel.x = std::min(vel.x, limit(bounds.right - view.getSpriteRight()));
    vel.y = std::max(vel.y, -limit(view.getSpriteTop() - bounds.top));
    vel.y = std::min(vel.y, limit(bounds.bottom - view.getSpriteBottom()));
}

// Speeds up towards the desired zoom, brakes in time and snaps onto it.
void SpriteCamera::easeZoom(double largestZoom)
{
    constexpr double maxZoomSpeed = 2;
    constexpr double tolerance = 1e-7;
    const double dt = BGUI::Timer::dt;
    const double diff = desiredZoom - zoom;

    zoomingIn = false;
    if (diff > 0 && zoomVel < 0) {
        zoomVel += zoomOutAccel * dt;
    } else if (diff < 0 && zoomVel > 0) {
        zoomingIn = true;
        zoomVel -= zoomInAccel * dt;
    } else {
        zoomingIn = diff < tolerance;
        const double accel = zoomingIn ? -zoomInAccel : zoomOutAccel;
        // A zoom that hardly moves counts as far from arriving, which avoids dividing by about 0
        // and lets it speed up. With 0.1 to go at speed 0.2 and acceleration 0.2, it would arrive
        // in 0.5 seconds but needs 1 to stop, so it brakes.
        const double timeToArrive = std::abs(zoomVel) < 0.0001 ? 1000000 : diff / zoomVel;
        const double timeToStop = zoomVel / accel;
        zoomVel += (timeToStop > timeToArrive ? -accel : accel) * dt;

        const double step = zoomVel * dt;
        const bool overshoots = step > 0 ? diff > -tolerance && step > diff
                                         : step < 0 && diff < tolerance && step < diff;
        // Snaps only if the speed is no more than one step's gain. A faster zoom passes the
        // target, and the first two branches turn it round in later steps.
        if (overshoots && std::abs(zoomVel) <= 1.0001 * std::abs(accel * dt)) {
            setZoom(desiredZoom);
            zoomVel = 0;
        }
    }

    zoomVel = std::clamp(zoomVel, -maxZoomSpeed, maxZoomSpeed);
    setZoom(std::min(zoom + zoomVel * dt, largestZoom));
}
