/*
 * Decides what two touching entities do to each other and carries it out. getCombineEffect looks
 * up the pair of effects in a constant table, and runEffect turns the outcome found there into
 * calls on the two entities. The order of A and B must be the same in both steps, since outcomes
 * name their side.
 */
#include "entities/rules/CombineEffects.h"

#include "entities/ElementEntity.h"

namespace {

using enum CombineEffect::Outcome;

// A's effect picks the row and B's the column.
// clang-format off
const CombineEffect table[EntityReaction::effectCount][EntityReaction::effectCount] = {
    // none   slide            eat            damage           destroySelf  damageDestroySelf
    {nothing, nothing,         bEats,         nothing,         nothing,     nothing},
    {nothing, collide,         bEats,         bDamages,        bDies,       bDamagesAndDies},
    {aEats,   aEats,           bothWantToEat, aEats,           aEats,       aEats},
    {nothing, aDamages,        bEats,         bothDamage,      bDies,       bDamagesAndDies},
    {nothing, aDies,           bEats,         aDies,           bothDie,     bothDie},
    {nothing, aDamagesAndDies, bEats,         aDamagesAndDies, bothDie,     bothDie},
};
// clang-format on

}

// A damaging B that slides is row 3, column 1: aDamages. The table is mirrored, so swapping the
// two gives bDamages. Rows and columns must follow the numeric order of EFFECT. The returned
// reference points into the table and stays valid.
const CombineEffect& CombineEffects::getCombineEffect(EntityReaction::EFFECT ofA,
                                                      EntityReaction::EFFECT ofB)
{
    return table[ofA][ofB];
}

void CombineEffect::runEffect(const std::shared_ptr<LevelEntity>& first,
                              const std::shared_ptr<LevelEntity>& second) const
{
    ElementEntity& a = elementEntityOf(*first);
    ElementEntity& b = elementEntityOf(*second);

    // Eating takes the shared pointer, because the eater keeps its prey in a list while swallowing
    // it. The outcomes nothing and bothWantToEat match no branch.
    if (outcome == aEats)
        a.eatEntity(elementEntityOf(second));
    if (outcome == bEats)
        b.eatEntity(elementEntityOf(first));
    if (outcome == collide) {
        a.collided(b);
        b.collided(a);
    }
    // Damage comes before the deaths below, so an entity that damages and dies is still in play
    // when it hits.
    if (outcome == aDamages || outcome == bothDamage || outcome == aDamagesAndDies)
        a.damageEntity(b);
    if (outcome == bDamages || outcome == bothDamage || outcome == bDamagesAndDies)
        b.damageEntity(a);
    if (outcome == aDies || outcome == aDamagesAndDies || outcome == bothDie)
        a.destroySelf();
    if (outcome == bDies || outcome == bDamagesAndDies || outcome == bothDie)
        b.destroySelf();
}
