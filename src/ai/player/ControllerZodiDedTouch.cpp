// Touch control: the creature chases a touched prey or swims to a touched point.
#include "ai/player/ControllerZodiDed.h"

#include "ai/PlayerControls.h"
#include "ai/Steering.h"
#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "graphics/SpriteToScreen.h"
#include "gui/input/MultiTouchTracker.h"
#include "profile/Options.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

using BGUI::Vector2d;
using namespace steering;

namespace {

Vector2d toWorld(const SpriteToScreen& view, const Vector2d& pixel)
{
    return {view.screenToSpriteX(pixel.x), view.screenToSpriteY(pixel.y)};
}

// The width of a fingertip in pixels: inches times the usual pixels per inch.
double fingerWidth()
{
    // Gives 99 pixels on an iPad and 146.7 elsewhere.
    return Options::isIPad() ? 0.75 * 132 : 0.45 * 326;
}

}

// Leaves chasing as it is: with touchTarget empty, doControlTouchEntity finds no prey and coasts,
// and without straightToPoint so does doControlTouchPoint.
void ControllerZodiDed::resetControls()
{
    touchTarget.reset();
    straightToPoint = false;
}

const SpriteCamera* ControllerZodiDed::getCamera() const
{
    return playerControls ? playerControls->getPlayerCamera(*entity) : nullptr;
}

SpriteToScreen ControllerZodiDed::getView() const
{
    const SpriteCamera* const camera = getCamera();
    return camera ? ElementEngine::plainView(*camera, {}) : SpriteToScreen();
}

std::optional<Vector2d> ControllerZodiDed::findTouch(TouchChoice choice) const
{
    // Without a camera no touch is reported. aimAtTouch uses the camera unchecked, so it must be
    // given only pixels found here.
    if (!getCamera())
        return {};

    const Vector2d size(Options::instance().getGameWidth(), Options::instance().getGameHeight());
    const auto distanceOf = [&](const Vector2d& pixel) {
        return choice == TouchChoice::nearestToViewCentre
                   ? (pixel - size / 2).getR()
                   : (toWorld(getView(), pixel) - entity->getPos()).getR();
    };

    std::optional<Vector2d> nearest;
    const auto consider = [&](const BGUI::MultiTouch& touch) {
        const auto pixel = playerControls->toPlayerView(
            *entity, Vector2d(touch.startX, touch.startY), Vector2d(touch.x, touch.y));
        if (!pixel || pixel->x < 0 || pixel->y < 0 || pixel->x >= size.x || pixel->y >= size.y)
            return;
        // The strict comparison lets the earlier touch win a tie, and resting fingers are
        // considered before finished taps.
        if (!nearest || distanceOf(*pixel) < distanceOf(*nearest))
            nearest = Vector2d(BGUI::roundToInt(pixel->x), BGUI::roundToInt(pixel->y));
    };

    BGUI::MultiTouchTracker& touches = BGUI::MultiTouchTracker::instance();
    touches.resetIterateTouches();
    while (const BGUI::MultiTouch* const touch = touches.iterateTouches())
        consider(*touch);

    // A tap that began and ended since the last update counts as a touch in this one.
    touches.resetIterateFinishedTouches();
    while (const BGUI::MultiTouch* const touch = touches.iterateFinishedTouches()) {
        if (touch->isNew)
            consider(*touch);
    }
    return nearest;
}

// Goes on with the last aim in frames without a touch. The two flags advance in order, first in
// the water and then out of it, to tell when a jump has been made.
void ControllerZodiDed::doControlPoint(const std::optional<Vector2d>& pixel)
{
    // Counted before aimAtTouch sets it to 0, so the time runs from the last frame with a touch.
    timeSinceTouch += BGUI::Timer::dt;
    if (pixel)
        aimAtTouch(*pixel);
    else if (entity->isUnderwater())
        underwaterSinceTouch = true;
    else if (underwaterSinceTouch)
        leftWaterSinceTouch = true;

    if (chasing)
        doControlTouchEntity();
    else
        doControlTouchPoint();
}

