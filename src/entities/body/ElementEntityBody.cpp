/*
 * Keeps an entity's Box2D body in step with its own state and converts between world and physics
 * units. createB2Body builds the body from placement, size and physics; rebuildBody swaps it for a
 * new one and carries the motion over. Forces go in through applyAccel, which also sums them in
 * appliedForce; readBackBody clears that sum and copies position and angle back to the entity. The
 * body may be absent, so the getters of motion fall back to placement or zero and the velocity
 * setters do nothing.
 */
#include "entities/ElementEntity.h"

#include "core/math/Angles.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"
#include "entities/body/EntityPinnedDown.h"
#include "entities/body/EntityTracker.h"
#include "entities/body/Touches.h"
#include "world/physics/ShapeDefs.h"
#include "world/physics/Units.h"

using BGUI::angleDifference;
using BGUI::Vector2d;

namespace {

// The minus sign is there because physics angles grow clockwise and degrees counterclockwise: a
// quarter turn of pi / 2 comes out as -90.
double toDegrees(float physicsAngle)
{
    return physicsAngle * -BGUI::degreesPerRadian<double>;
}

}

void ElementEntity::createB2Body()
{
    constexpr double smallDiameter = 40; // below it one simple shape stands for all

    if (emitter || !world)
        return;

    const bool isSqueezed = tracker && tracker->getTempAreaActive();
    const double width = isSqueezed ? areaToWidth(tracker->getTempArea()) : size.width;
    const bool isSmall = size.diameter < smallDiameter;

    body = ShapeDefs::createB2BodyNoAdd(world, placement.pos, placement.angle,
                                        physics.linearDampingWater, physics.angularDampingWater,
                                        *this, physics.fixedRotation, physics.staticBody);
    getCollisionShapes().addShapesToBody(*body, placement.flipY, width, isSmall, false,
                                         physics.density, physics.friction, physics.bounce);
    getMouthShapes().addShapesToBody(*body, placement.flipY, width, isSmall, true, 1, 0, 0);
    ShapeDefs::postAddB2Body(*body);

    if (pinnedDown)
        pinnedDown->newNaturalMass(*this);
}

// The new body begins its touches anew, and play relies on that: a player who has grown while
// touching a fish can now eat it.
void ElementEntity::rebuildBody()
{
    const b2Vec2 position = body->GetPosition();
    const float angle = body->GetAngle();
    const b2Vec2 velocity = body->GetLinearVelocity();
    const float angularVelocity = body->GetAngularVelocity();
    // Static contacts must be counted here, since they vanish with the old body. The flag holds
    // until readBackBody clears it.
    if (identity.player && getNumStaticContacts() > 0)
        skipContinuousCollision = true;

    body.reset();
    createB2Body();
    if (!body)
        return;

    body->SetLinearVelocity(velocity);
    body->SetAngularVelocity(angularVelocity);
    // createB2Body went by placement, which may lag behind the old body, so the saved transform
    // has the last word.
    body->SetTransform(position, angle);
    // Box2D drops the forces gathered on a body along with it, so this step's sum is applied
    // again; otherwise a rebuild in mid-step would swallow the thrust.
    body->ApplyForceToCenter(appliedForce, true);
}

void ElementEntity::readBackBody()
{
    constexpr float fastestClockwiseSpin = 15.725153f; // radians a second; the other way is free

    appliedForce.SetZero();
    skipContinuousCollision = false;
    steering.turnFlip.update(*this);
    steering.spinFlip.update(*this);

    setPos(getBodyPos());
    placement.angle = getBodyAngle();
    if (body->GetAngularVelocity() > fastestClockwiseSpin)
        body->SetAngularVelocity(fastestClockwiseSpin);
}

Vector2d ElementEntity::getVel() const
{
    return body ? units::toWorld(body->GetLinearVelocity()) : Vector2d();
}

void ElementEntity::setVel(const Vector2d& velocity)
{
    if (body)
        body->SetLinearVelocity(units::toPhysics(velocity));
}

double ElementEntity::getAngularVel() const
{
    return body ? toDegrees(body->GetAngularVelocity()) : 0;
}

