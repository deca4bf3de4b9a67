#pragma once

#include "ai/creatures/StuckWatch.h"
#include "entities/control/EntityController.h"

// Steers around the walls ahead and around the entities that the target rules select. A creature
// that gets stuck backs away for a while. It only acts while the entity has an active controller.
class ControllerAvoid : public EntityController {
public:
    ControllerAvoid() : EntityController(0.8, 1) {}

    Type getType() const override { return Type::avoid; }
    std::shared_ptr<EntityController> clone() const override;
    double getPriority() const override;
    void doControl() override;

private:
    void updateSelf(const EntityController* active) override;
    void lookAhead(double factor);
    bool isCrowdingFixedTarget(const EntityController& active) const;
    void forgetObstacle();

    std::weak_ptr<Element> obstacle;
    BGUI::Vector2d hitPoint;
    BGUI::Vector2d hitNormal;
    StuckWatch stuck;
    double reverseAngle = 0; // the entity's angle when it gave up
};
