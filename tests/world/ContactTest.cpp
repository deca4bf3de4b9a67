/*
 * Lets fish and walls touch in a physics world and checks which contacts take effect, how often,
 * and who is pushed away or destroyed. Most tests place overlapping elements in an engine, step it
 * and read what their shared Outcome has recorded. Bodies and mouths of a fish can point to
 * different outcomes, which tells bites from bumps. The last two tests leave the stepping out and
 * hand contacts to a listener of their own, which collects them until they are run.
 */
#include "support/LevelStandIns.h"
#include "world/ElementEngine.h"
#include "world/elements/ElementWall.h"

#include <gtest/gtest.h>

using BGUI::Vector2d;
using support::Fish;
using support::Outcome;

namespace {

// A layer on a physics world, without cameras.
class ContactTest : public testing::Test {
protected:
    ContactTest() { engine.addLayer(); }

    // The fish keeps a pointer to the outcome, so the outcome must live as long as the engine is
    // stepped with this fish.
    std::shared_ptr<Fish> addFish(const Vector2d& pos, Outcome& outcome = Fish::collision)
    {
        const auto fish = std::make_shared<Fish>();
        fish->pos = pos;
        fish->side = 100;
        fish->bodies = fish->mouths = &outcome;
        engine.addElement(fish, 0);
        return fish;
    }

    // A mouth almost as large as the fish, at its right side.
    static void addMouth(Fish& fish)
    {
        // The shape is scaled by the side of the fish. With a side of 100, the circle lies 100
        // units to the right with a radius of 40 and covers x from 60 to 140. The fish needs its
        // body already, so it must have been added before.
        ShapeDefs mouth;
        const auto circle = std::make_shared<ShapeDefCircle>();
        circle->setCenter({1, 0});
        circle->setRadius(0.4);
        mouth.getShapes().push_back(circle);
        mouth.addShapesToBody(*fish.body, false, fish.side, false, true, 0, 0, 0);
    }

    std::shared_ptr<ElementWall> addWall(int type = ElementWall::everything)
    {
        const auto wall = std::make_shared<ElementWall>();
        wall->setWidth(100);
        wall->setWallType(type);
        const auto circle = std::make_shared<ShapeDefCircle>();
        circle->setRadius(0.5);
        wall->getShapeDefs()->getShapes().push_back(circle);
        engine.addElement(wall, 0);
        return wall;
    }

    void step(int steps = 1)
    {
        for (int i = 0; i < steps; ++i)
            engine.update({});
    }

    ElementEngine engine{nullptr};
};

}

