// From a direction vector or a target point to the force on the player's body.
#include "ai/player/ControllerZodiDed.h"

#include "ai/Steering.h"
#include "audio/SoundEffectSystem.h"
#include "core/time/Timer.h"
#include "effects/water/WaveEngine.h"
#include "entities/ElementEntity.h"
#include "entities/EntityHost.h"
#include "profile/Options.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

using BGUI::Timer;
using BGUI::Vector2d;
using namespace steering;

namespace {

// A vector whose squared length is no more than this has no direction worth following.
constexpr double negligible = 0.01;

// The speed cap never takes away speed that the creature already has, as after a dive.
Vector2d accelerated(const Vector2d& velocity, const Vector2d& thrust, double speedCap)
{
    return cutToLength(velocity + thrust * Timer::dt, std::max(speedCap, velocity.getR()));
}

}

bool ControllerZodiDed::hasAirControl()
{
    return entityHost && entityHost->getAllowAirControl();
}

double ControllerZodiDed::getSize() const
{
    return std::sqrt(entity->getActualArea());
}

// Seen from above, everything is deep under water.
double ControllerZodiDed::getHeightAboveWater(const Vector2d& point) const
{
    const WaveEngine* const water = level->sideScroll ? waveEngineOf(*level) : nullptr;
    return water ? -water->getDistUnderwater(point) : -10000;
}

ControllerZodiDed::Drive ControllerZodiDed::getMaxAccelSpeed() const
{
    double area = entity->getActualArea();
    const int players = entityHost ? entityHost->getNumZodiDeds() : 0;
    for (int i = 0; players > 1 && i < players; ++i) {
        const ElementEntity::Pointer player = entityHost->getZodiDed(i);
        if (player && !player->isDead())
            area = std::min(area, player->getActualArea());
    }

    const double grown = ramp(std::sqrt(area), 20, 97);
    return {.accel = 10000 + 5000 * grown, .maxSpeed = 500 + 250 * grown};
}

double ControllerZodiDed::getJumpGravityDelayTime() const
{
    return 0.5 - 0.2 * ramp(getSize(), 30, 100);
}

void ControllerZodiDed::steer(Vector2d direction, bool mayPlayBoostSound)
{
    const Drive drive = getMaxAccelSpeed();

    if (mayPlayBoostSound && boosting && !wasBoosting && entity->isUnderwater() &&
        direction.getR() > 0.5) {
        if (SoundEffect* const sound = SoundEffectSystem::instance().getSoundEffect("waterspeed"))
            sound->play(0.37f, 0);
    }

    // A mouse boosts through its own gain.
    if (boosting && !usedMouse)
        direction *= maxInputLength;
    if (direction.getR() > 1.01)
        timeSinceFasterThan1 = 0;

    Vector2d steered = direction;
    preventInstaJump(steered);
    if (Options::instance().getAllowAttractToEdible())
        steered = attractToPrey(steered, drive.maxSpeed);

    turnWithInput(direction, steered);
    pushAlong(steered, drive);
}

// Keeps a creature that holds "up" from skipping over the surface like a stone.
void ControllerZodiDed::preventInstaJump(Vector2d& direction) const
{
    if (entity->isUnderwater() && entity->getTimeSinceSubstanceChange() < 0.1 && direction.y < 0)
        direction.y = 0;
}

// The coarser the input, the larger a creature may be and still get help with aiming.
double ControllerZodiDed::getAttractionAreaLimit() const
{
    constexpr double fine = 1000;
    constexpr double medium = 2500;
    constexpr double coarse = 8000;

    switch (Options::instance().getEffectiveControlMethod()) {
    case Options::mouseKeyboard:
        return usedMouse || (usedGamepad && !aiOverride) ? fine : coarse;
    case Options::accelerometer:
        return fine;
    case Options::joystick:
        return medium;
    case Options::physicalJoystick:
        return usedDPad ? coarse : medium;
    default:
        return coarse;
    }
}

