/*
 * Scrolls content by dragging it directly, and keeps it moving after the release. Each axis has a
 * fractional position, desired, which drags set and which updateSelf moves while no drag runs:
 * without snap points the content coasts and springs back from beyond its ends, with them it
 * glides until a point is in the centre of the view. While a drag runs, updateSelf measures its
 * velocity and picks the snap point it heads for. Every update ends by passing the whole pixels of
 * desired on as the content offset.
 */
#include "gui/scrolling/TouchScrollArea.h"

#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "graphics/Shapes.h"
#include "gui/ScreenClip.h"
#include "gui/widgets/WidgetDrawing.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace BGUI {

namespace {

constexpr int dragThreshold = 30; // pixels that a press may wander before it is a drag

// Pixels a second.
constexpr double highestSpeed = 2000;
constexpr double friction = 5000; // lost each second
constexpr double lowestReturnSpeed = 30;
constexpr double returnRate = 10; // share of the remaining distance per second

constexpr double velocityWeight = 0.1; // of the newest measurement
constexpr double flingSeconds = 0.5;   // how far ahead a fling looks for its snap point
constexpr double farthestFling = 200;
constexpr double fullIndicatorDistance = 200; // of hidden content
constexpr int indicatorMargin = 10;

}

void TouchScrollArea::Scroll::setOffset(int newOffset)
{
    offset =
        roundToEvenInt(contentSize < viewSize ? getEnd() / 2 : newOffset); // centred when small
}

bool TouchScrollArea::Scroll::startsDrag(int pointer) const
{
    return canScroll() && std::abs(pointer - anchor) > dragThreshold;
}

// The drag counts from where the pointer crossed the threshold, so that the content does not jump.
void TouchScrollArea::Scroll::startDrag(int pointer)
{
    // With the anchor at 100 and the pointer at 135, the anchor becomes 130 and the drag starts 5
    // pixels long.
    anchor += pointer > anchor ? dragThreshold : -dragThreshold;
}

// Sets where the drag starts from. staysInside moves content caught beyond an end back to that
// end; a snap point may centre the view out there, so with snap points the position is kept.
void TouchScrollArea::Scroll::holdContent(bool staysInside)
{
    offsetAtAnchor = offset;
    if (staysInside)
        clampInt(offsetAtAnchor, 0, getEnd());
}

// The content goes with the pointer, but only half as far beyond its ends.
void TouchScrollArea::Scroll::follow(int pointer)
{
    if (!canScroll())
        return;
    const int distance = pointer - anchor;
    // From offset 50, a distance of 90 goes 40 beyond the start, and desired becomes 50 - 90 + 40
    // - 20 = -20. If the drag began beyond an end already, only the further way is halved.
    const int beyondStart = std::max(distance - std::max(offsetAtAnchor, 0), 0);
    const int beyondEnd = std::min(distance - std::min(offsetAtAnchor - getEnd(), 0), 0);
    const int beyond = beyondStart > -beyondEnd ? beyondStart : beyondEnd;
    desired = offsetAtAnchor - distance + beyond - beyond / 2;
}

void TouchScrollArea::Scroll::measureVelocity()
{
    // Each update moves the velocity a tenth of the way to the newest measurement, which evens out
    // jerky pointer movement: from 0, a step of 10 pixels in 0.02 seconds measures 500 and gives
    // 50. A time step of 0 can't be divided by.
    if (Timer::dt > 0)
        velocity += velocityWeight * ((desired - lastDesired) / Timer::dt - velocity);
    else
        velocity = 0;
}

void TouchScrollArea::Scroll::springBack()
{
    // At 40 pixels beyond an end, a step of 0.02 seconds moves 10 * 40 * 0.02 = 8 pixels. The
    // lowest speed makes the content arrive instead of creeping ever slower, and the limits below
    // stop it exactly at the end.
    const auto step = [](double distance) {
        return std::max(returnRate * distance, lowestReturnSpeed) * Timer::dt;
    };
    if (desired < 0) {
        desired = std::min(desired + step(-desired), 0.0);
        // Otherwise coast would carry the content further out again.
        velocity = 0;
    }
    if (desired > getEnd()) {
        desired = std::max(desired - step(desired - getEnd()), static_cast<double>(getEnd()));
        velocity = 0;
    }
}

void TouchScrollArea::Scroll::coast()
{
    const double speed = std::min(std::abs(velocity), highestSpeed);
    // The lower limit of 0 keeps friction from reversing the movement. From the highest speed it
    // takes 0.4 seconds to stop, over about 400 pixels.
    velocity = std::copysign(std::max(speed - friction * Timer::dt, 0.0), velocity);
    desired += velocity * Timer::dt;
}

