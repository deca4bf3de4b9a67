/*
 * Runs from a threat that updateSelf chooses afresh each time, without holding on to the previous
 * one. doControl does nothing if the threat has gone in the meantime.
 */
#include "ai/creatures/ControllerEvade.h"

#include "ai/Steering.h"
#include "entities/ElementEntity.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

using namespace steering;

std::shared_ptr<EntityController> ControllerEvade::clone() const
{
    auto copy = std::make_shared<ControllerEvade>(*this);
    copy->threat.reset();
    return copy;
}

void ControllerEvade::updateSelf(const EntityController* active)
{
    threat = level->getElementEngine()->getClosestEntity(*this, getEffectiveAffectDistance(active),
                                                         false);
}

void ControllerEvade::doControl()
{
    const std::shared_ptr<LevelEntity> danger = threat.lock();
    if (!danger)
        return;

    const BGUI::Vector2d pos = entity->getPos();
    // Subtracting the vector towards the danger puts the goal on the opposite side of the
    // creature.
    entity->goToPos(pos - polar(farAway, (danger->getPos() - pos).getTheta()), getMaxSpeed(),
                    getAccel(), true);
}