const std::vector<LevelEntity*>& ControllerZodiDed::findPreyWithin(double radius)
{
    nearby.clear();
    level->getElementEngine()->getEntitiesInRadius(entity->getPos(), radius,
                                                   entity->getActualArea(), nearby);
    std::erase_if(nearby, [&](LevelEntity* other) {
        return other == entity || !affectEntity(*other) || other->hasEntityEmitter();
    });
    return nearby;
}

// Nudges the direction sideways towards the most promising prey ahead.
Vector2d ControllerZodiDed::attractToPrey(const Vector2d& direction, double maxSpeed)
{
    constexpr double sidewaysShare = 0.666;
    constexpr double smallestShare = 0.02;
    constexpr double widestAngle = 30;

    const double area = entity->getActualArea();
    const double speed = entity->getVel().getR();
    if (area >= getAttractionAreaLimit() || speed <= 0.001 || direction.getR() <= 0.01)
        return direction;

    const double heading = entity->getVel().getTheta();
    const LevelEntity* best = nullptr;
    double bestScore = 0;
    double bestAcross = 0;
    for (const LevelEntity* const prey : findPreyWithin(getSize() + 100)) {
        // Here x is the distance ahead along the motion, and y the distance across it.
        const Vector2d seen = rotated(prey->getPos() - entity->getPos(), -heading);
        const double large = ramp(prey->getActualArea() / area, smallestShare, 1);
        if (seen.x <= 0 || large <= smallestShare || std::abs(seen.getTheta()) >= widestAngle)
            continue;

        const double soon = ramp(seen.x / speed, 1, 0);
        const double inLine = ramp(std::abs(seen.y), sidewaysShare * speed, 0);
        const double score = (soon + 0.5 * inLine + 2 * large) / 3.5;
        if (score > bestScore) {
            best = prey;
            bestScore = score;
            bestAcross = seen.y;
        }
    }
    if (!best)
        return direction;

    // The pull never covers more than the sideways distance within two frames.
    const double strongest = sidewaysShare * direction.getR();
    const double across =
        std::clamp(bestAcross / (2 * Timer::dt * maxSpeed), -strongest, strongest);
    Vector2d pull = rotated({0, across}, heading);
    if (!elementEntityOf(*best).isUnderwater())
        pull.y = 0;
    return cutToLength((direction + pull) / (pull.getR() + 1), maxInputLength);
}

void ControllerZodiDed::turnWithInput(const Vector2d& input, const Vector2d& steered)
{
    const Vector2d velocity = entity->getVel();
    const bool steers = squaredLength(steered) > negligible;

    if (entity->isUnderwater() || hasAirControl()) {
        // A weak movement of the mouse against the facing does not turn the creature round.
        const double turn = std::abs(BGUI::angleDifference(steered.getTheta(), entity->getAngle()));
        const bool weakReversal =
            usedMouse && turn > entity->getFlipOnBigAngle() && steered.getR() < 0.9;
        if (steers && !weakReversal)
            turnTo(input.getTheta());
        else
            turnTowards(velocity);
        return;
    }

    // In the air the creature follows its flight; only just above the water the input has a say.
    if (squaredLength(velocity) <= negligible)
        return;
    const bool isHigh = -entity->getDistanceUnderwater() / getSize() >= 0.5;
    turnTowards(steers && !isHigh ? normalized(input) + normalized(velocity) : velocity);
}

void ControllerZodiDed::turnTo(double degrees)
{
    entity->turnToAngle(degrees, 4000, 2000);
}

void ControllerZodiDed::turnTowards(const Vector2d& direction)
{
    if (squaredLength(direction) > negligible)
        turnTo(direction.getTheta());
}

void ControllerZodiDed::pushAlong(const Vector2d& direction, Drive drive)
{
    const Vector2d control = doOutOfWaterControlLimit(drive.maxSpeed);
    const Vector2d thrust =
        Vector2d(direction.x * control.x, direction.y * control.y) * drive.accel;

    Vector2d velocity = entity->getVel();
    if (thrust.getR() > 1) {
        const double throttle =
            usedMouse ? 2 * std::sqrt(0.5 * direction.getR()) : direction.getR();
        velocity = accelerated(velocity, leanIntoTurn(thrust, velocity), throttle * drive.maxSpeed);
    }
    changeVelocityTo(velocity);
}

