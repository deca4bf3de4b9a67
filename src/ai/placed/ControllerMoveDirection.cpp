#include "ai/placed/ControllerMoveDirection.h"

#include "ai/Steering.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"

std::shared_ptr<EntityController> ControllerMoveDirection::clone() const
{
    return std::make_shared<ControllerMoveDirection>(*this);
}

void ControllerMoveDirection::chooseDirection()
{
    direction = BGUI::wrapAngle(baseDirection +
                                BGUI::randomDouble(-directionVariation, directionVariation));
    if (changesDirection())
        timeToDirectionChange =
            BGUI::randomDouble(changeDirectionMinPeriod, changeDirectionMaxPeriod);
}

void ControllerMoveDirection::doControl()
{
    if (changesDirection()) {
        timeToDirectionChange -= BGUI::Timer::dt;
        if (timeToDirectionChange <= 0)
            chooseDirection();
    }
    entity->goToPos(entity->getPos() + steering::polar(100, direction), getMaxSpeed(), getAccel(),
                    true);
}
