#include "EntityTest.h"

#include "entities/EntityEmitter.h"
#include "entities/body/EntityTracker.h"
#include "entities/control/ControllerRecords.h"
#include "entities/look/TalkingAnim.h"

using CopyTest = EntityTest;

// Creatures that keep coming are copies of one, and must not change with each other.
TEST_F(CopyTest, SharesShapesOwnsComponentsAndIsInNoLevel)
{
    const Entity original = pond.add(*shark(), {30, 40}, 100);
    original->setDrawPriority(7);
    original->createEntityTracker().updatePos({1, 1}, 10);
    original->createTalkingAnim().addMouthOpening(0, 1);
    original->setContVarPathFollow(std::make_shared<ContVarPathFollow>());
    original->setCustomAreaCoverage(0.3);
    original->eatEntity(pond.add(*ball(), {}, 10));

    const Entity copy = original->cloneEntity();
    EXPECT_EQ(copy->getPos(), Vector2d(30, 40));
    EXPECT_EQ(copy->getDrawPriority(), 7);
    EXPECT_EQ(&copy->getMouthShapes(), &original->getMouthShapes());
    EXPECT_TRUE(!copy->getLevel() && !copy->getB2Body() && !copy->getQuadtree());
    EXPECT_EQ(copy->getBiggestEatingArea(), 0);
    EXPECT_EQ(copy->getEntityTracker()->getTrailCount(), 0);
    EXPECT_TRUE(copy->getTalkingAnim()->isMouthOpen());
    EXPECT_NE(copy->getTalkingAnim(), original->getTalkingAnim());
    EXPECT_NE(copy->getContVarPathFollow(), original->getContVarPathFollow());

    for (const Entity& entity : {original, copy})
        entity->setAreaCoverage(0.9);
    EXPECT_EQ(original->getAreaCoverage(), 0.3);
    EXPECT_EQ(copy->getAreaCoverage(), 0.9);
}

TEST_F(CopyTest, ControllersAreClonedAndTheActiveOneStaysActive)
{
    const Entity original = ball();
    control(*original);
    const auto first = std::make_shared<TestController>();
    first->setFirst(true);
    original->addController(first);

    const Entity copy = original->cloneEntity();
    ASSERT_EQ(copy->getNumControllers(), 2);
    EXPECT_EQ(copy->getActiveController(), copy->getController(1).get());
    EXPECT_NE(copy->getActiveController(), first.get());
    EXPECT_EQ(copy->getController(0)->getEntity(), copy.get());
}

TEST_F(CopyTest, ACopiedEmitterEmitsFromTheCopy)
{
    Entity original = ball();
    original->setEntityEmitter(std::make_shared<EntityEmitter>());
    const Entity spawner = pond.add(*original, {300, 0}, 50);
    original.reset();

    EXPECT_TRUE(spawner->getEntityEmitter()->emit());
    EXPECT_EQ(pond.engine().getNumElements(), 2);
}
