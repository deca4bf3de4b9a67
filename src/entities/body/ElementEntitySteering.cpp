/*
 * Steers an entity by giving its body thrust and spin. goToPos has turnAndAim turn the heading
 * towards the target and then accelerates along the direction it returns; turnToAngle works out
 * this step's spin through a Turn, by top-down or side-scrolling rules. Turns too wide for that
 * are handled as flips: at once in the top-down case, through turnFlip in the other. Angles are in
 * degrees and grow counterclockwise. setTurnSpeed needs a body, which its callers check first.
 */
#include "entities/ElementEntity.h"

#include "core/math/Angles.h"
#include "core/math/Numbers.h"
#include "core/math/Vectors.h"
#include "core/time/Timer.h"
#include "entities/body/EntityForceHardTurn.h"
#include "entities/look/VisualRep.h"

#include <algorithm>

using BGUI::angleBetween;
using BGUI::angleDifference;
using BGUI::Timer;
using BGUI::Vector2d;

namespace {

// Returns 0 for a heading that points to the right, and 180 otherwise.
double sideOf(double heading)
{
    return angleBetween(heading, 0) < 90 ? 0 : 180;
}

// One step of turning towards an angle. Speeds are in degrees a second.
struct Turn {
    double target;
    double heading;
    double speed;
    double accel;
    double maxSpeed;

    double remaining() const { return angleDifference(target, heading); }

    // Returns the turn that would be left if the entity began to brake now.
    double remainingAfterBraking() const
    {
        // The braking distance, speed squared over twice the acceleration, with the sign of the
        // speed: at 100 degrees a second and an acceleration of 200 it is 25 degrees.
        const double brakingTurn = accel != 0 ? speed * std::abs(speed / accel) / 2 : 0;
        return angleDifference(target, BGUI::wrapAngle(heading + brakingTurn));
    }

    double accelerated(bool counterClockwise) const
    {
        return counterClockwise ? std::min(speed + accel * Timer::dt, maxSpeed)
                                : std::max(speed - accel * Timer::dt, -maxSpeed);
    }

    double immediateSpeed() const
    {
        return std::max(std::min(remaining() / Timer::dt, maxSpeed), -maxSpeed);
    }

    // Accelerates all the time, and only rests instead of reversing close to the target.
    double smoothSpeedTopDown() const
    {
        const bool counterClockwise = remainingAfterBraking() >= 0;
        const double next = accelerated(counterClockwise);
        // Passing through zero close to the target would make the entity jitter from side to side,
        // so such a step gives 0.
        const bool reverses = counterClockwise ? speed <= 0 && next > 0 : speed >= 0 && next < 0;
        const double closeEnough = std::min(std::abs(accel), std::abs(maxSpeed)) * Timer::dt;
        return reverses && std::abs(remaining()) < closeEnough ? 0 : next;
    }

    // Accelerates no further than to the speed that finishes the turn in one step.
    double smoothSpeedSidescroll() const
    {
        if (std::abs(remaining()) < 1 && std::abs(speed * Timer::dt) < 1)
            return 0;

        // If 2 degrees remain after braking and dt is 0.01, finishing is 200. A speed already
        // beyond it is kept rather than cut, and falls once braking would overshoot and the sign
        // changes.
        const double finishing = remainingAfterBraking() / Timer::dt;
        if (finishing >= 0)
            return speed >= finishing ? speed : std::min(accelerated(true), finishing);
        return speed <= finishing ? speed : std::max(accelerated(false), finishing);
    }
};

}

void ElementEntity::goToPos(const Vector2d& target, double maxSpeed, double accel,
                            bool thrustOnlyWhenFacing)
{
    constexpr double highestThrust = 10; // above the surface, for those that need water

    if (!body)
        return;

    const bool canThrust = !steering.applyForceOnlyInWater || !isInSideScrollLevel() ||
                           getDistanceUnderwater() >= -highestThrust;
    const Vector2d velocity = getVel();
    Vector2d direction = target - placement.pos;
    if (steering.directedTravel)
        direction = turnAndAim(direction, thrustOnlyWhenFacing);
    else
        direction.normalize();
    // Checked only after turnAndAim, so an entity that may not thrust still turns towards its
    // target.
    if (!canThrust)
        return;

    // An entity that is too fast doesn't brake, but it can't speed up either.
    const double limit = std::max(size.width * maxSpeed, velocity.getR());
    const Vector2d next =
        cutToLength(velocity + direction * (size.width * accel * Timer::dt), limit);

    // Dividing by dt gives the acceleration that brings about the whole change in one step;
    // changes up to 0.1 are dropped.
    if (const Vector2d change = next - velocity; change.getR() > 0.1)
        applyAccelDirection(change, 1 / Timer::dt);
}

// Turns towards `way`. Returns the direction of this step's thrust, or zero for no thrust.
Vector2d ElementEntity::turnAndAim(const Vector2d& way, bool onlyWhenFacing)
{
    constexpr double facingTolerance = 25;
    const double target = way.getTheta();

    if (steering.moveToTurn) {
        // Ties turning to travel, as on a circle: with turnRadius 1 and height 50 it is 314 long,
        // so a speed of 157 turns 180 degrees a second, and standing still turns none.
        const double circumference = steering.turnRadius * size.height * 6.28;
        turnToAngle(target, 1000, getVel().getR() * 360 / circumference);
        return BGUI::polar(1, getBodyAngle());
    }

    // Read before turnToAngle, which may turn the body about by 180 degrees.
    const double heading = getBodyAngle();
    turnToAngle(target, steering.angularAccel, steering.maxAngularVel);
    const bool mayThrust = !onlyWhenFacing || steering.limitToHorizontal ||
                           angleBetween(target, heading) < facingTolerance;
    return mayThrust ? BGUI::polar(1, heading) : Vector2d();
}

