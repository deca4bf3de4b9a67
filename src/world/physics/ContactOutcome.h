#pragma once

#include <memory>

class LevelEntity;

// Which of an entity's shapes takes part in a contact.
enum class ContactKind { body, mouth };

// The result of two entities touching, by the rules of both. The entities module keeps one for each
// combination of rules.
class ContactOutcome {
public:
    virtual bool getNoEffect() const = 0;    // nothing at all
    virtual bool getNoCollision() const = 0; // their bodies pass through each other
    virtual void runEffect(const std::shared_ptr<LevelEntity>& first,
                           const std::shared_ptr<LevelEntity>& second) const = 0;

protected:
    ~ContactOutcome() = default;
};
