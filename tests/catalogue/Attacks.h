#pragma once

#include "ai/creatures/ControllerAttack.h"
#include "entities/ElementEntity.h"

#include <vector>

// Returns the controllers with which an entity attacks, with or without a weapon.
inline std::vector<ControllerAttack*> attacksOf(const ElementEntity& entity)
{
    std::vector<ControllerAttack*> attacks;
    for (int i = 0; i < entity.getNumControllers(); ++i)
        if (auto* const attack = dynamic_cast<ControllerAttack*>(entity.getController(i).get()))
            attacks.push_back(attack);
    return attacks;
}
