/*
 * Advances the varying direction first, then steers for a point 100 units that way, so a new
 * direction takes effect in the same step.
 */
#include "ai/placed/ControllerMoveDirection.h"

#include "ai/Steering.h"
#include "entities/ElementEntity.h"

std::shared_ptr<EntityController> ControllerMoveDirection::clone() const
{
    return std::make_shared<ControllerMoveDirection>(*this);
}

void ControllerMoveDirection::doControl()
{
    updateDirection();
    entity->goToPos(entity->getPos() + steering::polar(100, getDirection()), getMaxSpeed(),
                    getAccel(), true);
}