TEST_F(ContactTest, TheRulesOfBothDecideWhatTouchingDoes)
{
    const struct {
        const char* what;
        bool noEffect, noCollision;
        bool isRecorded, isPushedAway;
    } cases[] = {
        {"collide", false, false, true, true},
        {"one eats the other", false, true, true, false},
        {"don't care", true, true, false, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // A new outcome for each case starts with no records. The fish that point to it are
        // removed below, before it goes out of scope.
        Outcome outcome;
        outcome.noEffect = c.noEffect;
        outcome.noCollision = c.noCollision;
        const auto first = addFish({0, 0}, outcome);
        const auto second = addFish({80, 0}, outcome);
        step(3);
        // Both fish share the outcome, yet three steps give 3 records and not 6: a pair is
        // reported once a step.
        EXPECT_EQ(outcome.ran.size(), c.isRecorded ? 3u : 0u) << "in every step";
        EXPECT_EQ(second->pos.x > 80.01, c.isPushedAway);
        engine.removeElement(first);
        engine.removeElement(second);
    }
}

// A safeguard: in the game, whoever leaves loses its body at once and touches nothing more.
TEST_F(ContactTest, WhatLeavesStillHasItsLastContacts)
{
    Outcome outcome;
    addFish({0, 0}, outcome)->isLeaving = true; // in this first step, which also clears out
    addFish({80, 0}, outcome);
    step();
    // The effects run although the same step removes one of the two.
    EXPECT_EQ(outcome.ran.size(), 1u);
    EXPECT_EQ(engine.getNumElements(), 1);
}

TEST_F(ContactTest, AMouthBitesOnceHoweverLongItTouches)
{
    Outcome nothing, bite;
    nothing.noEffect = nothing.noCollision = true;
    const auto eater = addFish({0, 0}, bite);
    addMouth(*eater);
    const auto prey = addFish({140, 0}, bite);
    // addFish() gave both kinds of contact the same outcome. Now only the mouths keep the bite, so
    // a touch of the bodies couldn't be mistaken for one.
    eater->bodies = prey->bodies = &nothing;
    // The mouth reaches to 140 and the prey begins at 90, so they overlap from the start, while
    // the eater's own body ends at 50. Touching bodies would be recorded in each step, but this
    // contact only in the first.
    step(5);
    ASSERT_EQ(bite.ran.size(), 1u);
    EXPECT_EQ(bite.ran[0], (Outcome::Pair{eater.get(), prey.get()}));
}

// A bite needs a mouth at a body.
TEST_F(ContactTest, TwoMouthsDoNotTouch)
{
    Outcome bite;
    addMouth(*addFish({0, 0}, bite));
    const auto other = addFish({200, 0}, bite);
    // Turned by half a circle, the second mouth covers 60 to 140 as well, just where the first one
    // is. Neither reaches the other's body, which begins at 150 or ends at 50.
    other->body->SetTransform(other->body->GetPosition(), b2_pi);
    addMouth(*other);
    step(3);
    EXPECT_TRUE(bite.ran.empty());
}

TEST_F(ContactTest, AWallDestroysShotsOnly)
{
    addWall();
    const auto fish = addFish({80, 0});
    step();
    EXPECT_EQ(fish->timesDestroyed, 0);
    // The overlap of 20 units isn't resolved in one step, so the fish still touches the wall in
    // the next.
    fish->destroyOnWallHit = true; // like a shot
    step();
    EXPECT_EQ(fish->timesDestroyed, 1);
}

TEST_F(ContactTest, WhatHeedsNoWallsIsNeitherStoppedNorDestroyed)
{
    addWall();
    const auto ghost = std::make_shared<Fish>();
    // Both flags are set to show that ignoring walls wins over being destroyed by them.
    ghost->noWallReaction = ghost->destroyOnWallHit = true;
    ghost->pos = {-40, 0};
    ghost->side = 100;
    engine.addElement(ghost, 0);
    step(5);
    EXPECT_NEAR(ghost->pos.x, -40, 1e-4);
    EXPECT_EQ(ghost->timesDestroyed, 0);
}

// A player that has grown into a wall would be held there by the pass for fast bodies.
TEST_F(ContactTest, StuckCreaturesCanLeaveAWall)
{
    // Returns how far a fish gets in one step along the wall that it is stuck in. It is removed
    // again, so the two runs don't affect each other, whichever comes first.
    const auto moved = [&](bool skips) {
        const auto fish = std::make_shared<Fish>();
        fish->pos = {60, 0};
        fish->side = 100;
        fish->vel = {0, 3000};
        fish->skipContinuousCollision = skips;
        engine.addElement(fish, 0);
        step();
        const double distance = fish->pos.y;
        engine.removeElement(fish);
        return distance;
    };
    addWall();
    EXPECT_GT(moved(true), moved(false) + 1);
}

// A safeguard: the engine keeps all that touches until the effects have run.
TEST_F(ContactTest, ACreatureThatDisappearsWhileTouchingIsIgnored)
{
    Outcome outcome;
    const auto stays = addFish({0, 0}, outcome);
    ElementContactListener listener;
    {
        // The block ends the life of this creature before the contacts run, so the listener must
        // notice that it is gone.
        const auto leaves = std::make_shared<Fish>();
        listener.addContact(*stays, *leaves, ContactKind::body, ContactKind::body);
        listener.addContact(*stays, *leaves, ContactKind::body, ContactKind::body);
    }
    listener.runContacts();
    EXPECT_TRUE(outcome.ran.empty());
}

TEST_F(ContactTest, AContactThatRepeatsTheLastCountsOnce)
{
    Outcome outcome;
    const auto stays = addFish({0, 0}, outcome);
    ElementContactListener listener;
    const auto other = std::make_shared<Fish>();
    const auto third = std::make_shared<Fish>();
    listener.addContact(*stays, *other, ContactKind::body, ContactKind::body);
    listener.addContact(*stays, *other, ContactKind::body, ContactKind::body);
    listener.addContact(*stays, *other, ContactKind::mouth, ContactKind::body);
    listener.addContact(*stays, *third, ContactKind::mouth, ContactKind::body);
    // Of the four contacts, the second equals the one before it and is dropped. The third differs
    // in its kind and the fourth in its partner, so 3 remain.
    listener.runContacts();
    EXPECT_EQ(outcome.ran.size(), 3u);
    // Running the contacts also empties the list, so nothing runs twice.
    listener.runContacts();
    EXPECT_EQ(outcome.ran.size(), 3u);
}
