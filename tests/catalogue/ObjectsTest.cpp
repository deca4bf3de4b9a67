// Machines, weapons, buildings, plants, and whatever else is no animal.

#include "catalogue/Attacks.h"
#include "catalogue/Catalogue.h"
#include "catalogue/CatalogueFixture.h"
#include "catalogue/variants/Variant.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "profile/Options.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <optional>

namespace {

// Reads the finished definitions and compares them with each other or with fixed limits; nothing
// is placed in a sea or moves. GoogleTest makes a new fixture for each test, so the constructor
// builds the catalogue every time. Tests of weapons go through forEachGunner, and the others
// choose by sounds, animations, tables or parts of names. The test of ObjectTables needs no
// catalogue, because it reads the rows of the tables themselves.
class ObjectsTest : public CatalogueFixture {
protected:
    using Weapon = ControllerAttack::Weapon;

    ObjectsTest() { buildCatalogue(defs); }

    // Visits everyone who shoots.
    void forEachGunner(const std::function<void(const std::string& name, const Weapon& weapon,
                                                double gunnersSpeed)>& visit) const
    {
        // Calls visit once for each attack that has a shot, so an entity with two such weapons is
        // visited twice. Attacks without a shot are skipped, as there would be no definition to
        // look up for them.
        for (const auto& [name, entity] : defs.getDefs())
            for (const ControllerAttack* attack : attacksOf(*entity))
                if (!attack->getWeapon().shot.empty())
                    visit(name, attack->getWeapon(), attack->getMaxSpeed());
    }
};

// It has an engine, or explodes.
bool isMachine(const ElementEntity& entity)
{
    // Judged by sound alone: either a loop sound or a normal death sound is enough. A player is no
    // machine, whatever it sounds like.
    return !entity.isPlayer() && (entity.getLoopSound() || entity.getNormalDeathSound());
}

bool isAnimal(const ElementEntity& entity)
{
    // Leaving out machines keeps the two kinds apart. An entity can also be neither, like a
    // player.
    return entity.getSwimBiteAnim() && !entity.isPlayer() && !isMachine(entity);
}

// ---- Weapons

TEST_F(ObjectsTest, NobodyIsTwiceAsFastAsItsOwnShots)
{
    forEachGunner([&](const std::string& name, const Weapon& weapon, double gunnersSpeed) {
        const ElementEntity& shot = def(weapon.shot);
        double speed = weapon.speed; // in widths of the shot, which may have a drive of its own
        // Takes the faster of the launch and the shot's own drive. Multiplying by the width below
        // turns widths into the unit of the gunner's speed: 10 widths of 20 each are 200, so the
        // gunner has to stay below 400.
        if (shot.getNumControllers() > 0)
            speed = std::max(speed, shot.getController(0)->getMaxSpeed());
        EXPECT_LT(gunnersSpeed, 2 * speed * weapon.width) << name << " leaves its shots behind";
    });
}

TEST_F(ObjectsTest, BulletsFollowEachOtherQuicklyAndEverythingElseTakesTimeToLoad)
{
    forEachGunner([](const std::string& name, const Weapon& weapon, double) {
        const bool isQuick = weapon.period < 0.6;
        // Works both ways: a bullet that takes 0.6 seconds or longer fails, and so does anything
        // else that is quicker.
        EXPECT_EQ(isQuick, weapon.shot.starts_with("bullet"))
            << name << " fires a " << weapon.shot << " every " << weapon.period << " seconds";
    });
}

TEST_F(ObjectsTest, AGunnerHasToFaceItsTargetButOnlyRoughly)
{
    forEachGunner([](const std::string& name, const Weapon& weapon, double) {
        EXPECT_GT(weapon.angle, 20) << name << " hardly ever fires";
        EXPECT_LT(weapon.angle, 180) << name << " fires without aiming";
    });
}

// Returns "sink1" for "killerwhale_sink1a" and "sealion_sink1b".
std::string levelOf(const std::string& variant)
{
    // Without an underscore, find returns npos, and adding 1 wraps round to 0, so the whole name
    // is kept.
    const std::string part = variant.substr(variant.find('_') + 1);
    // Cuts behind the last digit: "sink1a" becomes "sink1". Without a digit nothing is left, so
    // names such as "fish_base" and "turtle_base" all share one empty level.
    return part.substr(0, part.find_last_of("0123456789") + 1);
}

// Some levels forgive more than others, but the attackers of one level go together.
TEST_F(ObjectsTest, NobodyHurtsManyTimesAsMuchAsAnotherOfTheSameLevel)
{
    // The inner map is sorted by damage, so its first entry is the mildest attacker and its last
    // the strongest. Of several with equal damage only the first name is kept, which is enough for
    // the message.
    std::map<std::string, std::map<double, std::string>> damages;
    // Harmless definitions stay out, since a lowest damage of 0 would make the limit 0 too.
    for (const auto& [name, definition] : defs.getDefs())
        if (definition->getAbsDamage() > 0)
            damages[levelOf(name)].emplace(definition->getAbsDamage(), name);
    damages.erase("plankton1"); // it leads from the smallest creatures to the largest
    // A level is only created together with its first attacker, so begin() and rbegin() are valid.
    // If the mildest does 2, the strongest must do less than 14; a lone attacker passes.
    for (const auto& [level, byDamage] : damages)
        EXPECT_LT(byDamage.rbegin()->first, 7 * byDamage.begin()->first)
            << byDamage.rbegin()->second << " hurts too much, or " << byDamage.begin()->second
            << " too little";
}

TEST_F(ObjectsTest, AShotEndsWhereItHits)
{
    for (const catalogue::Variant& shot : catalogue::projectileVariants)
        EXPECT_EQ(def(shot.name).getReactionEffect(def("fish_base"), ContactKind::body),
                  EntityReaction::destroySelf)
            << shot.name << " goes on after hitting a fish";
}

TEST_F(ObjectsTest, TorpedoesStayInTheWater)
{
    for (const auto& [name, entity] : defs.getDefs())
        if (name.starts_with("torpedo")) {
            // Gravity is what brings a torpedo back down when it has left the water.
            EXPECT_FALSE(entity->getNoGravity()) << name << " flies on above the surface";
        }
}

// ---- Machines

TEST_F(ObjectsTest, FlyersDontFall)
{
    for (const auto& [name, entity] : defs.getDefs())
        if (entity->getMoveAnimSlot() == AnimationSlot::fly) {
            EXPECT_TRUE(entity->getNoGravity()) << name << " falls from the sky";
        }
}

TEST_F(ObjectsTest, MachinesHumAndAnimalsAndSimpleBoatsDont)
{
    using namespace catalogue;
    for (const Variants table : {warshipVariants, submersibleVariants, aircraftVariants})
        for (const Variant& machine : table)
            EXPECT_TRUE(def(machine.name).getLoopSound()) << machine.name << " is silent";
    // Boats are listed by name, here and below, because some have an engine while others go by
    // sail, oar or paddle, so no rule fits them all.
    for (const char* const boat : {"cruise_base", "ferry_base", "steamboat_base", "yacht_base"})
        EXPECT_TRUE(def(boat).getLoopSound()) << boat << " is silent";

    for (const Variants table :
         {fishVariants, airBreatherVariants, invertebrateVariants, swimmerVariants, birdVariants})
        for (const Variant& animal : table)
            EXPECT_FALSE(def(animal.name).getLoopSound()) << animal.name << " has an engine";
    for (const char* const boat : {"canoe_base", "kayak_base", "raft_base", "rowboat_base",
                                   "sailboat_base", "tallship_base", "windsurfer_base"})
        EXPECT_FALSE(def(boat).getLoopSound()) << boat << " has an engine";
}

TEST_F(ObjectsTest, TheEndOfAnAircraftIsHeard)
{
    // An aircraft can end in two ways, eaten or destroyed, and each has a sound of its own.
    for (const catalogue::Variant& aircraft : catalogue::aircraftVariants) {
        EXPECT_TRUE(def(aircraft.name).getEaten2Sound())
            << aircraft.name << " is eaten without a crash";
        EXPECT_TRUE(def(aircraft.name).getNormalDeathSound())
            << aircraft.name << " explodes in silence";
    }
}

TEST_F(ObjectsTest, AnEatenAnimalDoesntSoundLikeAMachine)
{
    // Sounds are compared by address: two entities sound alike if they share one SoundEffect.
    // Entities without an eaten sound are not entered, so a null pointer is never a key and silent
    // animals don't match.
    std::map<const SoundEffect*, std::string> machines;
    for (const auto& [name, entity] : defs.getDefs())
        if (isMachine(*entity) && entity->getEatenSound())
            machines.emplace(entity->getEatenSound(), name);
    // Needs a second pass, because an animal may come before the machine whose sound it shares.
    for (const auto& [name, entity] : defs.getDefs())
        if (isAnimal(*entity) && machines.contains(entity->getEatenSound())) {
            ADD_FAILURE() << name << " sounds like " << machines[entity->getEatenSound()];
        }
}

TEST_F(ObjectsTest, MachinesHardlyBleed)
{
    Options::instance().setBloodOn(true);
    const float blood = def("fish_base").getBleedAmount();
    // Stops the test here if fish don't bleed, as no machine could stay below a third of 0.
    ASSERT_GT(blood, 0);
    for (const auto& [name, entity] : defs.getDefs())
        if (isMachine(*entity)) {
            EXPECT_LT(entity->getBleedAmount(), blood / 3) << name << " bleeds like a fish";
        }
}

TEST_F(ObjectsTest, NoPlayerSwimsThroughABoat)
{
    for (const catalogue::Variants table : {catalogue::boatVariants, catalogue::warshipVariants})
        for (const catalogue::Variant& row : table) {
            const ElementEntity& boat = def(row.name);
            const bool isScenery = boat.getName() == "steamboat_lochness1a";
            // A copy, so that the new area doesn't change the definition that the next boats are
            // tested with.
            ElementEntity player(def("shark"));
            // Half the area makes the player smaller than the boat in each case, whatever their
            // usual sizes are.
            player.setActualArea(boat.getActualArea() / 2);
            EXPECT_TRUE(isScenery ||
                        boat.getReactionEffect(player, ContactKind::body) != EntityReaction::none)
                << boat.getName() << " lets a player pass";
        }
}

TEST(ObjectTables, ShipsTurnSlowlyButNotForever)
{
    for (const catalogue::Variants table : {catalogue::warshipVariants, catalogue::boatVariants})
        for (const catalogue::Variant& ship : table)
            if (const std::optional<double> seconds = ship.settings.minTurnTime) {
                // Rows that set no turn time are passed over by the condition above, so only times
                // given in the tables are checked.
                EXPECT_GT(*seconds, 0.75) << ship.name << " turns like a fish";
                EXPECT_LT(*seconds, 15) << ship.name << " hardly ever comes round";
            }
}

// ---- Things

TEST_F(ObjectsTest, BuildingsPlantsAndMinesHoldFast)
{
    constexpr const char* fixtures[] = {"house", "building", "tower",   "tree",
                                        "coral", "seaweed",  "anemone", "mine"};
    for (const auto& [name, entity] : defs.getDefs()) {
        // Keeps what comes before the first digit or underscore: "woodenbarrel_barrel1large" gives
        // "woodenbarrel". A name with neither is kept whole.
        const std::string kind = name.substr(0, name.find_first_of("0123456789_"));
        // Compares only the end of the kind, so a compound such as "lighthouse" counts as a house.
        const bool isFixture =
            std::ranges::any_of(fixtures, [&](const char* word) { return kind.ends_with(word); });
        // The suffix is looked for in the full name, because kind has lost everything from the
        // underscore on.
        if (isFixture || name.ends_with("_static")) {
            EXPECT_TRUE(entity->getStaticBody()) << name << " drifts away when it is pushed";
        }
    }
}

// The monster of the lake is the last meal of its level.
TEST_F(ObjectsTest, OneMealIsNotWorthTen)
{
    for (const auto& [name, entity] : defs.getDefs())
        if (name != "lochness_lochness1") {
            EXPECT_LT(entity->getEaterGrowthMultiplier(), 10)
                << name << " makes its eater grow enormously";
        }
}

}
