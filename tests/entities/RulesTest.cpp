#include "EntityTest.h"

#include "entities/definitions/ElementEntityDefs.h"
#include "entities/rules/CombineEffects.h"

using RulesTest = EntityTest;
using enum EntityReaction::EFFECT;

TEST_F(RulesTest, EveryPairOfEffectsHasItsOutcomeWhenTwoBodiesMeet)
{
    // What becomes of A, by A's effect (row) and B's (column): . passes through, b bounces,
    // h is hurt and bounces, e is eaten, x destroys itself, H is hurt and passes.
    constexpr const char* fateOfA[] = {"..e...", ".beh.H", "......", ".beh.H", ".xexxx", ".xexxx"};

    const auto fateOf = [](const ElementEntity& entity) {
        if (entity.isDead())
            return entity.getBeingEaten() ? 'e' : 'x';
        const bool isHurt = entity.getActualArea() < 2500;
        if (entity.getVel().getR() < 50)
            return isHurt ? 'h' : 'b';
        return isHurt ? 'H' : '.';
    };
    for (int row = 0; row < effectCount; ++row)
        for (int column = 0; column < effectCount; ++column) {
            support::Pond arena;
            const auto enter = [&](int effect, double x) {
                const Entity kind = ball();
                kind->addEntityReactionAllEntities(Condition::all, EntityReaction::EFFECT(effect),
                                                   ContactKind::body);
                kind->setFracDamage(0.1);
                kind->setInitialArea(1);
                kind->setInitialVelX(x < 0 ? 2 : -2);
                return arena.add(*kind, {x, 0}, 50);
            };
            const Entity a = enter(row, -30);
            const Entity b = enter(column, 30);
            arena.step(10);

            EXPECT_EQ(fateOf(*a), fateOfA[row][column]) << row << " against " << column;
            EXPECT_EQ(fateOf(*b), fateOfA[column][row]) << column << " against " << row;
        }
}

TEST_F(RulesTest, TheFirstRuleThatFitsCategoryAndSizeDecides)
{
    const Entity hunter = ball("hunter");
    hunter->addEntityReactionAllEntities(Condition::all, none, ContactKind::body);
    hunter->addEntityReaction("fish", Condition::all, damage, false, ContactKind::body);
    hunter->addEntityReaction("fish", Condition::smaller, eat, false, ContactKind::body);
    hunter->addEntityReaction("misspelt", Condition::all, eat, false, ContactKind::body);
    const Entity fish = ball("fish");
    hunter->setAICategoriesFromStrings();
    hunter->setActualArea(100);

    fish->setActualArea(99);
    EXPECT_EQ(hunter->getReactionEffect(*fish, ContactKind::body), eat);
    EXPECT_EQ(hunter->getReactionEffect(*fish, ContactKind::mouth), slide);
    fish->setActualArea(100);
    EXPECT_EQ(hunter->getReactionEffect(*fish, ContactKind::body), damage);
    EXPECT_EQ(hunter->getReactionEffect(ElementEntity(), ContactKind::body), none);
}

TEST_F(RulesTest, OnlyPlayersBumpIntoPebbles)
{
    const Entity whale = ball();
    whale->setActualArea(5000);
    const Entity pebble = ball();
    pebble->setActualArea(100);
    pebble->setStaticBody(true);
    EXPECT_EQ(whale->getReactionEffect(*pebble, ContactKind::body), none);
    whale->setPlayer(true);
    EXPECT_EQ(whale->getReactionEffect(*pebble, ContactKind::body), slide);
}

TEST_F(RulesTest, AShotDoesNothingToWhoFiredIt)
{
    Entity gunner = ball();
    const Entity shot = ball();
    shot->setEntityThatEmittedUs(gunner.get());
    EXPECT_EQ(shot->getReactionEffect(*gunner, ContactKind::body), none);
    EXPECT_EQ(gunner->getReactionEffect(*shot, ContactKind::body), none);
    gunner.reset();
    EXPECT_EQ(shot->getEntityThatEmittedUs(), nullptr);
}

TEST_F(RulesTest, InADeadlyLevelCopiesEatWhereMarkedRulesHurtAndPlayersAreWarned)
{
    ElementEntityDefs& defs = ElementEntityDefs::instance();
    const Entity ray = ball("ray");
    ray->addEntityReaction("shark", Condition::smaller, damage, true, ContactKind::mouth);
    defs.addDef(shark());
    defs.addDef(ray);
    defs.setAICategoriesFromStrings();
    const Entity player = pond.add(*defs.getDef("shark"), {}, 50);
    host.players = {nullptr, player};

    pond.add(*ray, {500, 0}, 100);
    pond.step();
    EXPECT_EQ(host.warnings, 0);

    host.deadly = true;
    pond.add(*ray, {-500, 0}, 100);
    pond.add(*ray, {0, 500}, 40); // too small to eat the player
    pond.step();
    EXPECT_EQ(host.warnings, 1);
    EXPECT_EQ(ray->getEntityReactions().getRules(ContactKind::mouth)[0].effect, damage);
}