void TouchScrollArea::setContentSize(int width, int height)
{
    horizontalScroll.contentSize = width;
    verticalScroll.contentSize = height;
}

void TouchScrollArea::measureView()
{
    horizontalScroll.viewSize = getPixWidth();
    verticalScroll.viewSize = getPixHeight();
}

void TouchScrollArea::setContentPosXImmediate(int x)
{
    // The size may have changed since the last update, and the end of the range depends on it.
    measureView();
    clampInt(x, 0, horizontalScroll.getEnd());
    // The next update sets the offset from desired again, so changing the offset alone would not
    // last.
    horizontalScroll.desired = x;
    horizontalScroll.setOffset(x);
}

void TouchScrollArea::setContentPosYImmediate(int y)
{
    measureView();
    clampInt(y, 0, verticalScroll.getEnd());
    verticalScroll.desired = y;
    verticalScroll.setOffset(y);
}

void TouchScrollArea::addSnapPoint(int x, int y)
{
    snapPoints.emplace_back(x, y);
}

// Also returns the view to the start of the content and stops its movement.
void TouchScrollArea::clearSnapPoints()
{
    snapPoints.clear();
    currentSnapPoint = -1;
    forceSnapPoint = -1;
    for (Scroll* scroll : {&horizontalScroll, &verticalScroll})
        scroll->offset = scroll->desired = scroll->lastDesired = scroll->velocity = 0;
}

void TouchScrollArea::getSnapPoint(int index, int& x, int& y) const
{
    // An invalid index leaves x and y as they were, so the caller has to initialise them.
    if (!isSnapPoint(index))
        return;
    x = truncateToInt(snapPoints[index].x);
    y = truncateToInt(snapPoints[index].y);
}

void TouchScrollArea::setSnapPointImmediate(int index)
{
    if (!isSnapPoint(index))
        return;
    measureView();
    currentSnapPoint = index;
    // Otherwise the next update would glide away to a point forced earlier.
    forceSnapPoint = -1;
    centreViewOn(snapPoints[index]);
    applyDesired();
}

// A forced point takes precedence over the one chosen from a drag, until a new drag drops it.
void TouchScrollArea::setForceSnapPoint(int index)
{
    forceSnapPoint = index;
    clampInt(forceSnapPoint, 0, getNumSnapPoints() - 1);
}

void TouchScrollArea::setHasScrollingIndicators(bool on, float alpha, float size)
{
    hasScrollingIndicators = on;
    indicatorAlpha = alpha;
    indicatorSize = size;
}

void TouchScrollArea::messageMousePressed(int x, int y, int button)
{
    dragging = false;
    horizontalScroll.anchor = x - getPixPosX();
    verticalScroll.anchor = y - getPixPosY();
    Window::messageMousePressed(x, y, button);
}

void TouchScrollArea::messageMouseDrag(int x, int y, int button, bool moved)
{
    const int pointerX = x - getPixPosX();
    const int pointerY = y - getPixPosY();
    if (!dragging)
        startDrag(pointerX, pointerY);
    if (dragging) {
        horizontalScroll.follow(pointerX);
        verticalScroll.follow(pointerY);
    }
    Window::messageMouseDrag(x, y, button, moved);
}

void TouchScrollArea::startDrag(int pointerX, int pointerY)
{
    const bool alongX = horizontalScroll.startsDrag(pointerX);
    const bool alongY = verticalScroll.startsDrag(pointerY);
    if (!alongX && !alongY)
        return;

    // Crossing the threshold in one direction is enough for both axes to follow the pointer.
    dragging = true;
    if (alongX)
        horizontalScroll.startDrag(pointerX);
    if (alongY)
        verticalScroll.startDrag(pointerY);
    horizontalScroll.holdContent(snapPoints.empty());
    verticalScroll.holdContent(snapPoints.empty());
}

void TouchScrollArea::messageMouseReleased(int x, int y, int button)
{
    dragging = false;
    Window::messageMouseReleased(x, y, button);
}

void TouchScrollArea::messageMouseReleasedOut(int x, int y, int button)
{
    dragging = false;
    Window::messageMouseReleasedOut(x, y, button);
}

