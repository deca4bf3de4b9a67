/*
 * Turns one held finger into a nub position within an outline. touchEvent takes the finger and
 * places both, and update then moves them each frame: the outline trails a finger that has left
 * it, and without a finger the nub springs back. A fixed joystick has its outline put back at its
 * home each time, so only a floating one travels.
 */
#include "play/controls/VirtualJoystick.h"

#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "gui/Manager.h"
#include "gui/widgets/WidgetDrawing.h"
#include "profile/Options.h"

#include <algorithm>

using BGUI::Manager;
using BGUI::Timer;
using BGUI::Vector2d;

namespace {

constexpr double smallestEdgeInches = 0.05;
constexpr double tabletNubDiameter = 75;

// How close the outline may come to the edges of the screen.
Vector2d getMargins()
{
    constexpr int least = 6;

    const int halfLeftInset = Manager::getSafeAreaInsetLeftRender() / 2;
    // A left inset of 88 gives margins of 44 and 6. With one of 12 or less, the bottom inset
    // counts instead.
    if (halfLeftInset > least)
        return Vector2d(halfLeftInset, least);
    return Vector2d(least, std::max(Manager::getSafeAreaInsetBottomRender() / 2, least));
}

}

BGUI::ClipRect squareAround(const Vector2d& centre, double size)
{
    const int left = static_cast<int>(centre.x - size / 2);
    const int top = static_cast<int>(centre.y - size / 2);
    // Adding the size to the truncated corner keeps the drawn size steady while the centre moves
    // by fractions of a pixel.
    return {left, top, static_cast<int>(left + size), static_cast<int>(top + size)};
}

VirtualJoystick::VirtualJoystick()
    : nubDiameter(Options::isIPad() ? tabletNubDiameter : nubImage.getWidth())
{
    updateJoystickSize();
}

int VirtualJoystick::getStandardEdgeDistLeftRightPreSafeInset()
{
    // On a screen 6 inches and 2400 pixels wide, this gives 20 pixels.
    return BGUI::roundToInt(smallestEdgeInches / Manager::getPhysicalWidthInches() *
                            Options::instance().getWidth());
}

int VirtualJoystick::getStandardEdgeDistLeft()
{
    return std::max(getStandardEdgeDistLeftRightPreSafeInset(),
                    Manager::getSafeAreaInsetLeftRender());
}

int VirtualJoystick::getStandardEdgeDistRight()
{
    return std::max(getStandardEdgeDistLeftRightPreSafeInset(),
                    Manager::getSafeAreaInsetRightRender());
}

// A larger device is held higher up, so the thumbs rest farther from its bottom edge.
int VirtualJoystick::getStandardEdgeDistBottom()
{
    const double height = Manager::getPhysicalHeightInches();
    // A height of 3 inches or less gives the smallest distance, 5.8 inches or more give 1.15, and
    // it rises evenly between them.
    const double inches =
        std::clamp((height - 3) / 2.8 * 1.1 + smallestEdgeInches, smallestEdgeInches, 1.15);
    return std::max(BGUI::roundToInt(inches / height * Options::instance().getHeight()),
                    Manager::getSafeAreaInsetBottomRender());
}

void VirtualJoystick::setForceSide(int side)
{
    forcedSide = side;
    isOnLeft = side != rightSide;
}

void VirtualJoystick::touchEvent(const BGUI::DEvent& event)
{
    const bool isInLeftHalf = event.touchX < Options::instance().getWidth() / 2;
    // The half of the screen matters only when the touch begins; a held finger may cross the
    // middle.
    if (!touch.follow(event, forcedSide != (isInLeftHalf ? rightSide : leftSide)))
        return;

    const Vector2d& pos = touch.getPos();
    if (event.touchPhase == BGUI::DEvent::touchBegan) {
        isOnLeft = isInLeftHalf;
        // The outline comes first, since the nub is bounded around its centre.
        setOutlineCenter(pos.x, pos.y);
    }
    setNubCenter(pos.x, pos.y);
}

