#pragma once

#include <memory>

class EntityController;
class Level;
struct ContVarMoveDirection;
struct ContVarPathFollow;
struct ContVarRandomArea;

// Makes controllers from the records of a placed entity. The ai module implements it.
class ControllerFactory {
public:
    using Controller = std::shared_ptr<EntityController>;

    // These two log the name and return null when the level has no usable path or area of that name.
    virtual Controller create(const ContVarPathFollow& record, const Level& level) const = 0;
    virtual Controller create(const ContVarRandomArea& record, const Level& level) const = 0;

    virtual Controller create(const ContVarMoveDirection& record) const = 0;

protected:
    ~ControllerFactory() = default;
};

// Set at start-up. While it is null, placed entities get no controllers from their records.
inline const ControllerFactory* controllerFactory = nullptr;