void TouchScrollArea::updateSelf()
{
    Window::updateSelf();
    measureView();

    if (dragging) {
        forceSnapPoint = -1;
        horizontalScroll.measureVelocity();
        verticalScroll.measureVelocity();
        chooseSnapPoint();
    } else {
        if (snapPoints.empty()) {
            horizontalScroll.springBack();
            verticalScroll.springBack();
        } else {
            glideToSnapPoint();
        }
        horizontalScroll.coast();
        verticalScroll.coast();
    }

    applyDesired();
    // Stored last, so that measureVelocity can compare it in the next update with what drags have
    // made of desired by then.
    horizontalScroll.lastDesired = horizontalScroll.desired;
    verticalScroll.lastDesired = verticalScroll.desired;
}

// Only the offsets lose their fractions. desired keeps them, so movement of less than a pixel an
// update still adds up.
void TouchScrollArea::applyDesired()
{
    setContentX(truncateToInt(horizontalScroll.desired));
    setContentY(truncateToInt(verticalScroll.desired));
}

Vector2d TouchScrollArea::getViewCentre() const
{
    return {horizontalScroll.desired + getPixWidth() / 2,
            verticalScroll.desired + getPixHeight() / 2};
}

void TouchScrollArea::centreViewOn(const Vector2d& point)
{
    horizontalScroll.desired = point.x - getPixWidth() / 2;
    verticalScroll.desired = point.y - getPixHeight() / 2;
}

// Chooses the snap point nearest to where the fling would end.
void TouchScrollArea::chooseSnapPoint()
{
    // At 300 pixels a second the aim is 150 pixels ahead of the view's centre, so a quick short
    // drag can reach the next point. Of equally near points the first wins, and without points the
    // index becomes -1.
    Vector2d fling(horizontalScroll.velocity, verticalScroll.velocity);
    fling *= flingSeconds;
    fling.boundR(1, farthestFling);
    const Vector2d aim = getViewCentre() + fling;

    const auto nearest = std::ranges::min_element(
        snapPoints, {}, [&](const Vector2d& point) { return (point - aim).getR(); });
    currentSnapPoint =
        nearest == snapPoints.end() ? -1 : static_cast<int>(nearest - snapPoints.begin());
}

// Needs at least one snap point, which updateSelf checks, because index 0 is the fallback.
void TouchScrollArea::glideToSnapPoint()
{
    constexpr double atRest = 0.1; // pixels from the point
    constexpr double arrived = 1;

    if (isSnapPoint(forceSnapPoint))
        currentSnapPoint = forceSnapPoint;
    else if (!isSnapPoint(currentSnapPoint))
        currentSnapPoint = 0;

    const Vector2d target = snapPoints[currentSnapPoint];
    const Vector2d centre = getViewCentre();
    const double distance = (target - centre).getR();
    if (distance <= atRest)
        return;

    const double speed = std::clamp(returnRate * distance, lowestReturnSpeed, highestSpeed);
    // At a distance of 100 the speed is 1000, so 0.02 seconds cover 20 pixels, a part of 0.2.
    const double part = std::min(speed * Timer::dt / distance, 1.0); // never past the point
    centreViewOn(centre + (target - centre) * part);
    // currentSnapPoint still holds the point, so later updates finish the last pixel without the
    // force.
    if (distance * (1 - part) < arrived)
        forceSnapPoint = -1;
    horizontalScroll.velocity = 0;
    verticalScroll.velocity = 0;
}

void TouchScrollArea::draw()
{
    std::optional<ScreenClip> clip;
    if (clipOutside)
        clip.emplace(screenRect(*this));
    Window::draw();
    if (hasScrollingIndicators)
        drawIndicators();
}

// An indicator fades out as the content nears that end.
void TouchScrollArea::drawIndicators()
{
    const double half = indicatorSize / 2;
    const double middle = (getTop() + getBottom()) / 2;
    const auto drawArrow = [&](double tip, double base, int hidden) {
        if (hidden < 1)
            return;
        // With 50 pixels hidden the arrow has a quarter of its full alpha; from 200 on it has all
        // of it.
        const double alpha =
            indicatorAlpha * getOpacity() * std::min(hidden / fullIndicatorDistance, 1.0);
        // The first and last corners coincide, which makes the quad a triangle.
        Shapes::instance().drawFillQuad(nullptr, tip, middle, base, middle - half, base,
                                        middle + half, tip, middle, 1, 1, 1, alpha);
    };

    const double left = getLeft() + indicatorMargin;
    const double right = getRight() - indicatorMargin;
    drawArrow(left, left + half, getContentX());
    drawArrow(right, right - half, horizontalScroll.getEnd() - getContentX());
}

}
