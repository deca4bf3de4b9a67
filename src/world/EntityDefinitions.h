#pragma once

#include <memory>
#include <string>

class LevelEntity;

// The kinds of creature and object, by the names that level files use. The entities module
// implements it.
class EntityDefinitions {
public:
    virtual std::shared_ptr<LevelEntity>
    findDefinition(const std::string& name) const = 0; // none: unknown

    // Returns an entity without a definition, used to skip the record of an unknown kind.
    virtual std::shared_ptr<LevelEntity> createPlainEntity() const = 0;

protected:
    ~EntityDefinitions() = default;
};
