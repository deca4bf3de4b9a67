#pragma once

#include "entities/control/EntityController.h"

// Flees straight away from the closest entity that the target rules select.
class ControllerEvade : public EntityController {
public:
    ControllerEvade() : EntityController(0.7, 200) {}

    Type getType() const override { return Type::evade; }
    std::shared_ptr<EntityController> clone() const override;
    double getPriority() const override { return threat.expired() ? 0 : getEffectivePriority(); }
    void doControl() override;

private:
    void updateSelf(const EntityController* active) override;

    std::weak_ptr<LevelEntity> threat;
};
