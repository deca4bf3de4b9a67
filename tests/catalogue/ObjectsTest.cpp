// Vessels, aircraft, shots, plants, buildings, and whatever else is no animal.

#include "ai/creatures/ControllerAttack.h"
#include "audio/SoundEffectSystem.h"
#include "catalogue/Catalogue.h"
#include "catalogue/CatalogueFixture.h"
#include "catalogue/bases/Base.h"
#include "catalogue/variants/Variant.h"
#include "graphics/skeleton/AnimationSlots.h"

#include <map>
#include <set>

namespace {

class ObjectsTest : public CatalogueFixture {
protected:
    ObjectsTest() { buildCatalogue(defs); }
};

// Whether anyone can pass through it whom no other rule stops.
bool letsPass(const ElementEntity& entity)
{
    return std::ranges::any_of(
        entity.getEntityReactions().getRules(ContactKind::body),
        [](const EntityReaction& rule) { return rule.all && rule.effect == EntityReaction::none; });
}

TEST_F(ObjectsTest, SpeedsAndWeaponsSuitEachOther)
{
    for (const auto& [name, entity] : defs.getDefs()) {
        double slowest = 100, fastest = 0; // of the ways in which it moves
        for (int i = 0; i < entity->getNumControllers(); ++i) {
            const EntityController& controller = *entity->getController(i);
            const double timeToTopSpeed = controller.getMaxSpeed() / controller.getAccel();
            EXPECT_GT(timeToTopSpeed, 0.03) << name << ' ' << i;
            EXPECT_LT(timeToTopSpeed, 1) << name << ' ' << i;

            slowest = std::min(slowest, controller.getMaxSpeed());
            fastest = std::max(fastest, controller.getMaxSpeed());

            const auto* const attack = dynamic_cast<const ControllerAttack*>(&controller);
            if (!attack || attack->getWeapon().shot.empty())
                continue;
            const ControllerAttack::Weapon& weapon = attack->getWeapon();
            const ElementEntity& shot = def(weapon.shot);
            double shotSpeed = weapon.speed;
            if (shot.getNumControllers() > 0)
                shotSpeed = std::max(shotSpeed, shot.getController(0)->getMaxSpeed());
            EXPECT_GT(shotSpeed * weapon.width, controller.getMaxSpeed())
                << name << " overtakes its own shots";
            EXPECT_LE(weapon.maxShotEntities, 10) << name;
            EXPECT_EQ(weapon.period < 0.7, shot.getName().starts_with("bullet"))
                << name << ": only bullets follow each other quickly";
            EXPECT_GT(weapon.period, 0.05) << name;
            EXPECT_LT(weapon.period, 6) << name;
            EXPECT_GT(weapon.angle, 30) << name << " hardly ever aims";
            EXPECT_LT(weapon.angle, 180) << name << " doesn't aim";
            EXPECT_GT(attack->getAffectDist(), 200) << name << " shoots only when it touches";
        }
        EXPECT_LE(fastest, 4 * slowest) << name << " suddenly races off";
    }
}

// In widths per second.
TEST(ObjectTables, BoatsAreFastShipsSlowAndAircraftFastest)
{
    using namespace catalogue;
    const struct {
        Variants table;
        double least, most;
    } speeds[] = {{warshipVariants, 0.05, 1}, {boatVariants, 0.5, 5}, {aircraftVariants, 0.8, 7}};
    for (const auto& [table, least, most] : speeds)
        for (const Variant& variant : table)
            for (const Controller& drive : variant.controllers) {
                EXPECT_GT(drive.maxSpeed, least) << variant.name;
                EXPECT_LT(drive.maxSpeed, most) << variant.name;
            }
}

TEST_F(ObjectsTest, WhoHurtsInOneLevelDoesSoAboutAsMuchAsTheOthers)
{
    std::map<std::string, std::set<double>> damages;
    for (const auto& [name, definition] : defs.getDefs()) {
        const double damage = definition->getAbsDamage();
        const bool isHarmless = name.starts_with("oyster");
        if (damage > 0 && !isHarmless) {
            const bool isFromTheAir = definition->getNoGravity();
            EXPECT_GT(damage, 40) << name;
            EXPECT_LT(damage, isFromTheAir ? 3000 : 1000) << name;
            const std::string level = name.substr(name.find('_') + 1);
            damages[level.substr(0, level.find_last_of("0123456789") + 1)].insert(damage);
        }

        ElementEntity attacker(*definition);
        attacker.setActualArea(1000);
        const double least = attacker.getFracDamage(1e9);
        const double most = attacker.getFracDamage(1e-9);
        EXPECT_LE(least, most) << name << " hurts more when it is smaller";
        if (most > 0) {
            EXPECT_GT(least, 0.008) << name;
            EXPECT_LT(most, 0.35) << name;
        }
    }
    damages.erase("plankton1"); // it leads from the smallest to the largest
    for (const auto& [level, values] : damages)
        EXPECT_LE(*values.rbegin(), 6 * *values.begin()) << level;
}

TEST_F(ObjectsTest, OnlyTheMonsterOfTheLakeMakesItsEaterGrowEnormously)
{
    for (const auto& [name, definition] : defs.getDefs()) {
        EXPECT_GE(definition->getEaterGrowthMultiplier(), 1) << name;
        EXPECT_EQ(definition->getEaterGrowthMultiplier() > 6, name == "lochness_lochness1") << name;
    }
}

TEST_F(ObjectsTest, OnlyWhatHasAnEngineHums)
{
    for (const std::string kind :
         {"tallship", "sailboat", "windsurfer", "rowboat", "canoe", "kayak", "raft", "iceburg"})
        EXPECT_FALSE(def(kind + "_base").getLoopSound()) << kind;
    for (const catalogue::Base& base : catalogue::objectBases)
        EXPECT_FALSE(def(base.name).getLoopSound()) << base.name;
}

TEST_F(ObjectsTest, FlyersDontFallAndTorpedoesDontLeaveTheWater)
{
    for (const auto& [name, entity] : defs.getDefs()) {
        if (entity->getMoveAnimSlot() == AnimationSlot::fly) {
            EXPECT_TRUE(entity->getNoGravity()) << name;
            const std::string end =
                SoundEffectSystem::instance().getSoundEffectName(entity->getEaten2Sound());
            EXPECT_EQ(end.ends_with("crash"), entity->getLoopSound() != nullptr) << name;
        }
        if (name.starts_with("torpedo")) {
            EXPECT_FALSE(entity->getNoGravity()) << name;
        }
    }
}

TEST_F(ObjectsTest, BuildingsPlantsAndMinesHoldFastAndAllButMinesLetOthersPass)
{
    for (const auto& [name, entity] : defs.getDefs()) {
        const std::string kind = name.substr(0, name.find('_'));
        const auto isPartOfIt = [&](const char* word) { return kind.find(word) != kind.npos; };
        constexpr const char* fixtures[] = {"house", "tower",    "coral", "seaweed", "anemone",
                                            "tree",  "starfish", "mine",  "jump"};
        const bool liesOnTheSeaFloor = name.ends_with("_static") || name == "woodenbarrel_normal";
        const bool isFixture = std::ranges::any_of(fixtures, isPartOfIt);
        if (isFixture || liesOnTheSeaFloor) {
            EXPECT_TRUE(entity->getStaticBody()) << name;
        }
        if (isFixture) {
            EXPECT_EQ(letsPass(*entity), kind != "mine") << name;
        }
    }
}

TEST_F(ObjectsTest, ABoatThatLetsOthersPassBlocksThePlayer)
{
    for (const catalogue::Variants table :
         {catalogue::boatVariants, catalogue::warshipVariants, catalogue::swimmerVariants})
        for (const catalogue::Variant& variant : table) {
            const std::vector<EntityReaction>& rules =
                def(variant.name).getEntityReactions().getRules(ContactKind::body);
            const bool blocks = std::ranges::any_of(rules, [](const EntityReaction& rule) {
                return rule.categoryName == "player" && rule.effect == EntityReaction::slide;
            });
            const bool isScenery = std::string(variant.name) == "steamboat_lochness1a";
            EXPECT_EQ(letsPass(def(variant.name)) && !blocks, isScenery) << variant.name;
        }
}

// The usual time is a second.
TEST(ObjectTables, AShipWithATurningTimeOfItsOwnTurnsSlowly)
{
    using namespace catalogue;
    for (const Variants table : {warshipVariants, boatVariants})
        for (const Variant& variant : table)
            if (const auto& time = variant.settings.minTurnTime) {
                EXPECT_GT(*time, 1) << variant.name;
                EXPECT_LT(*time, 15) << variant.name;
            }
}

}
