#pragma once

#include "ai/placed/VaryingDirection.h"
#include "core/math/Vector2d.h"
#include "entities/control/EntityController.h"

class ElementDefinedArea;

// Roams from one random point of a defined area to the next. Its direction does not steer it.
class ControllerRandomArea : public EntityController, public VaryingDirection {
public:
    explicit ControllerRandomArea(std::shared_ptr<const ElementDefinedArea> area) // not null
        : EntityController(0.5, 1),
          definedArea(std::move(area))
    {}

    Type getType() const override { return Type::randomArea; }
    std::shared_ptr<EntityController> clone() const override;
    void postAddElement() override;
    double getPriority() const override { return getEffectivePriority(); }
    void doControl() override;

    void setDefinedArea(std::shared_ptr<const ElementDefinedArea> area)
    {
        definedArea = std::move(area);
    }
    const BGUI::Vector2d& getDestination() const { return destination; }

private:
    void chooseDestination();

    std::shared_ptr<const ElementDefinedArea> definedArea;
    BGUI::Vector2d destination;
    double timeSinceDestination = 0; // seconds
};
