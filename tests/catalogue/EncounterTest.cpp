// Puts the game's own definitions into the water with a player.

#include "ai/Sea.h"
#include "catalogue/Catalogue.h"
#include "entities/definitions/ElementEntityDefs.h"

namespace {

class Encounter : public Sea {
protected:
    Encounter()
    {
        buildCatalogue(defs);
        Options::instance().setControlMethod(Options::joystick);
    }

    Entity place(const std::string& name, const Vector2d& pos, double width)
    {
        return pond->add(*defs.getDefs().at(name), pos, width);
    }

    ElementEntityDefs& defs = ElementEntityDefs::instance();
};

TEST_F(Encounter, EachPlayerCreatureCatchesAFleeingFishAndGrows)
{
    joystick = {-1, 0};
    for (const char* const name : {"shark", "dolphin", "goldfish"}) {
        const Entity fish = place("clownfish_barrel1", {-500, 1000}, 30);
        players = {place(name, {0, 1000}, 100)};
        const double area = players[0]->getActualArea();

        EXPECT_TRUE(runUntil([&] { return fish->getBeingEaten(); }, 3)) << name;
        EXPECT_GT(players[0]->getActualArea(), area) << name;
        EXPECT_TRUE(players[0]->getFlipY()) << name << " swims on its back";
        EXPECT_NE(fish->getEffectColour(), BGUI::Colour()) << "its crumbs and its arrow are white";
        players[0]->removeSelf();
    }
}

TEST_F(Encounter, WhoeverSwimsFallsBackIntoTheWaterButOnlyThePlayerStaysInsideTheEdge)
{
    addWall({700, 0}, 800)->setWallType(ElementWall::edge); // from x = 300 on
    for (const char* const name : {"shark", "fish_base"}) {
        const Entity swimmer = place(name, {0, -100}, 60);
        EXPECT_TRUE(runUntil([&] { return swimmer->getPos().y > 100; }, 2)) << name;

        run(1, [&] { swimmer->setVel({600, 0}); });
        EXPECT_EQ(swimmer->getPos().x < 300, swimmer->isPlayer()) << name;
        swimmer->removeSelf();
    }
}

TEST_F(Encounter, ABulletFliesStraightUntilItHitsAWallOrItsTimeIsOver)
{
    addWall({600, -500}, 200);
    const Entity stopped = place("bullet_base", {0, -500}, 20);
    const Entity free = place("bullet_base", {0, -800}, 20);
    for (const Entity& bullet : {stopped, free})
        bullet->setVel({600, 0});

    EXPECT_TRUE(runUntil([&] { return stopped->isDead(); }, 2));
    EXPECT_GT(stopped->getPos().x, 450);
    run(1);
    EXPECT_FALSE(free->isDead());
    EXPECT_NEAR(free->getPos().y, -800, 1);
    EXPECT_TRUE(runUntil([&] { return free->isDead(); }, 10));
}

TEST_F(Encounter, ATorpedoHomesInOnThePlayerAndExplodes)
{
    players = {place("shark", {0, 1400}, 60)};
    const Entity torpedo = place("torpedo_sink1", {-500, 1000}, 40);
    EXPECT_TRUE(runUntil([&] { return torpedo->isDead(); }, 5));
    EXPECT_EQ(hits.size(), 1u);
    EXPECT_GE(additiveParticles.getNumActive(), 40) << "the sparks of its explosion";
}

TEST_F(Encounter, PeopleStayUprightOnLandAndFloatInTheWater)
{
    addWall({0, -300}, 400);
    const Entity walker = place("biologist_base", {150, -560}, 80);
    const Entity swimmer = place("biologist_barrel1", {40, 100}, 80);
    players = {place("shark", {0, 500}, 300)};
    walker->setVel({-400, 0});
    double tilt = 0;
    run(5, [&] {
        for (const Entity& person : {walker, swimmer})
            tilt = std::max(tilt, std::abs(std::remainder(person->getAngle(), 180)));
    });
    EXPECT_LT(tilt, 1);
    EXPECT_LT(swimmer->getPos().y, 80);
}

TEST_F(Encounter, AGreatWhiteSharkHuntsAndBitesASmallerPlayer)
{
    players = {place("dolphin", {0, 1000}, 80)};
    const Entity hunter = place("greatwhiteshark_ferry1", {300, 1050}, 200);
    EXPECT_TRUE(runUntil([&] { return !hits.empty(); }, 8));
    EXPECT_TRUE(hunter->getFlipY()) << "it swims on its back";
}

TEST_F(Encounter, EveryArmedVariantOpensFire)
{
    int armed = 0;
    for (const auto& [name, definition] : defs.getDefs()) {
        if (!definition->getAttackSound() || definition->getNumControllers() == 0 ||
            name == "fighterjet_flying2") // the only one with a gun's sound that just flees
            continue;

        // Aircraft attack a leaping player, and ships one that swims.
        const bool flies = name.starts_with("fighterjet") || name.starts_with("attackhelicopter");
        const Entity shooter = place(name, {-300, flies ? -600.0 : 0.0}, 150);
        players = {place("shark", {100, flies ? -600.0 : 150.0}, 40)};
        players[0]->setNoGravity(true);
        shots.clear();

        EXPECT_TRUE(runUntil([&] { return !shots.empty(); }, 5)) << name;
        shooter->removeSelf();
        players[0]->removeSelf();
        ++armed;
    }
    EXPECT_EQ(armed, 16 - 1); // the carrier of helicopters launches them without a sound
}

}
