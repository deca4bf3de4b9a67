#pragma once

#include "ai/creatures/StuckWatch.h"
#include "entities/control/EntityController.h"

// Keeps a creature of the land or the air out of the water. A creature that gets stuck retreats for
// a while. It only acts while the entity has an active controller.
class ControllerAvoidWater : public EntityController {
public:
    ControllerAvoidWater() : EntityController(0.81, 1) {}

    Type getType() const override { return Type::avoidWater; }
    std::shared_ptr<EntityController> clone() const override;
    double getPriority() const override;
    void doControl() override;

    // The depth, in its own widths, from which the creature counts as being in the water.
    void setAllowDistUnderwater(double widths) { allowDistUnderwater = widths; }
    double getAllowDistUnderwater() const { return allowDistUnderwater; }

private:
    void updateSelf(const EntityController* active) override;
    std::optional<BGUI::Vector2d> findWater(double factor);

    double allowDistUnderwater = -1;
    std::optional<BGUI::Vector2d> hitPoint; // where the creature is about to meet the water
    StuckWatch stuck;
};
