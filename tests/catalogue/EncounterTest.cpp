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
    joystick = {1, 0};
    for (const char* const name : {"shark", "dolphin", "goldfish"}) {
        const Entity fish = place("clownfish_barrel1", {500, 1000}, 30);
        players = {place(name, {0, 1000}, 100)};
        const double area = players[0]->getActualArea();

        EXPECT_TRUE(runUntil([&] { return fish->getBeingEaten(); }, 3)) << name;
        EXPECT_GT(players[0]->getActualArea(), area) << name;
        players[0]->removeSelf();
    }
}

TEST_F(Encounter, AGreatWhiteSharkHuntsAndBitesASmallerPlayer)
{
    players = {place("dolphin", {0, 1000}, 80)};
    place("greatwhiteshark_ferry1", {300, 1050}, 200);
    EXPECT_TRUE(runUntil([&] { return !hits.empty(); }, 8));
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
