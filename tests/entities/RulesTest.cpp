/*
 * Checks what happens when two entities touch: which effect their rules give, and what becomes of
 * both. Some tests set areas, names and rules and ask getReactionEffect() directly, without a
 * pond. Others let entities enter a pond, where the steps of the engine or the host's deadly flag
 * play a part. Rules name their victims by strings, which have to be turned into categories before
 * a rule is asked for.
 */
#include "EntityTest.h"

#include "entities/definitions/ElementEntityDefs.h"

using RulesTest = EntityTest;
using enum EntityReaction::EFFECT;

TEST_F(RulesTest, WhatBecomesOfTwoThatTouchDependsOnTheEffectsOfBoth)
{
    // What becomes of A by its own effect, with a letter for each effect of B in the same order:
    // . passes through, b bounces off, h is hurt and bounces off, H is hurt and passes through,
    // e is eaten, x is destroyed.
    const struct {
        const char* effect;
        const char* fates;
    } ofA[] = {
        {"ignores the other", "..e..."}, {"bumps into the other", ".beh.H"},
        {"eats the other", "......"},    {"hurts the other", ".beh.H"},
        {"destroys itself", ".xexxx"},   {"hurts the other and destroys itself", ".xexxx"},
    };

    const auto fateOf = [](const ElementEntity& entity) {
        // Death is asked first, as the area and speed of one that is gone no longer tell its fate.
        if (entity.isDead())
            return entity.getBeingEaten() ? 'e' : 'x';
        const bool isHurt = entity.getActualArea() < 50 * 50;
        if (entity.getVel().getR() < 50)
            return isHurt ? 'h' : 'b';
        return isHurt ? 'H' : '.';
    };
    // The effects are plain numbers here, so the rows of the table have to stand in the order of
    // the enum.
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

            const auto pair = [&](int own, int other) {
                return std::string("one that ") + ofA[own].effect + " touches one that " +
                       ofA[other].effect;
            };
            // Each of the two is looked up in its own row. One that bumps into an eater is at row
            // 1, column 2, and is eaten; the eater is at row 2, column 1, and passes through.
            EXPECT_EQ(fateOf(*a), ofA[row].fates[column]) << pair(row, column);
            EXPECT_EQ(fateOf(*b), ofA[column].fates[row]) << pair(column, row);
        }
}

TEST_F(RulesTest, TheFirstRuleThatFitsCategoryAndSizeDecides)
{
    const Entity hunter = ball("hunter");
    // Among the rules that fit, the one added last wins. A fish of 99 fits the first three and
    // gets the third, eat, while one of 100 isn't smaller and falls back to damage.
    hunter->addEntityReactionAllEntities(Condition::all, none, ContactKind::body);
    hunter->addEntityReaction("fish", Condition::all, damage, false, ContactKind::body);
    hunter->addEntityReaction("fish", Condition::smaller, eat, false, ContactKind::body);
    // No entity here has this category. If the rule fitted everyone instead, the answers for the
    // body would all be eat.
    hunter->addEntityReaction("misspelt", Condition::all, eat, false, ContactKind::body);
    const Entity fish = ball("fish");
    hunter->setAICategoriesFromStrings();
    hunter->setActualArea(100);

    fish->setActualArea(99);
    EXPECT_EQ(hunter->getReactionEffect(*fish, ContactKind::body), eat) << "a smaller fish";
    EXPECT_EQ(hunter->getReactionEffect(*fish, ContactKind::mouth), slide)
        << "its mouth has no rule";
    fish->setActualArea(100);
    EXPECT_EQ(hunter->getReactionEffect(*fish, ContactKind::body), damage) << "an equal fish";
    EXPECT_EQ(hunter->getReactionEffect(ElementEntity(), ContactKind::body), none) << "no fish";
}

TEST_F(RulesTest, OnlyPlayersBumpIntoPebbles)
{
    const Entity whale = ball();
    whale->setActualArea(5000);
    const Entity pebble = ball();
    pebble->setActualArea(100);
    // Neither has a rule, which would usually mean slide. The pebble is static and has a fiftieth
    // of the whale's area, and that spares the whale the bump until it is a player.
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
    // This was the last owner, so the shot has to learn of the end without having kept the gunner
    // alive.
    gunner.reset();
    EXPECT_EQ(shot->getEntityThatEmittedUs(), nullptr) << "it remembers one that is gone";
}

namespace {

// In a deadly level, some creatures eat a smaller player whom they would otherwise only hurt.
class DeadlyLevelTest : public EntityTest {
protected:
    DeadlyLevelTest()
    {
        constexpr bool eatsInADeadlyLevel = true;
        ElementEntityDefs& defs = ElementEntityDefs::instance();
        ray->addEntityReaction("shark", Condition::smaller, damage, eatsInADeadlyLevel,
                               ContactKind::mouth);
        defs.addDef(shark());
        defs.addDef(ray);
        // Comes after both definitions are added, since the ray's rule names the shark.
        defs.setAICategoriesFromStrings();
        player = pond.add(*defs.getDef("shark"), {}, 50);
        host.players = {nullptr, player}; // the first one is gone
    }

    EntityReaction::EFFECT biteOf(const ElementEntity& attacker) const
    {
        return attacker.getReactionEffect(*player, ContactKind::mouth);
    }

    const Entity ray = ball("ray");
    Entity player;
};

}

TEST_F(DeadlyLevelTest, ABiteEatsThePlayerInsteadOfHurtingIt)
{
    EXPECT_EQ(biteOf(*pond.add(*ray, {500, 0}, 100)), damage) << "in a usual level";
    // Set before the second ray is added, because a ray takes up the deadliness of the level as it
    // enters.
    host.deadly = true;
    EXPECT_EQ(biteOf(*pond.add(*ray, {-500, 0}, 100)), eat) << "in a deadly level";
    EXPECT_EQ(ray->getEntityReactions().getRules(ContactKind::mouth)[0].effect, damage)
        << "the definition changes, and with it all later levels";
}

TEST_F(DeadlyLevelTest, PlayersAreWarnedOfWhoeverCouldEatThem)
{
    pond.add(*ray, {500, 0}, 100);
    pond.step();
    EXPECT_EQ(host.warnings, 0) << "there is a warning of one that only hurts";

    host.deadly = true;
    // At 40 against the player's 50 this ray isn't larger, so its rule for smaller prey doesn't
    // fit. The first ray is still here, but it entered a usual level and gives no warning either.
    pond.add(*ray, {0, 500}, 40);
    pond.step();
    EXPECT_EQ(host.warnings, 0) << "there is a warning of one that is too small";
    pond.add(*ray, {-500, 0}, 100);
    pond.step();
    EXPECT_EQ(host.warnings, 1) << "there is no warning of one that eats players";
}
