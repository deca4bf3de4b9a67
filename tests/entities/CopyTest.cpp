#include "EntityTest.h"

#include "entities/EntityEmitter.h"
#include "entities/body/EntityTracker.h"
#include "entities/control/ControllerRecords.h"
#include "entities/look/TalkingAnim.h"

using CopyTest = EntityTest;

// Every creature of a level is a copy: of a definition, or of another creature.
TEST_F(CopyTest, LooksLikeItsOriginalAndStandsInTheSamePlace)
{
    const Entity original = pond.add(*shark(), {30, 40}, 100);
    original->setDrawPriority(7);
    const Entity copy = original->cloneEntity();
    EXPECT_EQ(copy->getPos(), original->getPos());
    EXPECT_EQ(copy->getDrawPriority(), original->getDrawPriority());
    EXPECT_EQ(&copy->getMouthShapes(), &original->getMouthShapes());
}

TEST_F(CopyTest, IsInNoLevelUntilItIsAdded)
{
    const Entity copy = pond.add(*shark(), {}, 100)->cloneEntity();
    EXPECT_FALSE(copy->getLevel());
    EXPECT_FALSE(copy->getB2Body());
    EXPECT_FALSE(copy->getQuadtree());
}

TEST_F(CopyTest, DoesNotChangeWithItsOriginal)
{
    const Entity original = ball();
    original->createTalkingAnim().addMouthOpening(0, 1);
    original->setContVarPathFollow(std::make_shared<ContVarPathFollow>());
    const Entity copy = original->cloneEntity();
    EXPECT_TRUE(copy->getTalkingAnim()->isMouthOpen()) << "it forgets what it was saying";
    EXPECT_NE(copy->getTalkingAnim(), original->getTalkingAnim()) << "both talk with one mouth";
    EXPECT_NE(copy->getContVarPathFollow(), original->getContVarPathFollow())
        << "both change their path together";
}

TEST_F(CopyTest, HasNeitherAMealNorATrailOfItsOwnYet)
{
    const Entity original = pond.add(*shark(), {}, 100);
    original->createEntityTracker().updatePos({1, 1}, 10);
    original->eatEntity(pond.add(*ball(), {}, 10));
    const Entity copy = original->cloneEntity();
    EXPECT_EQ(copy->getBiggestEatingArea(), 0) << "it opens its mouth for another's meal";
    EXPECT_EQ(copy->getEntityTracker()->getTrailCount(), 0) << "it follows another's trail";
}

// The coverage says how much of its width times its height a creature fills. One that a script sets
// by hand is kept when the measured ones are read from their file.
TEST_F(CopyTest, DoesNotKeepACoverageThatWasSetByHand)
{
    constexpr double byHand = 0.3, measured = 0.9;
    const Entity original = ball();
    original->setCustomAreaCoverage(byHand);
    const Entity copy = original->cloneEntity();
    for (const Entity& entity : {original, copy})
        entity->setAreaCoverage(measured);
    EXPECT_EQ(original->getAreaCoverage(), byHand);
    EXPECT_EQ(copy->getAreaCoverage(), measured);
}

// Controllers are the drives of a creature, such as to hunt and to flee.
TEST_F(CopyTest, HasControllersOfItsOwnOfWhichTheSameOneSteers)
{
    const Entity original = ball();
    control(*original);
    const auto steering = std::make_shared<TestController>();
    steering->setFirst(true); // so it comes before the others
    original->addController(steering);

    const Entity copy = original->cloneEntity();
    ASSERT_EQ(copy->getNumControllers(), 2);
    EXPECT_NE(copy->getController(1), steering) << "both have the same controller";
    EXPECT_EQ(copy->getActiveController(), copy->getController(1).get()) << "another one steers";
    EXPECT_EQ(copy->getController(0)->getEntity(), copy.get()) << "it steers the original";
}

// An emitter lets more and more creatures appear around its own.
TEST_F(CopyTest, EmitsFromItselfWhenItsOriginalIsGone)
{
    Entity original = ball();
    original->setEntityEmitter(std::make_shared<EntityEmitter>());
    const Entity copy = pond.add(*original, {300, 0}, 50);
    original.reset();

    EXPECT_TRUE(copy->getEntityEmitter()->emit());
    EXPECT_EQ(pond.engine().getNumElements(), 2);
}
