/*
 * Declares a controller that remembers one obstacle between looking ahead and steering.
 */
#pragma once

#include "ai/creatures/AvoidingController.h"

// Steers around the walls ahead, and around the entities that the target rules select.
class ControllerAvoid : public AvoidingController {
public:
    ControllerAvoid() : AvoidingController(0.8) {}

    Type getType() const override { return Type::avoid; }
    std::shared_ptr<EntityController> clone() const override;
    double getPriority() const override;
    void doControl() override;

private:
    void updateSelf(const EntityController* active) override;
    bool lookAhead(double factor) override;
    void forgetObstacle() override { obstacle.reset(); }
    StuckLimits getStuckLimits() const override;
    bool isObstacleOfOwnKind() const;

    // Weak, as the element may vanish between the look and the steering. The hit point and normal
    // below are read only after this pointer has been locked.
    std::weak_ptr<Element> obstacle;
    BGUI::Vector2d hitPoint;
    BGUI::Vector2d hitNormal;
};
