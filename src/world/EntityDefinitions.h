#pragma once

#include <memory>
#include <string>

class LevelEntity;

// The kinds of creature and object, by the names that level files use. The room of the entities
// implements it.
class EntityDefinitions {
public:
    virtual std::shared_ptr<LevelEntity>
    findDefinition(const std::string& name) const = 0; // none: unknown

    // One of no kind, to read over the record of an unknown one.
    virtual std::shared_ptr<LevelEntity> createPlainEntity() const = 0;

protected:
    ~EntityDefinitions() = default;
};
