/*
 * Gives an entity its reaction rules and answers what a touch between two entities does. Each
 * entity looks up its effect in its own rules, by the part of it that touches, and a contact
 * combines the effects of both sides. The tests for eating, hurting and danger to the players rest
 * on the same lookup. The entity also remembers which other one emitted it.
 */
#include "entities/ElementEntity.h"

#include "entities/EntityHost.h"
#include "entities/rules/CombineEffects.h"

void ElementEntity::addEntityReaction(const std::string& category, int condition,
                                      EntityReaction::EFFECT effect, bool damageTurnsDeadly,
                                      ContactKind kind)
{
    reactions.addEntityReaction(
        {{.categoryName = category, .condition = condition}, effect, damageTurnsDeadly}, kind);
}

void ElementEntity::addEntityReactionAllEntities(int condition, EntityReaction::EFFECT effect,
                                                 ContactKind kind)
{
    reactions.addEntityReaction({{.all = true, .condition = condition}, effect}, kind);
}

EntityReaction::EFFECT ElementEntity::getReactionEffect(const ElementEntity& other,
                                                        ContactKind kind) const
{
    return reactions.getReactionEffect(*this, other, kind);
}

// Each side is asked with its own kind of contact, and this entity's effect goes in first, so the
// partner's view of the same contact needs both kinds swapped.
const ContactOutcome& ElementEntity::getContactOutcome(const LevelEntity& other, ContactKind own,
                                                       ContactKind others) const
{
    const ElementEntity& partner = elementEntityOf(other);
    return CombineEffects::getCombineEffect(getReactionEffect(partner, own),
                                            partner.getReactionEffect(*this, others));
}

bool ElementEntity::wouldEat(const LevelEntity& other) const
{
    return getReactionEffect(elementEntityOf(other), ContactKind::mouth) == EntityReaction::eat;
}

bool ElementEntity::wouldHurt(const ElementEntity& other) const
{
    return std::ranges::any_of(std::array{ContactKind::mouth, ContactKind::body}, [&](auto kind) {
        const EntityReaction::EFFECT effect = getReactionEffect(other, kind);
        return effect == EntityReaction::eat || effect == EntityReaction::damage ||
               effect == EntityReaction::damageDestroySelf;
    });
}

// alwaysDeadlyToGoo wins over neverDeadly. After the flags, one player that the mouth or the body
// would eat is enough; an effect of damage doesn't count.
bool ElementEntity::deadlyToGoo() const
{
    if (harm.alwaysDeadlyToGoo)
        return true;
    if (harm.neverDeadly || physics.staticBody || !entityHost)
        return false;

    for (int i = 0; i < entityHost->getNumZodiDeds(); ++i) {
        const Pointer player = entityHost->getZodiDed(i);
        if (player && (wouldEat(*player) ||
                       getReactionEffect(*player, ContactKind::body) == EntityReaction::eat))
            return true;
    }
    return false;
}

void ElementEntity::setEntityThatEmittedUs(ElementEntity* source)
{
    // Weak, so that the memory doesn't keep the emitter alive; null clears it.
    life.emittedBy = source ? source->weak_from_this() : std::weak_ptr<Element>();
}

ElementEntity* ElementEntity::getEntityThatEmittedUs() const
{
    return life.emittedBy.expired() ? nullptr : elementEntityOf(life.emittedBy.lock().get());
}
