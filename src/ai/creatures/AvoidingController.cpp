/*
 * While an active controller allows avoiding, each update asks the subclass whether something lies
 * ahead and times how long the creature then stays near one spot. When that lasts too long, a
 * retreat begins, and lookAhead is not called until it has run out. The steering helpers turn a
 * direction into a distant target for goToPos.
 */
#include "ai/creatures/AvoidingController.h"

#include "ai/Steering.h"
#include "entities/ElementEntity.h"
#include "entities/EntityHost.h"
#include "entities/body/EntityForceHardTurn.h"

using BGUI::Vector2d;
using namespace steering;

void AvoidingController::updateSelf(const EntityController* active)
{
    if (!active || !active->allowAvoid()) {
        clear();
        return;
    }

    const double now = entityHost ? entityHost->getGameTime() : 0;
    const StuckLimits limits = getStuckLimits();
    if (retreatStart) {
        if (now - *retreatStart > limits.retreatSeconds)
            retreatStart.reset();
        // The update that ends a retreat also returns here, so looking resumes with the next one.
        return;
    }

    const Vector2d pos = entity->getPos();
    if (!lookAhead(getEffectiveAffectDistance(active))) {
        stuckSince.reset();
    } else if (!stuckSince || (pos - stuckSince->pos).getR() > limits.distance) {
        // Moving beyond the limit restarts both place and time, so slow but steady headway does
        // not add up to being stuck.
        stuckSince = {pos, now};
    } else if (now - stuckSince->time > limits.seconds) {
        retreatStart = now;
        angleAtRetreat = entity->getAngle();
    }
}

void AvoidingController::clear()
{
    forgetObstacle();
    retreatStart.reset();
}

void AvoidingController::retreatTowards(double degrees)
{
    if (EntityForceHardTurn* const hardTurn = entity->getEntityForceHardTurn())
        hardTurn->setOverrideForceHardTurn(true);
    moveAlong(polar(farAway, degrees));
}

double AvoidingController::getBearingOffset(const Vector2d& point) const
{
    return BGUI::angleDifference(entity->getAngle(), (point - entity->getPos()).getTheta());
}

// Turns further to the side on which the creature would pass anyway.
void AvoidingController::swerve(double bearingOffset, double degrees)
{
    // Only the sign of the offset counts: with -10 and 45 degrees, the target lies at the heading
    // minus 45. An offset of exactly 0 gives no side, so nothing is steered.
    if (bearingOffset != 0)
        moveAlong(polar(farAway, entity->getAngle() + std::copysign(degrees, bearingOffset)));
}

// A creature that heads straight at the point has no better side, so it follows the normal.
void AvoidingController::swerveOffSurface(const Vector2d& point, const Vector2d& normal,
                                          double degrees)
{
    const double offset = getBearingOffset(point);
    if (std::abs(offset) < 2)
        moveAlong(normalized(normal) * farAway);
    else
        swerve(offset, degrees);
}

void AvoidingController::moveAlong(const Vector2d& offset)
{
    entity->goToPos(entity->getPos() + offset, getMaxSpeed(), getAccel(), false);
}
