// How the rows of the catalogue's tables become definitions, and what holds for all creatures.
// ObjectsTest does the same for machines, weapons and buildings.

#include "catalogue/Catalogue.h"

#include "audio/SoundEffectSystem.h"
#include "catalogue/Attacks.h"
#include "catalogue/CatalogueFixture.h"
#include "catalogue/Players.h"
#include "catalogue/bases/Base.h"
#include "catalogue/variants/Variant.h"
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "core/text/StringTable.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/look/TalkingAnim.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "support/GameStep.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

namespace {

using Type = EntityController::Type;

// The area with which a player begins each part of a level.
constexpr double playersArea = 2000;

using Catalogue = CatalogueFixture;

// The base class is constructed first, so the toolkit, the log capture and the reference to the
// registry exist before the constructor fills the registry.
class WholeCatalogue : public Catalogue {
protected:
    WholeCatalogue() { buildCatalogue(defs); }

    // Returns under which name a meal of it is counted, or an empty text.
    std::string kindOf(const std::string& name) const
    {
        // Without a kind for the index the result is an empty text. Tests compare it like any
        // other name, so two forms that are both uncounted are equal.
        const auto kind = EatenEntityDefs::instance().getDef(def(name).getEatenEntityIndex());
        return kind ? kind->getName() : "";
    }
};

// Copies the rows of the bases' tables into one list, table by table. A table that isn't named in
// the loop escapes the tests that use this list.
std::vector<catalogue::Base> allBases()
{
    using namespace catalogue;
    std::vector<Base> rows;
    for (const Bases table : {playerBases, creatureBases, surfaceAndSkyBases, objectBases})
        for (const Base& row : table)
            rows.push_back(row);
    return rows;
}

// Does for the variants what allBases() does for the bases, so a new table of variants has to be
// named in this loop too.
std::vector<catalogue::Variant> allVariants()
{
    using namespace catalogue;
    std::vector<Variant> rows;
    for (const Variants table :
         {walkerVariants, objectVariants, fishVariants, airBreatherVariants, invertebrateVariants,
          submersibleVariants, coastVariants, swimmerVariants, warshipVariants, boatVariants,
          birdVariants, aircraftVariants, projectileVariants})
        for (const Variant& row : table)
            rows.push_back(row);
    return rows;
}

// ---- From rows to definitions

TEST_F(WholeCatalogue, EveryRowAddsADefinitionOfItsOwn)
{
    // Both loops below share this set, so a variant with the name of a base is found as well as
    // two equal names within one table.
    std::set<std::string> names;
    const auto check = [&](const std::string& name) {
        EXPECT_TRUE(defs.getDef(name)) << name << " isn't in the game";
        EXPECT_TRUE(names.insert(name).second) << "two rows have the name " << name;
    };
    for (const catalogue::Base& base : allBases())
        check(base.name);
    for (const catalogue::Variant& variant : allVariants())
        check(variant.name);
}

TEST_F(Catalogue, ARowOverridesItsFamilyAndAVariantItsBase)
{
    using namespace catalogue;
    // Must be static, because fish keeps its address in a constant expression. Each level
    // overrides one value of the level before: maxAngularVel goes from 100 to 200 in fish, growth
    // from 2 to 3 in the row of the tuna, and absDamage from 10 to 40 in the variant.
    static constexpr Family animal = {
        .settings = {.maxAngularVel = 100, .growth = 2, .absDamage = 10}};
    static constexpr Family fish = {&animal, {.maxAngularVel = 200}};
    static constexpr Base bases[] = {
        {"tuna", fish, skeleton("fish"), "fish_disp", "fish", {}, {.growth = 3}}};
    static constexpr Variant variants[] = {{"tuna_angry", "tuna", {}, {}, {.absDamage = 40}}};
    // Bases come first, since a variant is skipped when its base isn't in the registry yet.
    addBases(defs, bases);
    addVariants(defs, variants);

    for (const char* const name : {"tuna", "tuna_angry"}) {
        EXPECT_EQ(def(name).getMaxAngularVel(), 200) << name << " ignores its family";
        EXPECT_EQ(def(name).getEaterGrowthMultiplier(), 3) << name << " ignores its base's row";
    }
    // The 10 comes from animal, two levels up. It must survive the variant's 40, which belongs to
    // tuna_angry alone.
    EXPECT_EQ(def("tuna").getAbsDamage(), 10) << "a variant changes its base";
    EXPECT_EQ(def("tuna_angry").getAbsDamage(), 40) << "a variant ignores its own row";
}

TEST_F(WholeCatalogue, AVariantHasTheShapesAndTheSkeletonOfItsBase)
{
    for (const catalogue::Variant& row : allVariants()) {
        // Compares addresses, so the variant has to share the very shapes of its base. An equal
        // copy would fail.
        EXPECT_EQ(&def(row.name).getCollisionShapes(), &def(row.base).getCollisionShapes())
            << row.name << " has other shapes than its base";
        EXPECT_EQ(def(row.name).getSkeleton(), def(row.base).getSkeleton())
            << row.name << " has another skeleton than its base";
    }
}

TEST_F(WholeCatalogue, ARuleForABaseHoldsForItsVariantsAndForNobodyElse)
{
    for (const catalogue::Variant& variant : allVariants())
        EXPECT_EQ(def(variant.name).getAICategory(), def(variant.base).getAICategory())
            << "rules for " << variant.base << " forget " << variant.name;

    // Maps each category to the first base that has it. The second loop then finds any later base
    // with the same number.
    std::map<int, std::string> bases;
    for (const catalogue::Base& base : allBases()) {
        // emplace() leaves an existing entry alone, so other points to the earlier base when the
        // category is already taken. Players may share one category, and the next test even
        // demands it.
        const auto [other, isNew] = bases.emplace(def(base.name).getAICategory(), base.name);
        EXPECT_TRUE(isNew || def(base.name).isPlayer())
            << "rules for " << other->second << " hold for " << base.name << " too";
    }
}

TEST_F(WholeCatalogue, ARuleForThePlayerHoldsForEachOfItsCreatures)
{
    for (const char* const name : playerCreatures)
        EXPECT_EQ(def(name).getAICategory(), ElementEntityDefs::gooAIcategory)
            << "rules for the player forget the " << name;
}

TEST_F(WholeCatalogue, AMealCountsForItsKindInWhateverFormItIsEaten)
{
    // Two uncounted forms pass here, because kindOf() gives an empty text for both.
    for (const catalogue::Variant& variant : allVariants())
        EXPECT_EQ(kindOf(variant.name), kindOf(variant.base))
            << variant.name << " is counted apart from its base";
    // The first two lines spell out the expected kind, so they fail even if both forms have lost
    // theirs. A comparison of two forms, like the third, would let that pass.
    EXPECT_EQ(kindOf("penguin_slider"), "penguin_base");
    EXPECT_EQ(kindOf("humanskull_physic"), "humanskull_base");
    EXPECT_EQ(kindOf("treasurechest_open_base"), kindOf("treasurechest_close_base"));
}

TEST_F(WholeCatalogue, WhateverAPlayerEatsIsCountedExceptTheKid)
{
    ElementEntity player(def("shark"));
    // An area this large is meant to leave size out of the question, so that wouldEat() depends on
    // what the other one is.
    player.setActualArea(1e9);
    for (const auto& [name, entity] : defs.getDefs()) {
        // The check works in both directions: what the shark eats needs a kind, and what it
        // refuses must not have one. Names that begin with "kid_" must have none, even if the
        // shark would eat them.
        const bool counts = player.wouldEat(*entity) && !name.starts_with("kid_");
        EXPECT_EQ(kindOf(name) != "", counts)
            << name << (counts ? " is missing in the gallery" : " is in the gallery");
    }
}

TEST_F(WholeCatalogue, EveryTargetAndEveryShotExists)
{
    for (const auto& [name, entity] : defs.getDefs()) {
        SCOPED_TRACE(name);
        // A generic lambda, because the rules for contacts and those of the controllers come from
        // different calls but can all be read as TargetRule. A rule for everyone needs no
        // category. Any other rule must have got a number for its name, and a negative one means
        // that the name wasn't found.
        const auto expectResolved = [](const auto& rules) {
            for (const TargetRule& rule : rules)
                EXPECT_TRUE(rule.all || rule.category >= 0)
                    << "has a rule for \"" << rule.categoryName << "\", which doesn't exist";
        };
        expectResolved(entity->getEntityReactions().getRules(ContactKind::body));
        expectResolved(entity->getEntityReactions().getRules(ContactKind::mouth));

        for (int i = 0; i < entity->getNumControllers(); ++i)
            expectResolved(entity->getController(i)->getTargetRules());
        // Attacks that fire nothing have an empty shot and are passed over. The others keep their
        // shot as a name, so only a look in the registry tells whether it exists.
        for (const ControllerAttack* attack : attacksOf(*entity))
            if (!attack->getWeapon().shot.empty()) {
                EXPECT_TRUE(defs.getDef(attack->getWeapon().shot))
                    << "fires \"" << attack->getWeapon().shot << "\", which doesn't exist";
            }
    }
}

// The example in Rules.h.
TEST_F(WholeCatalogue, ARuleForANamedTargetBeatsOneForEveryoneAndASizeBeatsNone)
{
    using namespace catalogue;
    // The three rules overlap on purpose: one for everyone smaller, one for the player at any size
    // and one for a smaller player.
    static constexpr Variant variants[] = {
        {"hunter",
         "fish_base",
         {eatAllSmaller, mouth(player, damage), mouth(player, none, smaller)}}};
    addVariants(defs, variants);
    // The variant was added after buildCatalogue(), so the names in its rules still have to be
    // turned into categories before getReactionEffect() is asked.
    defs.setAICategoriesFromStrings();

    const auto effectOn = [&](const char* target, double sizeRatio) {
        // Only a copy is resized, so the definition in the registry keeps its area. A sizeRatio of
        // 0.5 gives the other one half the hunter's area.
        ElementEntity other(def(target));
        other.setActualArea(sizeRatio * def("hunter").getActualArea());
        return def("hunter").getReactionEffect(other, ContactKind::mouth);
    };
    // At half the hunter's area the shark fits all three rules, and the one that names both the
    // player and a size wins. At twice the area only the rule without a size fits. The salmon
    // isn't a player, so only the rule for everyone smaller is left for it.
    EXPECT_EQ(effectOn("shark", 0.5), none) << "it doesn't spare a smaller player";
    EXPECT_EQ(effectOn("shark", 2), damage) << "it doesn't hurt a larger player";
    EXPECT_EQ(effectOn("salmon_base", 0.5), eat) << "it doesn't eat a smaller fish";
}

TEST_F(Catalogue, AControllerAndItsGunGetTheValuesOfTheirRow)
{
    using namespace catalogue;
    // The numbers all differ from each other, so two members that are filled in the wrong order
    // show up in the comparisons below.
    static constexpr Gun gun = {"bullet_base", 70, 0.1, 12, 0.2, {0.5, 0.3}, 40, 4};
    static constexpr Variant variants[] = {
        {"hunter",
         "fish_base",
         {},
         {{attack, {smallerPlayer, except("crab_base")}, 2, 3, {700, 0.6, gun}}}}};
    // This fixture doesn't build the catalogue, so the table with fish_base has to be added before
    // the variant that is based on it.
    addBases(defs, creatureBases);
    addVariants(defs, variants);

    // The cast is to a reference, so it throws if the first controller isn't an attack, and the
    // test fails here.
    const auto& hunt = dynamic_cast<const ControllerAttack&>(*def("hunter").getController(0));
    const std::vector<AffectEntity>& targets = hunt.getTargetRules();
    // Ends the test if the number is wrong, since the lines below index the list without a check.
    ASSERT_EQ(targets.size(), 2u);
    // The row names smallerPlayer first and the exception second, but the exception is expected at
    // the front of the controller's list.
    EXPECT_EQ(targets[0].categoryName, "crab_base");
    EXPECT_FALSE(targets[0].affect);
    EXPECT_EQ(targets[1].categoryName, "player");
    EXPECT_EQ(targets[1].condition, Condition::smaller);
    EXPECT_EQ(hunt.getMaxSpeed(), 2);
    EXPECT_EQ(hunt.getAccel(), 3);
    EXPECT_EQ(hunt.getAffectDist(), 700);
    EXPECT_EQ(hunt.getNormalPriority(), 0.6);
    const ControllerAttack::Weapon& weapon = hunt.getWeapon();
    EXPECT_EQ(weapon.shot, gun.shot);
    EXPECT_EQ(weapon.speed, gun.speed);
    EXPECT_EQ(weapon.width, gun.width);
    EXPECT_EQ(weapon.minWidth, gun.minWidth);
    EXPECT_EQ(weapon.period, gun.period);
    EXPECT_EQ(weapon.muzzle, gun.muzzle);
    EXPECT_EQ(weapon.angle, gun.angle);
    EXPECT_EQ(weapon.maxShotEntities, gun.maxShots);
}

// Some definitions have a copy of a skeleton for themselves, where others share one. A definition is gone
// when a script has replaced it.
TEST_F(Catalogue, ACreatureKeepsItsCopiedSkeletonWhenItsDefinitionIsGone)
{
    using namespace catalogue;
    static constexpr Family plain;
    static constexpr Base bases[] = {
        {"twin", plain, skeletonCopy("shark"), "shark_disp", "fish", {}, {}, uncounted}};
    addBases(defs, bases);

    // Cloned while the definition still exists. After removeDef() the clone has to manage with
    // what it keeps alive itself.
    const ElementEntity::Pointer placed = def("twin").cloneEntity();
    defs.removeDef("twin");
    // Ends the test without a skeleton, because the lines after it need one.
    ASSERT_TRUE(placed->getSkeleton());
    EXPECT_NE(placed->getSkeleton(), SkeletonManager::instance().getSkeleton("shark"))
        << "it isn't a copy";
    // Sets up the animation only after the definition has gone, so it shows that the skeleton can
    // still be used and not just that the pointer is set.
    placed->initializeAnimatingEntity();
    EXPECT_TRUE(placed->getSkeletonState()) << "it can't take up a pose";
}

TEST_F(Catalogue, ACopyOfAnUnknownSkeletonIsLogged)
{
    using namespace catalogue;
    static constexpr Family plain;
    static constexpr Base bases[] = {
        {"ghost", plain, skeletonCopy("nowhere"), "shark_disp", "fish", {}, {}, uncounted}};
    addBases(defs, bases);
    // The row still becomes a definition, only without a skeleton. Had it been left out, def()
    // would throw.
    EXPECT_FALSE(def("ghost").getSkeleton());
    EXPECT_EQ(log.count("\"nowhere\" is missing"), 1);
}

TEST_F(Catalogue, AVariantOfAnUnknownBaseIsSkippedAndLogged)
{
    catalogue::addBases(defs, catalogue::creatureBases);
    // The bad row stands before the good one, so the test also shows that skipping a row doesn't
    // end the work on the table.
    static constexpr catalogue::Variant variants[] = {{"lost", "nowhere"}, {"found", "fish_base"}};
    catalogue::addVariants(defs, variants);

    EXPECT_FALSE(defs.getDef("lost"));
    EXPECT_TRUE(defs.getDef("found"));
    EXPECT_EQ(log.count("lost is skipped"), 1);
}

// ---- Players

TEST_F(WholeCatalogue, PlayersEatASmallerFishButNoShotAndNoOtherPlayer)
{
    for (const char* const name : playerCreatures) {
        ElementEntity player(def(name));
        player.setActualArea(playersArea);
        const auto eats = [&](const char* other) {
            ElementEntity prey(def(other));
            // The prey has a tenth of the player's area, 2000 / 10 = 200. Size therefore speaks
            // for eating it in each case, and a refusal has to come from what the other one is.
            prey.setActualArea(playersArea / 10);
            return player.wouldEat(prey);
        };
        EXPECT_TRUE(eats("clownfish_base")) << name << " starves";
        for (const char* const other : {"shark", "bullet_base", "missile_base", "torpedo_base"})
            EXPECT_FALSE(eats(other)) << name << " eats a " << other;
    }
}

TEST_F(WholeCatalogue, EachPlayerHasAVoiceAndMovesItsMouthWithIt)
{
    for (const char* const name : playerCreatures) {
        EXPECT_TRUE(def(name).getEntityGooSounds()) << name << " is mute";
        EXPECT_TRUE(def(name).getEntityYumYumSound()) << name << " doesn't praise a good meal";
        EXPECT_TRUE(def(name).getTalkingAnim()) << name << " talks with its mouth shut";
    }
}

TEST_F(WholeCatalogue, EachPlayerCanFreeItselfWhenItIsStuck)
{
    for (const char* const name : playerCreatures) {
        EXPECT_TRUE(def(name).getEntityTracker()) << name << " stays wedged in a narrow gap";
        EXPECT_TRUE(def(name).getEntityPinnedDown()) << name << " stays under an attacker";
    }
}

// ---- Creatures

// A new row often starts as a copy of another kind's. If there is a text, a picture, a skeleton or a
// sound with the name of a kind, it is meant for that kind.
TEST_F(WholeCatalogue, EachKindHasItsOwnNameLookMovementsAndSound)
{
    const SoundEffectSystem& sounds = SoundEffectSystem::instance();
    BGUI::ImageMaps& pictures = BGUI::ImageMaps::instance();
    BGUI::StringTable& texts = BGUI::StringTable::instance();
    for (const catalogue::Base& base : allBases()) {
        const std::string name = base.name;
        // "humanskull_base" becomes "humanskull". A name without "_base", such as "shark", stays
        // whole, because rfind() then returns npos and substr() takes everything.
        const std::string kind = name.substr(0, name.rfind("_base"));
        std::string thing = kind; // "house2" is a house too
        std::erase_if(thing, [](char c) { return c >= '0' && c <= '9'; });
        const ElementEntity& entity = def(name);
        SCOPED_TRACE(name);

        // Only the text is looked up without digits. Picture, skeleton and sound below use the
        // name with them, so "house2" may share its text with "house" but is held to a picture of
        // its own if there is one.
        if (texts.stringExists(thing + "_disp")) {
            EXPECT_EQ(entity.getDisplayName(), texts.getString(thing + "_disp"))
                << "is called like another kind";
        }
        if (pictures.pairExists(kind)) {
            // Collects the pictures that the entity uses. The one named after the kind must be
            // among them, and others may be there too.
            BGUI::CellPairCounts shown;
            entity.countPairUse(shown);
            EXPECT_TRUE(shown.contains(pictures.getPair(kind))) << "looks like another kind";
        }
        if (SkeletonManager::instance().getSkeleton(kind)) {
            EXPECT_TRUE(entity.getSkeleton() && entity.getSkeleton()->getName() == kind)
                << "doesn't move, or moves like another kind";
        }
        // A kind without a sound for being eaten passes. Otherwise one of its two sounds must be
        // the one with its name.
        if (const SoundEffect* const voice = sounds.getSoundEffect(kind);
            voice && entity.getEatenSound()) {
            EXPECT_TRUE(entity.getEatenSound() == voice || entity.getEaten2Sound() == voice)
                << "sounds like another kind";
        }
    }
}

TEST_F(WholeCatalogue, FishSwimBirdsFlyAndPeopleWalk)
{
    using namespace catalogue;
    // Goes through the tables of variants but asks their bases, so a base without a variant isn't
    // looked at here. The first pair is written out because it fixes the type for the others.
    for (const auto& [table, movement] : {std::pair{fishVariants, AnimationSlot::swim},
                                          {airBreatherVariants, AnimationSlot::swim},
                                          {swimmerVariants, AnimationSlot::swim},
                                          {birdVariants, AnimationSlot::fly},
                                          {aircraftVariants, AnimationSlot::fly},
                                          {walkerVariants, AnimationSlot::walk}})
        for (const Variant& row : table) // some of them stand still, but not their bases
            EXPECT_EQ(def(row.base).getMoveAnimSlot(), movement)
                << row.base << " moves with the wrong animation";
}

TEST_F(WholeCatalogue, FishSwimHeadFirst)
{
    for (const catalogue::Variant& fish : catalogue::fishVariants)
        EXPECT_TRUE(def(fish.name).getDirectedTravel()) << fish.name << " drifts sideways";
}

TEST_F(WholeCatalogue, WhoeverBreathesAirLetsOutBubbles)
{
    for (const catalogue::Variant& variant : catalogue::airBreatherVariants)
        EXPECT_TRUE(def(variant.name).getAirBubbleEmitter())
            << variant.name << " never breathes out";
}

TEST_F(WholeCatalogue, NoTwoKindsOfTheGalleryLookAlike)
{
    // The key joins the pictures, with their counts, and the red, green and blue of the tint. Two
    // kinds may thus share their pictures if their tints differ.
    std::map<std::pair<BGUI::CellPairCounts, std::array<float, 3>>, std::string> looks;
    for (const ElementEntity::Pointer& kind : EatenEntityDefs::instance().getDisplayEntities()) {
        BGUI::CellPairCounts pictures;
        kind->countPairUse(pictures);
        const BGUI::Colour tint = kind->getColour();
        // try_emplace() keeps the first kind with a look, so other names the kind that a later one
        // resembles.
        const auto [other, isNew] =
            looks.try_emplace({pictures, {tint.r, tint.g, tint.b}}, kind->getName());
        EXPECT_TRUE(isNew) << kind->getName() << " looks like " << other->second;
    }
}

// In the tables, prey and hunters differ by a word.
TEST_F(WholeCatalogue, NobodyHuntsOnlyTheLargerOrFleesOnlyTheSmaller)
{
    for (const auto& [name, entity] : defs.getDefs())
        for (int i = 0; i < entity->getNumControllers(); ++i) {
            const EntityController& drive = *entity->getController(i);
            for (const AffectEntity& rule : drive.getTargetRules()) {
                // Rules without a condition on size pass. Only the reversed condition fails, and
                // controllers of other types aren't checked.
                if (drive.getType() == Type::attack) {
                    EXPECT_NE(rule.condition, Condition::larger) << name << " hunts the larger";
                } else if (drive.getType() == Type::evade) {
                    EXPECT_NE(rule.condition, Condition::smaller) << name << " flees the smaller";
                }
            }
        }
}

// A slip of the decimal point in a speed or in an acceleration shows in the time between them.
TEST_F(WholeCatalogue, EveryoneReachesItsTopSpeedInAMoment)
{
    // Allows from 0.25 / 7, about 0.036, to 0.25 * 5 = 1.25 seconds. A speed of 200 with an
    // acceleration of 800 takes 0.25 seconds. With 80 it takes 2.5 and with 8000 only 0.025, and
    // both fail. An acceleration of 0 fails too, as the quotient is then infinite or not a number.
    const auto expectAMoment = [](double speed, double accel, const std::string& who) {
        constexpr double usual = 0.25; // seconds
        EXPECT_LT(speed / accel, usual * 5) << who << " too fast, or speeds up too slowly";
        EXPECT_GT(speed / accel, usual / 7) << who << " too slow, or speeds up too quickly";
    };
    for (const auto& [name, entity] : defs.getDefs()) {
        expectAMoment(entity->getMaxAngularVel(), entity->getAngularAccel(), name + " turns");
        for (int i = 0; i < entity->getNumControllers(); ++i) {
            const EntityController& drive = *entity->getController(i);
            expectAMoment(drive.getMaxSpeed(), drive.getAccel(), name + " moves");
        }
    }
}

TEST_F(WholeCatalogue, ABiteIsFeltButDoesntKillAPlayer)
{
    for (const auto& [name, definition] : defs.getDefs()) {
        ElementEntity attacker(*definition);
        // The attacker has 4 * 2000 = 8000 against the player's 2000. Its damage must lie between
        // 20 and 2000, both excluded.
        attacker.setActualArea(4 * playersArea);
        const double damage = attacker.getDamageAmount(playersArea);
        // Whoever does no damage or has no animation for biting isn't meant by this test.
        if (damage == 0 || !attacker.getSwimBiteAnim())
            continue;
        EXPECT_GT(damage, playersArea / 100) << name << " only tickles";
        EXPECT_LT(damage, playersArea) << name << " kills with one bite";
    }
}

TEST_F(WholeCatalogue, ALargerAttackerHurtsAtLeastAsMuch)
{
    for (const auto& [name, definition] : defs.getDefs()) {
        ElementEntity attacker(*definition);
        // Sets the area anew on each call, so it doesn't matter which argument of the comparison
        // is evaluated first. The ratios 0.001 and 1000 stand for areas of 2 and 2000000.
        const auto damageAt = [&](double sizeRatio) {
            attacker.setActualArea(sizeRatio * playersArea);
            return attacker.getDamageAmount(playersArea);
        };
        EXPECT_LE(damageAt(0.001), damageAt(1000)) << name << " hurts less when it is larger";
    }
}

// ---- Sounds

TEST_F(WholeCatalogue, EvenASmallOneIsHeardWhenItIsEaten)
{
    // Each definition has to register its sounds before loadNeeded() is called, which loads what
    // has been asked for.
    for (const auto& [name, entity] : defs.getDefs())
        entity->setNeededSounds();
    SoundEffectSystem::instance().loadNeeded();
    for (const auto& [name, definition] : defs.getDefs()) {
        if (definition->isPlayer())
            continue;
        // A sound still playing from the entity before would hide that this one is silent, as
        // several can share a sound.
        SoundEffectSystem::instance().stopAllSounds();
        ElementEntity entity(*definition);
        entity.setActualArea(100);
        entity.playEatenSound();
        // Either sound may be absent. Those that are set must both be playing.
        for (const SoundEffect* const sound : {entity.getEatenSound(), entity.getEaten2Sound()})
            EXPECT_TRUE(!sound || sound->isPlaying()) << name << " is eaten in silence";
    }
}

TEST_F(WholeCatalogue, WomenDontScreamLikeMen)
{
    for (const auto& [woman, man] :
         {std::pair{"swimmerfemale_base", "swimmermale_base"}, {"mermaid_base", "merman_base"}})
        EXPECT_NE(def(woman).getEatenSound(), def(man).getEatenSound())
            << woman << " and " << man << " scream alike";
}

// One playable file from the list of sounds. All takes of a sound have the same effect, while name
// is the file itself.
struct SoundFile {
    std::string effect;
    std::string name;
    float volume = 1;
    bool isEngine = false;
};

// Flattens the list into one entry per file. A "loopsound" carries its file in its own attributes
// and counts as an engine, and the takes of a sound are its "sample" children.
std::vector<SoundFile> readSoundList()
{
    BGUI::XmlDocument list;
    // An ASSERT can't be used in a function that returns a value, so a failed load is only
    // recorded and the function goes on.
    EXPECT_TRUE(list.loadFile(BGUI::Pathnames::instance().getSound() + "soundeffects.xml"));
    std::vector<SoundFile> files;
    BGUI::XmlElement root = list.getRoot();
    // root remembers how far the iteration has come, so it has to outlive the loop. The loop ends
    // when no child is left.
    while (BGUI::XmlElement sound = root.iterateChildren()) {
        SoundFile file;
        sound.queryStringAttribute("name", file.effect);
        file.isEngine = sound.getName() == "loopsound";
        const auto add = [&](const BGUI::XmlElement& element) {
            // The same file object serves all takes of a sound. Without this reset, a take that
            // gives no volume would be listed with that of the take before.
            file.volume = 1;
            element.queryStringAttribute("filename", file.name);
            element.queryFloatAttribute("volume", file.volume);
            files.push_back(file);
        };
        if (file.isEngine)
            add(sound);
        while (const BGUI::XmlElement take = sound.iterateChildren("sample"))
            add(take);
    }
    return files;
}

// Any take of a sound may play, and several engines run at once.
constexpr double mostDifference = 2.5;

TEST_F(Catalogue, TheTakesOfASoundAreAboutEquallyLoud)
{
    // The set sorts the volumes of an effect, so its first is the quietest and its last the
    // loudest. With 0.4 and 0.9 the limit is 2.5 * 0.4 = 1 and the effect passes; with 0.4 and 1.2
    // it fails.
    std::map<std::string, std::set<float>> volumes;
    for (const SoundFile& file : readSoundList())
        volumes[file.effect].insert(file.volume);
    for (const auto& [effect, values] : volumes)
        EXPECT_LT(*values.rbegin(), mostDifference * *values.begin())
            << "one take of " << effect << " is much louder than another";
}

TEST_F(Catalogue, EnginesAreAboutEquallyLoud)
{
    // Sorted by volume. Of several engines with the same volume only the first is kept, which is
    // enough because only the two extremes are compared.
    std::map<float, std::string> engines;
    for (const SoundFile& file : readSoundList())
        if (file.isEngine)
            engines.emplace(file.volume, file.effect);
    // Has to end the test, since an empty map has no first or last element to read below.
    ASSERT_FALSE(engines.empty());
    EXPECT_LT(engines.rbegin()->first, mostDifference * engines.begin()->first)
        << engines.rbegin()->second << " drowns " << engines.begin()->second;
}

TEST_F(Catalogue, APlayersMouthMovesWhileItsVoiceIsHeard)
{
    constexpr double dt = 0.016;
    // Uses the same dt as the loop below. mouth.update() is given no time of its own, so the two
    // have to advance in equal steps.
    const support::GameStep step(dt);
    for (const SoundFile& file : readSoundList()) {
        if (!file.effect.starts_with("goo") && !file.effect.starts_with("dolphin"))
            continue; // all other voices
        const SoundSample voice(file.name, 1);
        TalkingAnim mouth;
        mouth.animateSoundSample(&voice);
        const double length = SoundSample::getPresetSampleLength(file.name);
        // These start values make a mouth that never opens fail: closed stays 0 and can't exceed a
        // fifth of the length.
        double opened = length, closed = 0;
        // Runs for twice the length of the sound, so that a mouth still moving after 1.5 times the
        // length is noticed.
        for (double time = 0; time < 2 * length; time += dt, mouth.update())
            if (mouth.isMouthOpen()) {
                // opened keeps the earliest moment with an open mouth, and closed ends up as the
                // latest one. Pauses in between don't matter.
                opened = std::min(opened, time);
                closed = time;
            }
        // For a voice of 2 seconds the mouth must first open before 0.15 seconds and be open for
        // the last time between 0.4 and 3 seconds.
        EXPECT_LT(opened, 0.15) << file.name << " starts before the mouth opens";
        EXPECT_GT(closed, 0.2 * length) << file.name << " goes on long after the mouth has closed";
        EXPECT_LT(closed, 1.5 * length) << file.name << " ends while the mouth still moves";
    }
}

}