void ControllerZodiDed::touchGoToPoint(const Vector2d& point)
{
    const Vector2d way = point - entity->getPos();
    const Vector2d direction = normalized(way);

    // A far point or one high in the air doubles the drive; on the point it almost vanishes.
    const double urge =
        std::max(ramp(way.getR(), 100, 350), ramp(getHeightAboveWater(point), 20, 150));
    const double approach = 0.999 * ramp(way.getR(), 10, 60) + 0.001;
    const double throttle = maxInputLength * (0.5 + 0.5 * urge) * approach;
    Drive drive = getMaxAccelSpeed();
    drive.accel *= throttle;
    drive.maxSpeed *= throttle;

    const Vector2d control = doOutOfWaterControlLimit(drive.maxSpeed);
    const Vector2d velocity = entity->getVel();
    const Vector2d thrust =
        leanIntoTurn(limitMultiLevelInputTransition(
                         Vector2d(direction.x * control.x, direction.y * control.y) * drive.accel),
                     velocity);

    turnTowards(entity->isUnderwater() && squaredLength(thrust) > negligible ? thrust : velocity);
    changeVelocityTo(brakeInWater(accelerated(velocity, thrust, drive.maxSpeed * direction.getR()),
                                  drive.maxSpeed));
}

void ControllerZodiDed::coast()
{
    constexpr double airBrakeRate = 15; // per second

    Vector2d velocity = brakeInWater(entity->getVel(), 0);
    if (hasAirControl())
        velocity.x -= velocity.x * std::min(airBrakeRate * Timer::dt, 1.0);

    turnTowards(entity->getVel());
    changeVelocityTo(velocity);
}

Vector2d ControllerZodiDed::brakeInWater(const Vector2d& velocity, double allowedSpeed) const
{
    constexpr double brakeRate = 6; // per second

    if (!entity->isUnderwater())
        return velocity;
    return cutToLength(velocity,
                       std::max(velocity.getR() * (1 - brakeRate * Timer::dt), allowedSpeed));
}

// Returns the share of horizontal and vertical control that is left, and lowers the speed with it.
Vector2d ControllerZodiDed::doOutOfWaterControlLimit(double& maxSpeed) const
{
    constexpr double leastControl = 0.1;

    if (!level->sideScroll || entity->isUnderwater())
        return {1, 1};
    if (hasAirControl())
        return {1, 0};

    const double height = -entity->getDistanceUnderwater();
    if (height <= 0)
        return {1, 1};

    const double fadeHeight = 0.2 * getSize();
    const double control = leastControl + (1 - leastControl) * ramp(height, fadeHeight, 0);
    maxSpeed *= control;
    if (height > fadeHeight)
        return {control, leastControl * ramp(height, 2 * fadeHeight, fadeHeight)};
    return {control, entity->getVel().y > 0 ? 0 : control};
}

// Returns an eighth of the angle from the motion to the thrust, or 0 when they are far apart.
double ControllerZodiDed::getLean(const Vector2d& thrust, const Vector2d& velocity)
{
    const double angle = thrust.getTheta();
    return 0.25 *
           BGUI::angleDifference(BGUI::getCorrectionAngle(angle, velocity.getTheta()), angle);
}

// Under water the thrust leans a little further away from the motion, which tightens a turn.
Vector2d ControllerZodiDed::leanIntoTurn(const Vector2d& thrust, const Vector2d& velocity) const
{
    return entity->isUnderwater() ? rotated(thrust, getLean(thrust, velocity)) : thrust;
}

// Applies the force that gives the body this velocity in the next physics step.
void ControllerZodiDed::changeVelocityTo(const Vector2d& velocity)
{
    const Vector2d change = velocity - entity->getVel();
    if (squaredLength(change) > negligible) {
        noForceTime = 0;
        entity->applyAccelDirection(change, Timer::inversedt);
    } else {
        noForceTime += Timer::dt;
    }
    entity->setNoSwimForceAppliedRecently(noForceTime > 0.5);
}