Vector2d VirtualJoystick::getHome(bool onLeft) const
{
    const Options& options = Options::instance();
    const double radius = outlineDiameter / 2;
    return {onLeft ? radius + leftDistance : options.getWidth() - radius - leftDistance,
            options.getHeight() - radius - bottomDistance};
}

void VirtualJoystick::setOutlineCenter(double x, double y)
{
    const Options& options = Options::instance();
    const double radius = outlineDiameter / 2;
    const Vector2d least = getMargins() + Vector2d(radius, radius);

    // A fixed joystick ignores the given point, which is why callers may pass 0, 0. The clamp
    // below keeps the whole outline, not just its centre, within the margins.
    outlineCentre = options.getJoystickFloating() ? Vector2d(x, y) : getHome(isOnLeft);
    BGUI::clampDouble(outlineCentre.x, least.x, options.getWidth() - least.x);
    BGUI::clampDouble(outlineCentre.y, least.y, options.getHeight() - least.y);
}

double VirtualJoystick::getTravel() const
{
    // A nub larger than the outline can't move at all, instead of getting a negative range.
    return std::max((outlineDiameter - nubDiameter) / 2, 0.0);
}

void VirtualJoystick::setNubCenter(double x, double y)
{
    Vector2d offset = Vector2d(x, y) - outlineCentre;
    offset.boundR(0, getTravel());
    nubCentre = outlineCentre + offset;
}

void VirtualJoystick::updateJoystickSize()
{
    const double size = Options::instance().getJoystickSize();
    // A size of 0.5 gives 170 pixels on a tablet and 250 elsewhere.
    setOutlineDiameter(Options::isIPad() ? 90 + 160 * size : 150 + 200 * size);
}

void VirtualJoystick::reset()
{
    touch.letGo();
    const Vector2d home = getHome(true);
    setOutlineCenter(std::trunc(home.x), std::trunc(home.y));
    nubCentre = outlineCentre;
}

void VirtualJoystick::updatePaused()
{
    constexpr double longAgo = 500; // seconds; it goes home as soon as its nub is at rest

    updateJoystickSize();
    touch.letGo();
    if (Options::instance().getJoystickFloating()) {
        idleTime = longAgo;
        return;
    }
    setOutlineCenter(0, 0);
    nubCentre = outlineCentre;
}

void VirtualJoystick::update()
{
    updateJoystickSize();
    if (!Options::instance().getJoystickFloating())
        setOutlineCenter(0, 0);

    if (touch.isHeld())
        followTouch();
    else
        springBack();
}

void VirtualJoystick::followTouch()
{
    constexpr double followSpeed = 150;

    idleTime = 0;
    const Vector2d& pos = touch.getPos();
    Vector2d way = pos - outlineCentre;
    // Travel plus half a nub is the outline's radius, so the outline starts to trail when the
    // finger leaves it. With an outline of 250 and a nub of 75, that is 87.5 + 37.5 = 125 pixels
    // from the centre.
    if (way.getR() - getTravel() > nubDiameter / 2) {
        way.setR(followSpeed * Timer::dt);
        setOutlineCenter(outlineCentre.x + way.x, outlineCentre.y + way.y);
    }
    setNubCenter(pos.x, pos.y);
}

void VirtualJoystick::springBack()
{
    constexpr double returnSpeed = 300;
    constexpr double atRest = 0.001;
    constexpr double secondsUntilHome = 1;

    Vector2d way = outlineCentre - nubCentre;
    // Bounding the step lets the last one cover just what is left, so the nub doesn't overshoot
    // the centre.
    way.boundR(0, returnSpeed * Timer::dt);
    nubCentre += way;

    // Any step that still moves the nub starts the count again, so the second until home runs from
    // when it has come to rest.
    idleTime = way.getR() < atRest ? idleTime + Timer::dt : 0;
    if (idleTime > secondsUntilHome)
        reset();
}

void VirtualJoystick::draw() const
{
    const BGUI::Colour tint = BGUI::grey(1, 0.65 * drawOpacity);
    outlineImage.drawStretched(squareAround(outlineCentre, outlineDiameter), tint);
    nubImage.drawStretched(squareAround(nubCentre, nubDiameter), tint);
}
