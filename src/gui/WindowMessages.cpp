/*
 * Finds the child under the pointer and hands pointer messages, events and activation down the
 * window tree. A pointer handler receives parent pixels, converts them once with `toOwn` and
 * passes the result to its children, for whom these are parent pixels again. Between messages,
 * `mouseInside` and `mouseDownIn` remember which windows still have an exit or a release to come.
 * Handlers may change the tree, so loops that send messages use a ChildWalk, and a child is
 * checked again before it is used after its callback.
 */
#include "core/math/Geometry.h"
#include "core/time/Timer.h"
#include "gui/ChildWalk.h"
#include "gui/Transition.h"
#include "gui/Window.h"
#include "gui/input/DEvent.h"

#include <algorithm>
#include <limits>

namespace BGUI {

namespace {

// A coordinate that lies outside every window, except those that cover the whole screen.
constexpr int farAway = -10000;

// The right and bottom edges are outside, so windows that touch do not both claim a point: one at
// 0 with width 100 takes 0 to 99, and its neighbour at 100 takes 100.
template <class T>
bool isWithin(T x, T y, T left, T top, T right, T bottom)
{
    return x >= left && x < right && y >= top && y < bottom;
}

}

bool Window::dontCheckContains() const
{
    return !visible || transition || (parent && parent->transition);
}

bool Window::contains(int x, int y) const
{
    if (const auto decided = containsAnyPoint())
        return *decided;

    // The hit shape is stored from the window's corner, but the point is in the parent's pixels. A
    // window at 50 with an inner rectangle from 10 to 30 is hit from 60 to 79.
    const int left = getPixPosX();
    const int top = getPixPosY();
    switch (hitShape) {
    case HitShape::circle:
        return distanceBetweenPoints(x, y, left + circleX, top + circleY) <= circleRadius;
    case HitShape::innerRectangle:
        return isWithin(x, y, left + hitLeft, top + hitTop, left + hitRight, top + hitBottom);
    default:
        return isWithin(x, y, left, top, left + getPixWidth(), top + getPixHeight());
    }
}

bool Window::contains(double x, double y) const
{
    if (const auto decided = containsAnyPoint())
        return *decided;

    return isWithin(x, y, getVirtPosX(), getVirtPosY(), getVirtPosX() + getVirtWidth(),
                    getVirtPosY() + getVirtHeight());
}

// Returns the result of contains() if it does not depend on the point.
std::optional<bool> Window::containsAnyPoint() const
{
    // The order sets the priority: `neverContains` beats everything, and a full-screen window that
    // is always active is hit even while it is hidden or in a transition.
    if (neverContains)
        return false;
    if (fullScreenContains)
        return alwaysActive || !dontCheckContains();
    if (dontCheckContains())
        return false;
    return std::nullopt;
}

double Window::getContainsDistance(int x, int y) const
{
    double middleX = getPixWidth() * 0.5;
    double middleY = getPixHeight() * 0.5;
    if (hitShape == HitShape::circle) {
        middleX = circleX;
        middleY = circleY;
    } else if (hitShape == HitShape::innerRectangle) {
        middleX = (hitRight - hitLeft) * 0.5;
        middleY = (hitBottom - hitTop) * 0.5;
    }
    return distanceBetweenPoints(x, y, getPixPosX() + middleX, getPixPosY() + middleY);
}

void Window::setContainCircle(int x, int y, int radius)
{
    hitShape = HitShape::circle;
    circleX = x;
    circleY = y;
    circleRadius = radius;
}

void Window::setContainRect(int left, int top, int right, int bottom)
{
    hitShape = HitShape::innerRectangle;
    hitLeft = left;
    hitTop = top;
    hitRight = right;
    hitBottom = bottom;
}

bool Window::someChildContains(int x, int y) const
{
    const Point own = toOwn(x, y);
    return std::ranges::any_of(children,
                               [&](const Window* child) { return child->contains(own.x, own.y); });
}

bool Window::someChildIsActive() const
{
    return std::ranges::any_of(children, &Window::isActive);
}

Window* Window::getClosestContains(int x, int y) const
{
    Window* closest = nullptr;
    double least = std::numeric_limits<double>::infinity();
    for (Window* child : children) {
        if (!child->contains(x, y))
            continue;
        const double distance = child->getContainsDistance(x, y);
        // Strictly less, so of two children at the same distance the upper one wins, as the list
        // starts at the top.
        if (distance < least) {
            least = distance;
            closest = child;
        }
    }
    return closest;
}

// The child that the pointer is over.
Window* Window::childAt(Point own) const
{
    if (useClosestContains)
        return getClosestContains(own.x, own.y);

    const auto child = std::ranges::find_if(
        children, [&](const Window* child) { return child->contains(own.x, own.y); });
    return child == children.end() ? nullptr : *child;
}

// Remembers the pointer as a fraction of the window's size, for placing the tooltip: 50 pixels
// into a width of 200 is stored as 0.25.
Window::Point Window::trackPointer(int x, int y)
{
    const Point own = toOwn(x, y);
    mouseVirtX = curPixToVirtX(own.x);
    mouseVirtY = curPixToVirtY(own.y);
    return own;
}

void Window::messageMouseMove(int x, int y, int button, bool moved)
{
    const Point own = trackPointer(x, y);
    if (getMouseIgnoreChildren()) {
        // The window's own gesture now owns the pointer. No ordinary child is hit at `farAway`, so
        // one that is still pressed gets a release outside and does not take it for a click.
        releaseIterate(farAway, farAway, button);
        return;
    }

    Window* target = childAt(own);
    if (target)
        target->messageMouseMove(own.x, own.y, button, moved);
    enterAndExit(target, own, button);
}

void Window::messageMouseDrag(int x, int y, int button, bool moved)
{
    const Point own = trackPointer(x, y);
    if (getMouseIgnoreChildren()) {
        releaseIterate(farAway, farAway, button);
        return;
    }

    // Only the children that were pressed get the drag, wherever the pointer is.
    ChildWalk walk(*this, ChildWalk::Order::fromTop);
    while (Window* child = walk.next())
        if (child->isMouseDownIn())
            child->messageMouseDrag(own.x, own.y, button, moved);
    // Looked up only after the walk, because the drag callbacks may have moved or removed
    // children.
    enterAndExit(childAt(own), own, button);
}

// Sends enter and exit messages, given the child that the pointer is now over, or null.
void Window::enterAndExit(Window* target, Point own, int button)
{
    // The target may have left during the message it was just sent, so membership is tested before
    // its flag is read. The new child hears of the enter before the old one hears of the exit.
    if (isChild(target) && !target->mouseInside)
        target->messageMouseEnter(own.x, own.y, button);

    ChildWalk walk(*this, ChildWalk::Order::fromTop);
    while (Window* child = walk.next())
        if (child != target && child->mouseInside)
            child->messageMouseExit(own.x, own.y, button);
}

void Window::messageMouseEnter(int x, int y, int button)
{
    mouseInside = true;
    if (button == 0)
        startTooltipTimer();
}

void Window::messageMouseExit(int x, int y, int button)
{
    mouseInside = false;
    resetTooltipTimer();
    if (getMouseIgnoreChildren())
        releaseIterate(farAway, farAway, button);
    else
        enterAndExit(nullptr, toOwn(x, y), button);
}

void Window::messageMousePressed(int x, int y, int button)
{
    mouseDownIn = true;
    heldTime = 0;
    resetTooltipTimer();

    // A screen that waits for its turn is still hidden, but takes the presses. Its buttons must not.
    if (getMouseIgnoreChildren() || !visible) {
        releaseIterate(farAway, farAway, button);
        return;
    }

    const Point own = toOwn(x, y);
    Window* target = nullptr;
    const auto press = [&](Window* child) {
        // Set before the message, so that the walk below neither presses a second child nor
        // deactivates this one, whatever the callback does.
        target = child;
        child->messageMousePressed(own.x, own.y, button);
        if (isChild(child))
            child->setActive(true);
    };

    // The nearest child is pressed ahead of the walk, which then only deactivates the others. If
    // no child is hit, all of them are deactivated.
    if (useClosestContains)
        if (Window* closest = getClosestContains(own.x, own.y))
            press(closest);

    ChildWalk walk(*this, ChildWalk::Order::fromTop);
    while (Window* child = walk.next()) {
        if (!target && !useClosestContains && child->contains(own.x, own.y))
            press(child);
        else if (child != target)
            child->setActive(false);
    }

    // Waits until the walk is over, and checks again that the press did not remove the target.
    if (isChild(target) && target->mouseMoveToTop)
        moveChildToTop(target);
}

void Window::messageMouseReleased(int x, int y, int button)
{
    endPress(x, y, button);
}

void Window::messageMouseReleasedOut(int x, int y, int button)
{
    endPress(x, y, button);
}

void Window::endPress(int x, int y, int button)
{
    // `releaseIterate` reads this flag again after the release message. An override that skips the
    // base version leaves it set and gets a release outside as well.
    mouseDownIn = false;
    heldTime = 0;
    const Point own = toOwn(x, y);
    releaseIterate(own.x, own.y, button);
}

// The first child under the pointer gets a release if it was pressed, and otherwise a drop. Every other
// pressed child gets a release outside. With `useClosestContains` the nearest child comes first, and drops
// go on until a pressed one gets its release.
void Window::releaseIterate(int x, int y, int button)
{
    // Example: an unpressed child lies over the pressed one, both under the pointer. From the top,
    // the upper gets the drop and the lower a release outside. With `useClosestContains`, the drop
    // leaves `handled` false, so the pressed child still gets its normal release.
    bool handled = false;
    ChildWalk walk = useClosestContains ? ChildWalk(*this, Point{x, y})
                                        : ChildWalk(*this, ChildWalk::Order::fromTop);
    while (Window* child = walk.next()) {
        if (child->contains(x, y)) {
            if (child->isMouseDownIn()) {
                if (handled)
                    child->messageMouseReleasedOut(x, y, button);
                else
                    child->messageMouseReleased(x, y, button);
                handled = true;
            } else if (!handled) {
                child->messageMouseDrop(x, y, button);
                handled = !useClosestContains;
            }
        }
        // Reached mainly by pressed children that the pointer has left. The callbacks above may
        // have removed the child, hence the check before it is touched.
        if (walk.isStillHere() && child->isMouseDownIn())
            child->messageMouseReleasedOut(x, y, button);
    }
}

void Window::messageMouseDrop(int x, int y, int button)
{
    // An enter with the button held does not start the timer, so the drop does.
    startTooltipTimer();
    const Point own = toOwn(x, y);
    if (Window* target = childAt(own))
        target->messageMouseDrop(own.x, own.y, button);
}

void Window::messageCallback(DEvent& event)
{
    ChildWalk walk(*this, ChildWalk::Order::fromTop);
    while (Window* child = walk.next())
        if (child->activeAtUpdate && child->visible && !child->transition)
            child->messageCallback(event);
}

void Window::setVisible(bool on)
{
    if (on && !visible)
        messageBecomeVisible();
    if (!on && visible)
        messageBecomeInvisible();
    visible = on;
}

void Window::setActive(bool on)
{
    if (on && !active)
        messageActivate();
    if (!on && active) {
        // A window that is always active gets no callback and stays active, but its children are
        // deactivated all the same.
        if (!alwaysActive)
            messageDeactivate();
        ChildWalk walk(*this, ChildWalk::Order::fromBottom);
        while (Window* child = walk.next())
            child->setActive(false);
    }
    active = on || alwaysActive;
}

void Window::setActiveWholePath()
{
    if (parent)
        parent->setActiveWholePath();
    setActive(true);
}

void Window::setAlwaysActive(bool on)
{
    // Must be stored first, because `setActive` reads it: only with the flag already cleared can
    // the window really become inactive.
    alwaysActive = on;
    setActive(on);
}

void Window::setTooltip(bool on, const std::string& text)
{
    hasTooltip = on;
    tooltipText = text;
}

void Window::resetTooltipTimer()
{
    tooltipTimerRunning = false;
    tooltipTimer = 0;
}

void Window::updateTooltip()
{
    const bool wasVisible = tooltipVisible;
    tooltipVisible = false;
    if (!hasTooltip || !tooltipTimerRunning)
        return;

    tooltipTimer += Timer::instance().getWindowingDeltaT();
    tooltipVisible = tooltipTimer > tooltipVisibleAfter;
    // The position is taken once, when the delay runs out, so the tooltip does not follow the
    // pointer. With the default of 0.7 and updates of 0.25 seconds, that is the third update, at
    // 0.75.
    if (tooltipVisible && !wasVisible) {
        tooltipPosX = mouseVirtX;
        tooltipPosY = mouseVirtY;
    }
}

}