void ElementEntity::turnToAngle(double target, double angularAccel, double maxAngularVel)
{
    if (steering.sidescroll)
        turnToAngleSidescroll(target, angularAccel, maxAngularVel);
    else
        turnToAngleTopDown(target, angularAccel, maxAngularVel);
}

void ElementEntity::turnToAngleTopDown(double target, double angularAccel, double maxAngularVel)
{
    constexpr double turnAboutAngle = 120;

    if (!body)
        return;

    const Turn turn = {target, getBodyAngle(), getAngularVel(), angularAccel, maxAngularVel};
    if (forceHardTurn)
        forceHardTurn->updateTurning(target, turn.heading);

    if (steering.allowTurn && std::abs(turn.remaining()) > turnAboutAngle &&
        !getCurrentVisualRepIsAction()) {
        // Half a turn and a flip of Y together mirror the entity front to back, so it faces the
        // other way without ending upside down.
        placement.angle = BGUI::wrapAngle(turn.heading + 180);
        setBodyTransform(getBodyPos(), placement.angle);
        mirror();
        playActionRep(VisualRep::turn);
    }
    setTurnSpeed(turnsAtOnce() ? turn.immediateSpeed() : turn.smoothSpeedTopDown());
}

void ElementEntity::turnToAngleSidescroll(double target, double angularAccel, double maxAngularVel)
{
    if (!body)
        return;

    Turn turn = {target, getBodyAngle(), getAngularVel(), angularAccel, maxAngularVel};
    if (forceHardTurn)
        forceHardTurn->updateTurning(target, turn.heading);

    double flipAngle = steering.flipOnBigAngle;
    if (steering.limitToHorizontal) {
        const double limit = steering.limitAngle;
        double side = sideOf(turn.heading);
        if (side != sideOf(target) && getTimeSinceTurn() > steering.minTurnTime) {
            side = sideOf(target);
            // With a limit of 30, headings within the limit on either side are at least 120
            // degrees apart, so a flip angle of 80 lets the change of side become a flip.
            flipAngle = 180 - 2 * limit - 40;
        }
        // Holds the target near the side in use: with side 180 and limit 30, a target of 100
        // becomes 150.
        if (const double tilt = angleDifference(target, side); std::abs(tilt) > limit)
            turn.target = side + std::copysign(limit, tilt);
    }

    // Goes before the flip test below, which must not start a turn flip on top of a spin.
    checkForSpin(turn.heading);
    if (steering.turnFlip.isActive())
        return;

    if (std::abs(turn.remaining()) > flipAngle && !steering.spinFlip.isActive()) {
        steering.turnFlip.start(turn.heading + turn.remaining() / 2, turn.target);
        setAllEatingFastEat();
        return;
    }
    setTurnSpeed(turnsAtOnce() ? turn.immediateSpeed() : turn.smoothSpeedSidescroll());
}

bool ElementEntity::turnsAtOnce() const
{
    return !steering.smoothTurn || (forceHardTurn && forceHardTurn->forceNonSmoothTurn());
}

void ElementEntity::setTurnSpeed(double degreesPerSecond)
{
    setAngularVel(degreesPerSecond);
    body->SetAwake(true);
}

void ElementEntity::checkForSpin(double heading)
{
    // Upright means a heading near 0, or near 180 when mirrored; more than 100 degrees off counts
    // as upside down.
    if (steering.spinFlip.isActive() || steering.turnFlip.isActive() ||
        angleBetween(heading, placement.flipY ? 180 : 0) <= 100)
        return;

    steering.spinFlip.start();
    setAllEatingFastEat();
}

void ElementEntity::spinIfNeeded()
{
    if (!steering.allowSpin || getCurrentVisualRepIsAction() ||
        angleBetween(placement.angle, placement.flipY ? 180 : 0) <= 110)
        return;

    mirror();
    playActionRep(VisualRep::spin);
}

void ElementEntity::mirror()
{
    placement.flipY = !placement.flipY;
    // flipY is built into the shapes, so the body has to be made anew.
    calcOtherVars();
}

void ElementEntity::setLimitToHorizontalMovement(bool on, double limitAngle)
{
    steering.limitToHorizontal = on;
    steering.limitAngle = limitAngle;
}

// Brakes the drift across the heading, as fins or a keel do, and never reverses it.
void ElementEntity::limitSidewaysMovement()
{
    constexpr double gripInWater = 5; // widths a second squared

    if (life.dead || !steering.directedTravel || !body)
        return;

    const b2Vec2 across = body->GetTransform().q.GetYAxis();
    const Vector2d velocity = getVel();
    const double drift = velocity.x * across.x + velocity.y * across.y;
    const double grip = water.underwater ? gripInWater * std::abs(size.width) : 0;
    // Dividing by dt gives the braking that stops the drift in one step, and the grip caps it. At
    // width 40 the cap is 200, so with dt 0.01 a drift of 3 loses 2. std::clamp needs its bounds
    // in order, hence the absolute width.
    applyAccelDirection(across, -std::clamp(drift / Timer::dt, -grip, grip));
}
