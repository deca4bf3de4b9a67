#pragma once

#include "ai/creatures/AvoidingController.h"

// Keeps a creature of the land or the air out of the water.
class ControllerAvoidWater : public AvoidingController {
public:
    ControllerAvoidWater() : AvoidingController(0.81) {}

    Type getType() const override { return Type::avoidWater; }
    std::shared_ptr<EntityController> clone() const override;
    double getPriority() const override { return hitPoint ? getEffectivePriority() : 0; }
    void doControl() override;

    // The depth, in its own widths, from which the creature counts as being in the water.
    void setAllowDistUnderwater(double widths) { allowDistUnderwater = widths; }

private:
    bool lookAhead(double factor) override;
    void forgetObstacle() override { hitPoint.reset(); }
    StuckLimits getStuckLimits() const override
    {
        return {.distance = 30, .seconds = 5, .retreatSeconds = 4};
    }

    double allowDistUnderwater = -1;
    std::optional<BGUI::Vector2d> hitPoint; // where the creature is about to meet the water
};