// Runs in every frame while a finger rests on the screen, so the aim follows the finger.
void ControllerZodiDed::aimAtTouch(const Vector2d& pixel)
{
    touchPoint = toWorld(getView(), pixel);
    // Half a fingertip, turned from pixels into world units: at zoom 2 on an iPad, 0.5 * 2 * 99 =
    // 99.
    const double radius = 0.5 * getCamera()->getZoom() * fingerWidth();
    const auto prey = level->getElementEngine()->getClosestTouch(*this, touchPoint, radius);

    chasing = prey && !hasAirControl();
    if (chasing) {
        touchTarget = elementEntityOf(prey);
    } else {
        straightToPoint = true;
        // Moves along while the finger rests, so isDoneWithTouchPoint judges the way from the last
        // touch, not from the first.
        touchStartPos = entity->getPos();
    }
    timeSinceTouch = 0;

    // A touch in mid-jump counts that jump as the attempt to reach it.
    const double depth = entity->getDistanceUnderwater();
    // Y grows downwards, so a negative velocity means rising. At depth -40 a rising creature is in
    // mid-jump and a falling one is not; at -150 both are.
    const bool midJump =
        level->sideScroll && depth <= 0 && (depth < -100 || entity->getVel().y < 0);
    underwaterSinceTouch = midJump || entity->isUnderwater();
    leftWaterSinceTouch = midJump;
}

bool ControllerZodiDed::hasJumpedAndFallenBack() const
{
    return leftWaterSinceTouch && entity->isUnderwater();
}

void ControllerZodiDed::doControlTouchEntity()
{
    constexpr double chaseSeconds = 1.5;

    const std::shared_ptr<ElementEntity> prey = touchTarget.lock();
    // A jump can miss only prey that is out of the water; falling back does not end the chase of
    // prey in the water.
    const bool missed = prey && !prey->isUnderwater() && hasJumpedAndFallenBack();
    if (prey && !missed && !prey->getBeingEaten() && !entityWayOffscreen(*prey) &&
        timeSinceTouch <= chaseSeconds) {
        touchGoToPoint(prey->getPos());
    } else {
        // Makes the end final: later frames find no prey and coast until a touch picks a new one.
        touchTarget.reset();
        coast();
    }
}

bool ControllerZodiDed::entityWayOffscreen(const ElementEntity& other) const
{
    // With radii 20 and 40 the margin is 60. If the view begins at x = 0, prey at -50 is still
    // chased and prey at -61 is not.
    const double margin = 1.5 * std::max(entity->getRadius(), other.getRadius());
    const SpriteToScreen view = getView();
    const Vector2d pos = other.getPos();
    return pos.x + margin < view.getSpriteLeft() || pos.x - margin > view.getSpriteRight() ||
           pos.y + margin < view.getSpriteTop() || pos.y - margin > view.getSpriteBottom();
}

void ControllerZodiDed::doControlTouchPoint()
{
    // Once false it stays false until the next touch, even if the creature drifts back from the
    // point.
    straightToPoint = straightToPoint && !isDoneWithTouchPoint();
    recentDirectSteering = true;
    if (straightToPoint)
        touchGoToPoint(touchPoint);
    else
        coast();
}

// Returns whether the creature has reached the point, passed it or given up on it.
bool ControllerZodiDed::isDoneWithTouchPoint() const
{
    constexpr double swimSeconds = 1.2;
    constexpr double arrivalDistance = 2;
    constexpr double oneJumpHeight = 50; // a higher point gets one jump only

    const double height = getHeightAboveWater(touchPoint);
    // After the fall back, a point 60 above the water is given up at once, while one at 30 may be
    // tried again within the 1.2 seconds.
    if (timeSinceTouch > swimSeconds || (height >= oneJumpHeight && hasJumpedAndFallenBack()))
        return true;

    const Vector2d wholeWay = touchPoint - touchStartPos;
    const Vector2d restOfWay = touchPoint - entity->getPos();
    if (wholeWay.getR() < arrivalDistance || restOfWay.getR() < arrivalDistance)
        return true;
    // Above the water only the sideways way counts: from x = 0 to a point at 100, a creature at
    // 110 has 100 and -10, so it has passed.
    if (height > 0)
        return BGUI::differentSign(wholeWay.x, restOfWay.x);
    // Turns the whole way onto the positive x axis, so a negative rest means the point lies
    // behind. From (0, 0) to (0, 100), a creature at (5, 110) gets x = -10 and is done.
    return rotated(restOfWay, -wholeWay.getTheta()).x < 0;
}
