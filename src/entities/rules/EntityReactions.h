#pragma once

#include "entities/rules/EntityReaction.h"
#include "world/physics/ContactOutcome.h"

#include <array>
#include <vector>

class ElementEntity;

// The reaction rules of one entity: one list for contacts of its body and one for those of its
// mouth. The first rule that matches decides; without one the entity slides along the other.
class EntityReactions {
public:
    using COL_TYPE = ContactKind;

    EntityReactions() = default;
    // While the level plays as deadly, the copy eats where a marked rule of the original damages.
    EntityReactions(const EntityReactions& other);
    EntityReactions& operator=(EntityReactions&&) = default;

    void addEntityReaction(EntityReaction rule, COL_TYPE kind);
    const std::vector<EntityReaction>& getRules(COL_TYPE kind) const
    {
        return lists[static_cast<int>(kind)];
    }
    void setAICategoriesFromStrings(); // rules match by name only after this

    EntityReaction::EFFECT getReactionEffect(const ElementEntity& owner, const ElementEntity& other,
                                             COL_TYPE kind) const;
    bool getNeverDeadlyToGoo() const; // true when it wouldn't eat even a much smaller player

private:
    std::array<std::vector<EntityReaction>, 2> lists;
};
