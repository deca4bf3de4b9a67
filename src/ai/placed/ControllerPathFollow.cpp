/*
 * Leads an entity along a path, with pathPos as the shared measure of progress. postAddElement
 * finds the starting place, and from then on each control step moves pathPos through advanceTo,
 * which also notices the end of the route. In moveAlong the clock drives pathPos and the body is
 * pulled after it; in steerAhead the entity's own position drives pathPos and the entity steers
 * for a point further on. The path must be longer than 0, since both divide by its length.
 */
#include "ai/placed/ControllerPathFollow.h"

#include "ai/DebugLines.h"
#include "ai/Steering.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "profile/DeveloperSwitches.h"
#include "world/elements/ElementPath.h"

#include <limits>

using BGUI::Timer;
using BGUI::Vector2d;
using namespace steering;

ControllerPathFollow::ControllerPathFollow(std::shared_ptr<const ElementPath> route)
    : EntityController(0, 1),
      path(std::move(route))
{
    setFirstPriority(0.55);
}

std::shared_ptr<EntityController> ControllerPathFollow::clone() const
{
    return std::make_shared<ControllerPathFollow>(*this);
}

const BGUI::Path& ControllerPathFollow::spline() const
{
    return path->getPath();
}

void ControllerPathFollow::postAddElement()
{
    pathPos = wrapIfLooping(findClosestPosOnPath2(pathPos));
    if (followType == ContVarPathFollow::steerAlongside) {
        const Vector2d offset = entity->getTurningPoint() - spline().getPos(pathPos);
        // Turning the offset so that the path's heading becomes 90 degrees leaves its sideways
        // part in x. steerAhead lays the same amount off at the heading minus 90.
        sideOffset = rotated(offset, 90 - spline().getDirectionAtPos(pathPos)).x;
    }
}

double ControllerPathFollow::getPriority() const
{
    return finished || pathPos >= 1 ? 0 : getEffectivePriority();
}

void ControllerPathFollow::doControl()
{
    if (followType == ContVarPathFollow::moveAlong)
        moveAlong();
    else if (followType == ContVarPathFollow::steerAhead ||
             followType == ContVarPathFollow::steerAlongside)
        steerAhead();
}

double ControllerPathFollow::wrapIfLooping(double pos) const
{
    // On a loop 1.25 becomes 0.25 and 1 becomes 0, so a looping path never reaches the end that
    // getPriority tests for.
    return loop && pos >= 1 ? pos - std::floor(pos) : pos;
}

void ControllerPathFollow::advanceTo(double pos)
{
    constexpr double arrivalDistance = 40;

    pathPos = wrapIfLooping(pos);
    // The share that is left is turned into world units: a path of length 800 is finished beyond
    // 0.95.
    if (!loop && (1 - pathPos) * spline().getLength() < arrivalDistance)
        finished = true;
}

// Sets the velocities that put the body on its place on the path within one step.
void ControllerPathFollow::moveAlong()
{
    constexpr double catchUpFactor = 1.5;
    constexpr double maxSpin = 400; // degrees per second

    // The maximum speed counts in widths per second here. At 2 and a width of 50 the speed is 100,
    // which on a path of length 1000 adds 0.002 in a step of 0.02 seconds.
    const double speed = getMaxSpeed() * entity->getWidth();
    advanceTo(pathPos + speed / spline().getLength() * Timer::dt);

    const double turn =
        BGUI::angleDifference(spline().getDirectionAtPos(pathPos), entity->getBodyAngle());
    entity->setAngularVel(std::clamp(turn * Timer::inversedt, -maxSpin, maxSpin));

    const Vector2d way = spline().getPos(pathPos) - entity->getTurningPoint();
    // The cap lies above the path speed so that a body left behind can catch up, yet does not leap
    // there in one step.
    entity->setVel(cutToLength(way * Timer::inversedt, catchUpFactor * speed));
}

void ControllerPathFollow::steerAhead()
{
    advanceTo(findClosestPosOnPath2(pathPos));

    const double aim =
        wrapIfLooping(pathPos + aimAheadOfEntity * entity->getWidth() / spline().getLength());
    Vector2d target = spline().getPos(aim);
    if (followType == ContVarPathFollow::steerAlongside)
        target += polar(sideOffset, spline().getDirectionAtPos(aim) - 90);

    entity->goToPos(target, getMaxSpeed(), getAccel(), true);
    if (developerSwitches.showPaths)
        addDebugLine(entity->getTurningPoint(), target, {0, 0.5f, 0, 1});
}

double ControllerPathFollow::findClosestPosOnPath2(double hint) const
{
    return spline().findClosestPosOnPath(entity->getTurningPoint(), loop, hint);
}

// Samples a range in ten steps, then narrows the range to the neighbours of the best sample.
double ControllerPathFollow::findClosestPosOnPath() const
{
    constexpr int steps = 10;

    const Vector2d point = entity->getTurningPoint();
    double best = 0;
    double from = 0;
    double to = 1;
    // Each pass cuts the step to a fifth or less, until it spans at most one unit. For a length of
    // 1000 the steps are 100, 20 and 4 units; a path no longer than 10 skips the search and yields
    // 0.
    for (double step = 1.0 / steps; step * spline().getLength() > 1; step = (to - from) / steps) {
        double bestDistance = std::numeric_limits<double>::max();
        for (int i = 0; i <= steps; ++i) {
            const double sample = from + i * step;
            const double pos = loop ? sample - std::floor(sample) : sample;
            const double distance = (spline().getPos(pos) - point).getR();
            if (distance < bestDistance) {
                bestDistance = distance;
                best = pos;
            }
        }
        // On a loop the range may run below 0 or above 1, and the sampling wraps it, so the search
        // can cross the seam.
        from = loop ? best - step : std::max(best - step, 0.0);
        to = loop ? best + step : std::min(best + step, 1.0);
    }
    return best;
}
