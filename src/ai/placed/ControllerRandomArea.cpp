/*
 * Sends an entity to a random point of its area and picks another on arrival or after too long a
 * wait. postAddElement must run before the first control step, because it chooses the first
 * destination.
 */
#include "ai/placed/ControllerRandomArea.h"

#include "ai/DebugLines.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "profile/DeveloperSwitches.h"
#include "world/elements/ElementDefinedArea.h"

std::shared_ptr<EntityController> ControllerRandomArea::clone() const
{
    return std::make_shared<ControllerRandomArea>(*this);
}

void ControllerRandomArea::postAddElement()
{
    chooseDestination();
    chooseDirection();
}

void ControllerRandomArea::chooseDestination()
{
    destination = definedArea->getRandomPoint();
    timeSinceDestination = 0;
}

void ControllerRandomArea::doControl()
{
    // The destination may lie behind a wall or out of the water.
    constexpr double giveUpSeconds = 60;

    timeSinceDestination += BGUI::Timer::dt;
    // Near enough means closer than the entity's own larger extent. The new point is chosen before
    // steering, so no step is spent on the old one.
    if ((destination - entity->getPos()).getR() < entity->getExtentBigDim() ||
        timeSinceDestination > giveUpSeconds)
        chooseDestination();

    entity->goToPos(destination, getMaxSpeed(), getAccel(), true);
    if (developerSwitches.showCollisionInfo)
        addDebugLine(entity->getPos(), destination, {1, 0, 0, 1});
}
