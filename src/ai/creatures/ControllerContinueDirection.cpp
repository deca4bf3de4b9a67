/*
 * Holds a heading that becomeActive records once, by steering in each control step for a point 100
 * units ahead.
 */
#include "ai/creatures/ControllerContinueDirection.h"

#include "ai/Steering.h"
#include "entities/ElementEntity.h"

std::shared_ptr<EntityController> ControllerContinueDirection::clone() const
{
    return std::make_shared<ControllerContinueDirection>(*this);
}

void ControllerContinueDirection::becomeActive()
{
    direction = entity->getDirectedTravel() ? entity->getAngle() : entity->getVel().getTheta();
}

void ControllerContinueDirection::doControl()
{
    double heading = direction;
    // Snaps to the nearer horizontal: 300 degrees becomes -60 and gives 0, while 100 gives 180.
    if (onlyHorizontalMovement)
        heading = std::abs(BGUI::changeNeg180To180(direction)) < 90 ? 0 : 180;

    entity->goToPos(entity->getPos() + steering::polar(100, heading), getMaxSpeed(), getAccel(),
                    true);
}
