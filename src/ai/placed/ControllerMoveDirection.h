#pragma once

#include "ai/placed/VaryingDirection.h"
#include "entities/control/EntityController.h"

// Moves in a direction that varies at random around a base direction.
class ControllerMoveDirection : public EntityController, public VaryingDirection {
public:
    ControllerMoveDirection() : EntityController(0.5, 1) {}

    Type getType() const override { return Type::moveDirection; }
    std::shared_ptr<EntityController> clone() const override;
    void postAddElement() override { chooseDirection(); }
    double getPriority() const override { return getEffectivePriority(); }
    void doControl() override;
};
