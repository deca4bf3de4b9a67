#pragma once

#include "entities/control/EntityController.h"

// Keeps the direction that the creature had when this controller took over. Its low priority makes
// it the fallback for when no other controller has anything to do.
class ControllerContinueDirection : public EntityController {
public:
    ControllerContinueDirection() : EntityController(0.1, 1) {}

    Type getType() const override { return Type::continueDirection; }
    std::shared_ptr<EntityController> clone() const override;
    double getPriority() const override { return getEffectivePriority(); }
    void becomeActive() override;
    void doControl() override;

    void setOnlyHorizontalMovement(bool on) { onlyHorizontalMovement = on; }

private:
    double direction = 0; // degrees
    bool onlyHorizontalMovement = false;
};
