/*
 * Picks the effect of a touch from an entity's rules. Rules enter through addEntityReaction(), get
 * their category names resolved, and are then searched in list order by the other entity's
 * category and both areas. A deadly level changes rules in the copy constructor, so moved lists
 * keep their effects as they are.
 */
#include "entities/rules/EntityReactions.h"

#include "entities/ElementEntity.h"
#include "entities/EntityHost.h"
#include "entities/definitions/ElementEntityDefs.h"

#include <algorithm>

namespace {

EntityReaction::EFFECT firstMatch(const std::vector<EntityReaction>& rules, int otherCategory,
                                  double ownArea, double otherArea)
{
    for (const EntityReaction& rule : rules)
        if (rule.matches(otherCategory, ownArea, otherArea))
            return rule.effect;
    return EntityReaction::slide;
}

}

// Works on the copied rules, so the source keeps its damage effects; without an entityHost the
// copy is exact.
EntityReactions::EntityReactions(const EntityReactions& other) : lists(other.lists)
{
    if (!entityHost || !entityHost->getEffectDeadly())
        return;

    for (std::vector<EntityReaction>& rules : lists)
        for (EntityReaction& rule : rules)
            if (rule.damageTurnsDeadly && rule.effect == EntityReaction::damage)
                rule.effect = EntityReaction::eat;
}

void EntityReactions::addEntityReaction(EntityReaction rule, COL_TYPE kind)
{
    if (rule.effect < 0 || rule.effect >= EntityReaction::effectCount) // scripts give any number
        rule.effect = EntityReaction::none;
    insertRule(lists[static_cast<int>(kind)], std::move(rule));
}

void EntityReactions::setAICategoriesFromStrings()
{
    for (std::vector<EntityReaction>& rules : lists)
        for (EntityReaction& rule : rules)
            rule.setAICategoryFromString();
}

EntityReaction::EFFECT EntityReactions::getReactionEffect(const ElementEntity& owner,
                                                          const ElementEntity& other,
                                                          COL_TYPE kind) const
{
    // Comes before the rules: emitter and emitted ignore each other, whichever of them is the
    // owner. The result is none, not the slide of an unmatched contact.
    if (owner.ignoresSmallStatic(other) || other.getEntityThatEmittedUs() == &owner ||
        owner.getEntityThatEmittedUs() == &other)
        return EntityReaction::none;

    return firstMatch(getRules(kind), other.getAICategory(), owner.getActualArea(),
                      other.getActualArea());
}

bool EntityReactions::getNeverDeadlyToGoo() const
{
    // Plays through an own area of 10 against 1. Just the first match in each list counts, so an
    // eat rule behind another matching rule changes nothing.
    return std::ranges::none_of(lists, [](const std::vector<EntityReaction>& rules) {
        return firstMatch(rules, ElementEntityDefs::gooAIcategory, 10, 1) == EntityReaction::eat;
    });
}
