/*
 * Turns a creature away from the element that lookAhead found in its way. lookAhead stores the
 * obstacle with its hit point and normal, getPriority claims control on the strength of it, and
 * doControl chooses between retreating and two ways of swerving.
 */
#include "ai/creatures/ControllerAvoid.h"

#include "entities/ElementEntity.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

std::shared_ptr<EntityController> ControllerAvoid::clone() const
{
    auto copy = std::make_shared<ControllerAvoid>(*this);
    copy->forgetObstacle();
    return copy;
}

double ControllerAvoid::getPriority() const
{
    return !obstacle.expired() || isRetreating() ? getEffectivePriority() : 0;
}

AvoidingController::StuckLimits ControllerAvoid::getStuckLimits() const
{
    // Scales with the creature: at a diameter of 50 the distance is 8 units.
    return {.distance = 0.16 * entity->getDiameter(), .seconds = 2.5, .retreatSeconds = 2};
}

void ControllerAvoid::updateSelf(const EntityController* active)
{
    AvoidingController::updateSelf(active);

    // Creatures that crowd around one fixed target would otherwise keep each other away from it.
    const ElementEntity* const prey = active ? active->getAttackingEntity() : nullptr;
    if (prey && prey->getStaticBody() && isObstacleOfOwnKind())
        clear();
}

bool ControllerAvoid::lookAhead(double factor)
{
    const Obstacle hit = level->getElementEngine()->intersectFuture(*this, factor, 0);
    // Stored on a miss too, because the empty element then clears the obstacle of an earlier look.
    obstacle = hit.element;
    hitPoint = hit.point;
    hitNormal = hit.normal;
    return hit.element != nullptr;
}

bool ControllerAvoid::isObstacleOfOwnKind() const
{
    const ElementEntity::Pointer other = elementEntityOf(obstacle.lock());
    return other && other->getAICategory() == entity->getAICategory();
}

void ControllerAvoid::doControl()
{
    constexpr double swerveDegrees = 90;

    const std::shared_ptr<Element> element = obstacle.lock();
    if (!element)
        return;

    if (isRetreating())
        retreatTowards(getAngleAtRetreat() + 180);
    else if (element->getDiameter() < 2 * entity->getDiameter())
        swerve(getBearingOffset(element->getPos()), swerveDegrees);
    else
        swerveOffSurface(hitPoint, hitNormal, swerveDegrees);
}
