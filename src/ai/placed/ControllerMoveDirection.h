#pragma once

#include "entities/control/EntityController.h"

// Moves in a direction that varies at random around a base direction. Angles are degrees.
class ControllerMoveDirection : public EntityController {
public:
    ControllerMoveDirection() : EntityController(0.5, 1) {}

    Type getType() const override { return Type::moveDirection; }
    std::shared_ptr<EntityController> clone() const override;
    void postAddElement() override { chooseDirection(); }
    double getPriority() const override { return getEffectivePriority(); }
    void doControl() override;

    void setDirection(double degrees) { direction = degrees; }
    double getDirection() const { return direction; }
    void setBaseDirection(double degrees) { baseDirection = degrees; }
    void setDirectionVariation(double degrees) { directionVariation = degrees; } // to either side

    // With a negative minimum the first direction is kept for ever.
    void setChangeDirectionMinPeriod(double seconds) { changeDirectionMinPeriod = seconds; }
    void setChangeDirectionMaxPeriod(double seconds) { changeDirectionMaxPeriod = seconds; }

private:
    bool changesDirection() const { return changeDirectionMinPeriod >= 0; }
    void chooseDirection();

    double direction = 0;
    double baseDirection = 0;
    double directionVariation = 0;
    double changeDirectionMinPeriod = -1;
    double changeDirectionMaxPeriod = -1;
    double timeToDirectionChange = 0;
};
