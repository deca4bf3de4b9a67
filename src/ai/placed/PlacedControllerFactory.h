#pragma once

#include "entities/ControllerFactory.h"

// Makes the controllers that a level gives to its placed entities.
class PlacedControllerFactory final : public ControllerFactory {
public:
    Controller create(const ContVarPathFollow& record, const Level& level) const override;
    Controller create(const ContVarRandomArea& record, const Level& level) const override;
    Controller create(const ContVarMoveDirection& record) const override;
};

inline constexpr PlacedControllerFactory placedControllerFactory;
