#pragma once

#include <memory>

class LevelEntity;

// The entities that scripts address by name.
class ScriptableNames {
public:
    virtual void addIfRequired(const std::shared_ptr<LevelEntity>& entity) = 0; // if it has a name

protected:
    ~ScriptableNames() = default;
};
