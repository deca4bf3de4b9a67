/*
 * Checks which creatures each type of wall stops, and how a wall's Box2D body is made, resized and
 * removed. The fixture gives each test a new world and a wall with one round shape, but doesn't
 * join the two. A test must call setb2world before createB2Body has any effect, and calcOtherVars
 * before a new size or place reaches the body.
 */
#include "world/elements/ElementWall.h"

#include "support/LevelStandIns.h"
#include "world/physics/ShapeDefCircle.h"

#include <gtest/gtest.h>

#include <box2d/b2_circle_shape.h>
#include <box2d/b2_fixture.h>

namespace {

constexpr double physicsUnits = units::spriteToBox2dMult; // for each unit of a level

// In play, a wall stays as it is until its level ends, and in the level editor it has no body. The tests of a
// body that changes or goes are safeguards.
class ElementWallTest : public testing::Test {
protected:
    ElementWallTest()
    {
        const auto circle = std::make_shared<ShapeDefCircle>();
        // A share of the wall's width, not a length: 0.5 * 50 gives the radius of 25 that the
        // tests expect.
        circle->setRadius(0.5);
        wall.getShapeDefs()->getShapes().push_back(circle);
        wall.setPos({100, 200});
    }

    // Needs a body, so call it only after createB2Body has made one.
    float radius() const { return wall.getB2Body()->GetFixtureList()->GetShape()->m_radius; }

    const std::shared_ptr<b2World> world = std::make_shared<b2World>(b2Vec2(0, 0));
    ElementWall wall; // 50 wide
};

}

TEST_F(ElementWallTest, StopsWhomItsTypeNames)
{
    enum Creature { ordinary, player, leaving, ghost };
    const char* const names[] = {"an ordinary creature", "a player",
                                 "a creature that may leave the level", "one that heeds no walls"};
    support::Fish creatures[4];
    creatures[player].player = true;
    creatures[leaving].goThroughEdge = true;
    // Also a player, so its row shows that noWallReaction outweighs player: the type for players
    // only stops the other player but not this one.
    creatures[ghost].player = true;
    creatures[ghost].noWallReaction = true;

    const struct {
        const char* what;
        int type;
        bool stops[4]; // in the order above
    } cases[] = {{"for players only", ElementWall::gooOnly, {false, true, false, false}},
                 {"for everything", ElementWall::everything, {true, true, true, false}},
                 {"at the edge of the level", ElementWall::edge, {true, true, false, false}},
                 {"of an unknown type", 3, {false, false, false, false}},
                 {"of an invalid type", -1, {false, false, false, false}}};
    for (const auto& [what, type, stops] : cases) {
        SCOPED_TRACE(std::string("a wall ") + what);
        wall.setWallType(type);
        for (const Creature creature : {ordinary, player, leaving, ghost})
            EXPECT_EQ(wall.shouldCollideEntity(creatures[creature]), stops[creature])
                << names[creature];
    }
}

TEST_F(ElementWallTest, HasOneStaticBodyInPlay)
{
    wall.createB2Body();
    EXPECT_FALSE(wall.getB2Body()) << "without a world, as in the editor";

    wall.setb2world(world);
    wall.createB2Body();
    // The second call must keep or replace the first body, not add another, so the count below
    // stays 1.
    wall.createB2Body();
    EXPECT_EQ(world->GetBodyCount(), 1);
    EXPECT_EQ(wall.getB2Body()->GetType(), b2_staticBody);
    EXPECT_EQ(elementOf(*wall.getB2Body()), &wall);
    EXPECT_NEAR(wall.getB2Body()->GetPosition().x, 100 * physicsUnits, 1e-5);
    EXPECT_NEAR(wall.getB2Body()->GetPosition().y, 200 * physicsUnits, 1e-5);
    const b2Fixture& fixture = *wall.getB2Body()->GetFixtureList();
    EXPECT_GT(fixture.GetFriction(), 0.5) << "it is slippery";
    EXPECT_LT(fixture.GetRestitution(), 0.5) << "creatures bounce off it";
    EXPECT_NEAR(radius(), 25 * physicsUnits, 1e-5);
}

TEST_F(ElementWallTest, ItsBodyFollowsItWhenItIsRecalculated)
{
    wall.setb2world(world);
    wall.createB2Body();
    wall.setWidth(100);
    wall.setPos({0, 0});
    // The setters leave the body alone: its radius is still 0.5 * 50 = 25. Only calcOtherVars
    // brings it to 0.5 * 100 = 50.
    EXPECT_NEAR(radius(), 25 * physicsUnits, 1e-5);
    wall.calcOtherVars();
    EXPECT_NEAR(radius(), 50 * physicsUnits, 1e-5);
    EXPECT_EQ(wall.getB2Body()->GetPosition().x, 0);
}

TEST_F(ElementWallTest, ACopyHasNoBodyAndShapesOfItsOwn)
{
    wall.setb2world(world);
    wall.createB2Body();
    const auto copy = std::static_pointer_cast<ElementWall>(wall.clone());
    EXPECT_FALSE(copy->getB2Body());
    // If the copy shared its circle with the wall, this change would show in the wall too.
    copy->getShapeDefs()->getShapes()[0]->rescale(0, 0, 2);
    EXPECT_EQ(wall.getShapeDefs()->getShapes()[0]->getExtentX2(), 0.5);
}

TEST_F(ElementWallTest, ADeletedBodyDoesNotComeBackWhenItIsRecalculated)
{
    wall.setb2world(world);
    wall.createB2Body();
    wall.deleteB2Body();
    EXPECT_EQ(world->GetBodyCount(), 0);
    // Recalculating may renew a body that is there, but must not make one where there is none.
    wall.calcOtherVars();
    EXPECT_FALSE(wall.getB2Body());
}

TEST_F(ElementWallTest, ADeletedWallLeavesNoBodyBehind)
{
    {
        // The fixture's wall has no world yet, so the copy is given one itself. The block ends its
        // life before the last count.
        ElementWall brief(wall);
        brief.setb2world(world);
        brief.createB2Body();
        EXPECT_EQ(world->GetBodyCount(), 1);
    }
    EXPECT_EQ(world->GetBodyCount(), 0);
}
