#pragma once

#include "entities/rules/EntityReaction.h"
#include "world/physics/ContactOutcome.h"

// What happens when the entities A and B touch.
class CombineEffect final : public ContactOutcome {
public:
    enum Outcome {
        nothing,
        aEats,
        bEats,
        bothWantToEat, // neither does
        collide,
        aDamages,
        bDamages,
        bothDamage,
        aDies,
        bDies,
        aDamagesAndDies,
        bDamagesAndDies,
        bothDie
    };

    constexpr CombineEffect(Outcome outcome) : outcome(outcome) {}

    bool getNoEffect() const override { return outcome == nothing; }
    bool getNoCollision() const override { return outcome < collide || outcome > bothDamage; }
    void runEffect(const std::shared_ptr<LevelEntity>& first,
                   const std::shared_ptr<LevelEntity>& second) const override;

private:
    Outcome outcome;
};

// The constant table that turns the effects of two touching entities into one outcome.
class CombineEffects {
public:
    static const CombineEffect& getCombineEffect(EntityReaction::EFFECT ofA,
                                                 EntityReaction::EFFECT ofB);
};