void ElementEntity::setAngularVel(double degreesPerSecond)
{
    if (body)
        body->SetAngularVelocity(units::toPhysicsAngle(degreesPerSecond));
}

double ElementEntity::getBodyAngle() const
{
    return body ? BGUI::wrapAngle(toDegrees(body->GetAngle())) : placement.angle;
}

Vector2d ElementEntity::getBodyPos() const
{
    return body ? units::toWorld(body->GetPosition()) : placement.pos;
}

Vector2d ElementEntity::getTurningPoint() const
{
    return body ? units::toWorld(body->GetWorldCenter()) : placement.pos;
}

// Moves the body alone; placement follows in readBackBody unless the caller sets it as well.
// SetTransform doesn't wake a sleeping body, hence the explicit call.
void ElementEntity::setBodyTransform(const Vector2d& pos, double degrees)
{
    if (!body)
        return;

    body->SetTransform(units::toPhysics(pos), units::toPhysicsAngle(degrees));
    body->SetAwake(true);
}

void ElementEntity::applyAccelDirection(const Vector2d& direction, double factor)
{
    if (body)
        applyAccel(direction * factor, body->GetWorldCenter());
}

void ElementEntity::applyAccelAtPoint(const Vector2d& acceleration, const Vector2d& worldPoint)
{
    if (body)
        applyAccel(acceleration, units::toPhysics(worldPoint));
}

// Needs a body. Scaling by mass makes the same acceleration move light and heavy entities alike; a
// point off the centre of mass also adds spin.
void ElementEntity::applyAccel(const Vector2d& acceleration, const b2Vec2& point)
{
    const b2Vec2 force = units::toPhysics(acceleration * body->GetMass());
    body->ApplyForce(force, point, true);
    appliedForce += force;
}

int ElementEntity::getNumStaticContacts() const
{
    int count = 0;
    forEachTouch(body.get(), [&](const Touch& touch) { count += touch.isStatic(); });
    return count;
}

bool ElementEntity::isContactingElement(const Element* element) const
{
    bool found = false;
    forEachTouch(body.get(),
                 [&](const Touch& touch) { found |= elementOf(touch.other) == element; });
    return found;
}

// Only a player's touch sets it spinning, and only while it turns slower than half of
// spinOnCollide. With a value of 4, a spin of 1.5 ends somewhere between -2.5 and 5.5, while one
// of 2 stays as it is; 0 turns the effect off.
void ElementEntity::collided(const ElementEntity& other)
{
    const float spin = physics.spinOnCollide;
    if (!body || !other.isPlayer() || std::abs(body->GetAngularVelocity()) >= spin / 2)
        return;

    body->SetAngularVelocity(body->GetAngularVelocity() + BGUI::randomFloat(-spin, spin));
}

void ElementEntity::setLinearDamping(float damping)
{
    physics.linearDampingWater = physics.linearDampingAir = damping;
}

void ElementEntity::setAngularDamping(float damping)
{
    physics.angularDampingWater = physics.angularDampingAir = damping;
}

// Rocks the entity about a rest tilt that leans into its horizontal travel.
void ElementEntity::updateWobble()
{
    constexpr double largestTilt = 20;
    constexpr double swing = 5;         // degrees to either side
    constexpr double acceleration = 60; // degrees a second squared

    if (!physics.wobble || !body)
        return;

    const Vector2d velocity = getVel();
    // Travel to the right (0) gives a rest tilt of -20, to the left (180) one of 20; straight up,
    // or standing still, gives 0.
    const double heading = velocity.getR() > 0.0001 ? velocity.getTheta() : 90;
    const double rest = largestTilt * (std::abs(heading) / 90 - 1);

    // The turning sense changes only past the far end of the swing. With a rest tilt of 0 it stays
    // clockwise until the angle is below -5, then counterclockwise until it is above 5.
    if (physics.wobbleClockwise)
        physics.wobbleClockwise = angleDifference(placement.angle, rest - swing) >= 0;
    else
        physics.wobbleClockwise = angleDifference(placement.angle, rest + swing) > 0;

    const double change = acceleration * BGUI::Timer::dt;
    setAngularVel(getAngularVel() + (physics.wobbleClockwise ? -change : change));
}
