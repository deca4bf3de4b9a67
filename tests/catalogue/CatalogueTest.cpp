#include "catalogue/Catalogue.h"

#include "ai/creatures/ControllerAttack.h"
#include "audio/SoundEffectSystem.h"
#include "catalogue/CatalogueFixture.h"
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
#include "profile/Options.h"
#include "support/GameStep.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <numeric>
#include <set>
#include <span>

namespace {

using Type = EntityController::Type;

using Catalogue = CatalogueFixture;

class WholeCatalogue : public Catalogue {
protected:
    WholeCatalogue() { buildCatalogue(defs); }

    std::string kindOf(const std::string& name) const
    {
        const auto kind = EatenEntityDefs::instance().getDef(def(name).getEatenEntityIndex());
        return kind ? kind->getName() : "";
    }

    // Checks that the kinds of each group share a sound, which no other group has.
    template <class Sound>
    void expectSoundsByGroup(std::span<const std::vector<std::string>> groups,
                             Sound* (ElementEntity::*soundOf)() const)
    {
        std::map<const Sound*, std::string> known;
        for (const auto& kinds : groups) {
            const Sound* const sound = (def(kinds.front() + "_base").*soundOf)();
            EXPECT_TRUE(sound && known.try_emplace(sound, kinds.front()).second)
                << kinds.front() << " sounds like " << known[sound];
            for (const std::string& kind : kinds)
                EXPECT_EQ((def(kind + "_base").*soundOf)(), sound)
                    << kind << " doesn't sound like " << kinds.front();
        }
    }
};

std::string targetOf(const TargetRule& rule)
{
    const std::string name = rule.all ? "*" : rule.categoryName;
    return rule.condition == Condition::all
               ? name
               : name + "/" + Condition::intToStringCondition(rule.condition);
}

// For example "player/smaller damage!, * none". The mark shows a rule that turns deadly.
std::string describe(const std::vector<EntityReaction>& rules)
{
    constexpr const char* effects[] = {"none", "slide", "eat", "damage", "die", "damage+die"};

    std::string text;
    for (const EntityReaction& rule : rules)
        text += (text.empty() ? "" : ", ") + targetOf(rule) + " " + effects[rule.effect] +
                (rule.damageTurnsDeadly ? "!" : "");
    return text;
}

std::string describe(const std::vector<AffectEntity>& rules)
{
    std::string text;
    for (const AffectEntity& rule : rules)
        text +=
            (text.empty() ? "" : ", ") + std::string(rule.affect ? "" : "not ") + targetOf(rule);
    return text;
}

const catalogue::Variant& rowOf(catalogue::Variants table, std::string_view name)
{
    return *std::ranges::find(table, name, &catalogue::Variant::name);
}

TEST_F(WholeCatalogue, EveryRowAddsADefinitionOfItsOwn)
{
    using namespace catalogue;
    std::set<std::string> names;
    const auto collect = [&](const auto& rows) {
        for (const auto& row : rows)
            EXPECT_TRUE(names.insert(row.name).second) << row.name << " stands in two rows";
    };
    for (const Bases table : {playerBases, creatureBases, surfaceAndSkyBases, objectBases})
        collect(table);
    for (const Variants table :
         {walkerVariants, objectVariants, fishVariants, airBreatherVariants, invertebrateVariants,
          submersibleVariants, coastVariants, swimmerVariants, warshipVariants, boatVariants,
          birdVariants, aircraftVariants, projectileVariants})
        collect(table);

    for (const std::string& name : names)
        EXPECT_TRUE(defs.getDef(name)) << name;
    EXPECT_EQ(log.count("is skipped"), 0);
}

TEST_F(WholeCatalogue, OnlyPlayersShotsTheKidAndTheHarmfulHoopCountAsNoKind)
{
    for (const auto& [name, entity] : defs.getDefs()) {
        const bool isShot = name.starts_with("bullet") || name.starts_with("missile") ||
                            name.starts_with("torpedo");
        const bool countsAsNone =
            isShot || entity->isPlayer() || name.starts_with("kid_") || name == "jump_hoop_damager";
        EXPECT_EQ(kindOf(name).empty(), countsAsNone) << name;
    }

    EXPECT_EQ(kindOf("clownfish_ferry1"), "clownfish_base");
    EXPECT_EQ(kindOf("penguin_static"), "penguin_base");
    EXPECT_EQ(kindOf("humanskull_physic_grownorm"), "humanskull_base");
    EXPECT_EQ(kindOf("treasurechest_close_static"), "treasurechest");
}

TEST_F(WholeCatalogue, VariantsShareTheCategoryAndTheShapesOfTheirBase)
{
    std::map<int, const ElementEntity*> baseOfCategory;
    for (const auto& [name, entity] : defs.getDefs()) {
        if (entity->getUseOthersInterVars())
            continue;
        const bool isFirst = baseOfCategory.emplace(entity->getAICategory(), entity.get()).second;
        EXPECT_TRUE(isFirst || entity->isPlayer())
            << name << " shares the category of another base";
    }
    for (const char* const name : {"shark", "dolphin", "goldfish"})
        EXPECT_EQ(def(name).getAICategory(), ElementEntityDefs::gooAIcategory);

    for (const auto& [name, entity] : defs.getDefs()) {
        if (!entity->getUseOthersInterVars())
            continue;
        const ElementEntity& base = *baseOfCategory.at(entity->getAICategory());
        EXPECT_EQ(name.substr(0, name.find('_')), base.getName().substr(0, name.find('_')));
        EXPECT_EQ(&entity->getCollisionShapes(), &base.getCollisionShapes()) << name;
        EXPECT_EQ(entity->getSkeleton(), base.getSkeleton()) << name;
    }
}

TEST_F(WholeCatalogue, EveryTargetAndEveryShotExists)
{
    for (const auto& [name, entity] : defs.getDefs()) {
        SCOPED_TRACE(name);
        const auto expectResolved = [](const auto& rules) {
            for (const TargetRule& rule : rules)
                EXPECT_TRUE(rule.all || rule.category >= 0) << rule.categoryName;
        };
        expectResolved(entity->getEntityReactions().getRules(ContactKind::body));
        expectResolved(entity->getEntityReactions().getRules(ContactKind::mouth));

        for (int i = 0; i < entity->getNumControllers(); ++i) {
            expectResolved(entity->getController(i)->getTargetRules());
            const auto attack =
                std::dynamic_pointer_cast<ControllerAttack>(entity->getController(i));
            if (attack && !attack->getWeapon().shot.empty()) {
                EXPECT_TRUE(defs.getDef(attack->getWeapon().shot)) << attack->getWeapon().shot;
            }
        }
    }
}

TEST_F(WholeCatalogue, ReactionRulesEndUpInTheOrderThatPlayReliesOn)
{
    const struct {
        const char* name;
        const char* body;
        const char* mouth;
    } cases[] = {
        {"shark",
         "jump_hoop_damager slide, torpedo_kill die, torpedo_base slide, missile_base slide, "
         "bullet_base slide, player slide, */smaller none",
         "jump_hoop_damager none, torpedo_kill none, torpedo_base none, missile_base none, "
         "bullet_base none, player none, */smaller eat"},
        {"jump_hoop_damager", "beachball_base slide, player damage, * none", ""},
        {"bucket_pier1", "", ""},
        {"rubberducky_ducky1", "player/smaller slide, * none", ""},
        {"log_coconut2", "* slide", "coconut_base eat, player/smaller damage!"},
        {"lighthouse_sink1a", "missile_base slide, * none, * none", ""},
        {"mine_pac1", "* damage+die", ""},
        {"goldfish_plankton1a", "player slide, */largerequal none",
         "dolphin_base none, player damage!, */smaller eat"},
        {"swordfish_ferry1", "player/smaller slide, * none",
         "dory_base/smaller eat, clownfish_base/smaller eat, yellow_base/smaller eat, "
         "player/smaller damage!"},
        {"penguin_iceburg1", "fish_base eat, player/smaller slide, * none",
         "player/smaller damage!"},
        {"polarbear_plankton1a", "polarbear_base none!",
         "penguin_base/smaller eat, player/smaller damage!"},
        {"shrimp_grass1", "player/smaller slide, * none", ""},
        {"shrimp_sink1a", "player/smaller slide, * none", ""},
        {"yellow_mines1", "mine_base die", ""},
        {"anemone_normal", "* none", "player/smaller damage!, */smaller eat"},
        {"oiltanker_iceburg2", "player/smaller slide, * none", ""},
        {"attackhelicopter_sink1a", "bullet_base die, missile_base die",
         "bullet_base die, missile_base die, player/smaller damage!"},
        {"torpedo_torpedo1", "torpedo_kill die, player damage+die, * die", ""},
    };
    for (const auto& c : cases) {
        const EntityReactions& reactions = def(c.name).getEntityReactions();
        EXPECT_EQ(describe(reactions.getRules(ContactKind::body)), c.body) << c.name;
        EXPECT_EQ(describe(reactions.getRules(ContactKind::mouth)), c.mouth) << c.name;
    }
}

TEST_F(WholeCatalogue, ControllersGetTheirTargetsAndValues)
{
    const auto targets = [&](const char* name, int index) {
        return describe(def(name).getController(index)->getTargetRules());
    };
    EXPECT_EQ(targets("dolphin", 0),
              "not jump_hoop_damager, not torpedo_kill, not torpedo_base, not missile_base, "
              "not bullet_base, not player, *");
    EXPECT_EQ(targets("greatwhiteshark_fisherman1", 1), "not fisherman_base, */smaller");
    EXPECT_EQ(targets("krill_plankton1", 1), "not krill_base, */largerequal");

    const EntityController& shipHunt = *def("spermwhale_moby1c").getController(2);
    const catalogue::Controller& hunt =
        rowOf(catalogue::airBreatherVariants, "spermwhale_moby1c").controllers.begin()[2];
    EXPECT_EQ(shipHunt.getNormalPriority(), hunt.extras.priority);
    EXPECT_EQ(shipHunt.getAffectDist(), hunt.extras.reach);
    EXPECT_EQ(shipHunt.getMaxSpeed(), hunt.maxSpeed);
    EXPECT_EQ(shipHunt.getAccel(), hunt.accel);

    const auto& jetGun =
        dynamic_cast<ControllerAttack&>(*def("fighterjet_dolphin2b").getController(3)).getWeapon();
    const catalogue::Gun& gun = *rowOf(catalogue::aircraftVariants, "fighterjet_dolphin2b")
                                     .controllers.begin()[3]
                                     .extras.gun;
    EXPECT_EQ(jetGun.shot, gun.shot);
    EXPECT_EQ(jetGun.speed, gun.speed);
    EXPECT_EQ(jetGun.width, gun.width);
    EXPECT_EQ(jetGun.minWidth, gun.minWidth);
    EXPECT_EQ(jetGun.period, gun.period);
    EXPECT_EQ(jetGun.muzzle, gun.muzzle);
    EXPECT_EQ(jetGun.angle, gun.angle);
    EXPECT_EQ(jetGun.maxShotEntities, 10);
}

TEST_F(WholeCatalogue, RowsOverrideTheirFamilyAndVariantsTheirBase)
{
    EXPECT_TRUE(def("squid_base").getDirectedTravel());
    EXPECT_FALSE(def("jellyfish_base").getDirectedTravel());
    for (const char* const name : {"turtle_base", "mermaid_base", "dolphin", "scuba_base"})
        EXPECT_TRUE(def(name).getAirBubbleEmitter()) << name;
    EXPECT_FALSE(def("helmet_base").getStaticBody());
    for (const char* const name : {"helmet_static", "octopus_octopus1", "biologist_lifeguard1",
                                   "kid_sink1", "fisherman_fisherman1"})
        EXPECT_TRUE(def(name).getStaticBody()) << name;
    EXPECT_GT(def("fish_iceburg1").getMaxAngularVel(), def("fish_base").getMaxAngularVel());
    EXPECT_EQ(def("beachball_base").getGravBuoyPoints().size(), 10u);
    EXPECT_GT(def("lochness_lochness1").getEaterGrowthMultiplier(), 1);
    EXPECT_NE(def("biologist_lifeguard1").getDisplayName(), def("biologist_base").getDisplayName());
    EXPECT_NE(def("mantle1_base").getColour(), def("outercore1_base").getColour());

    const catalogue::Settings& row = rowOf(catalogue::fishVariants, "barracuda_anemone2").settings;
    const double ratio = std::midpoint(row.fracDamageMin->sizeRatio, row.fracDamageMax->sizeRatio);
    const double share = std::midpoint(row.fracDamageMin->fraction, row.fracDamageMax->fraction);
    EXPECT_NEAR(def("barracuda_anemone2").getDamageAmount(10 / ratio), share * 10 / ratio, 1e-9);
}

TEST_F(WholeCatalogue, EachKindMovesInItsOwnWay)
{
    for (const auto& [name, slot] : {std::pair{"kid_base", AnimationSlot::walk},
                                     {"shark", AnimationSlot::swim},
                                     {"clownfish_base", AnimationSlot::swim},
                                     {"swimmermale_base", AnimationSlot::swim},
                                     {"seagull_base", AnimationSlot::fly},
                                     {"clam_base", AnimationSlot::idle}})
        EXPECT_EQ(def(name).getMoveAnimSlot(), slot) << name;
    for (const auto& [name, entity] : defs.getDefs())
        EXPECT_EQ(entity->getWobble(), name.starts_with("jellyfish")) << name;
}

TEST_F(WholeCatalogue, EachOccasionHasItsSound)
{
    EXPECT_TRUE(def("kayak_base").getEatenSound());
    EXPECT_EQ(def("kayak_base").getEaten2Sound(), def("lifering_base").getEatenSound())
        << "both are made of plastic";
    EXPECT_TRUE(def("mine_base").getNormalDeathSound());
    EXPECT_TRUE(def("ferry_base").getLoopSound());
    EXPECT_TRUE(def("shark").getEntityGooSounds());
    EXPECT_TRUE(def("shark").getEntityYumYumSound());
    EXPECT_TRUE(def("shark").getTalkingAnim());
}

// A row is easily copied from another kind's.
TEST_F(WholeCatalogue, WhatIsNamedAfterAKindBelongsToIt)
{
    const SoundEffectSystem& sounds = SoundEffectSystem::instance();
    BGUI::StringTable& texts = BGUI::StringTable::instance();
    for (const auto& [name, entity] : defs.getDefs()) {
        if (entity->getUseOthersInterVars())
            continue;
        SCOPED_TRACE(name);
        const std::string kind = name.substr(0, name.rfind('_'));
        // "house2" is a house too.
        for (std::string thing : {kind, name.substr(0, name.find_first_of("0123456789_"))}) {
            if (thing.starts_with("swimmer"))
                thing.insert(std::string("swimmer").size(), "_");
            if (texts.stringExists(thing + "_disp")) {
                EXPECT_EQ(entity->getDisplayName(), texts.getString(thing + "_disp"));
            }
        }
        if (entity->getSkeleton() || name.ends_with("_base")) {
            const std::string skeleton =
                entity->getSkeleton() ? entity->getSkeleton()->getName() : "";
            EXPECT_TRUE(SkeletonManager::instance().getSkeleton(kind)
                            ? skeleton == kind
                            : skeleton.empty() || skeleton.starts_with(kind))
                << "has the moving parts of \"" << skeleton << '"';
        }
        if (BGUI::ImageMaps::instance().pairExists(kind)) {
            BGUI::CellPairCounts pictures;
            entity->countPairUse(pictures);
            EXPECT_TRUE(pictures.contains(BGUI::ImageMaps::instance().getPair(kind)));
        }
        if (const SoundEffect* const lastWord = sounds.getSoundEffect(kind);
            lastWord && entity->getEatenSound()) {
            EXPECT_TRUE(entity->getEatenSound() == lastWord ||
                        entity->getEaten2Sound() == lastWord);
        }

        const std::string end = sounds.getSoundEffectName(entity->getEaten2Sound());
        if (end.ends_with("crash")) {
            EXPECT_NE(kind.find(end.substr(0, end.size() - 5)), kind.npos) << end;
        }

        const std::string engine = sounds.getSoundEffectLoopName(entity->getLoopSound());
        const auto hasThatEngine = [&](const auto& other) {
            return other.first.find(engine) != engine.npos;
        };
        if (!engine.empty() && std::ranges::any_of(defs.getDefs(), hasThatEngine)) {
            EXPECT_NE(kind.find(engine), kind.npos) << "has the engine of a " << engine;
        }
    }
}

TEST_F(WholeCatalogue, WhatBleedsSoundsSoftAndWhatBreathesAirIsNoFish)
{
    const std::set<std::string> hard = {"bone",        "coin",        "glass",  "hugemetal",
                                        "mediummetal", "metalcrunch", "popcan", "ring",
                                        "stonea",      "woodlarge"};
    Options::instance().setBloodOn(true);
    for (const auto& [name, entity] : defs.getDefs()) {
        const std::string voice =
            SoundEffectSystem::instance().getSoundEffectName(entity->getEatenSound());
        SCOPED_TRACE(name + ": " + voice);
        if (entity->getBleedAmount() > 0.3f) {
            EXPECT_FALSE(hard.contains(voice)) << "what bleeds is soft";
        }
        const bool hasNoVoiceOfItsOwn =
            std::set<std::string>{"kraken", "lochness", "manatee", "sunkenpiratesship"}.contains(
                name.substr(0, name.find('_')));
        if (entity->getAirBubbleEmitter() && !entity->isPlayer() && !hasNoVoiceOfItsOwn) {
            EXPECT_NE(voice, "fish");
        }
    }
}

// In the tables, prey and hunters differ by a word, and their speeds by a point.
TEST_F(WholeCatalogue, HuntersChaseTheSmallerAndPreyFleesTheLargerAtASensibleSpeed)
{
    for (const auto& [name, entity] : defs.getDefs()) {
        SCOPED_TRACE(name);
        if (entity->getSwimBiteAnim() || entity->getMoveAnimSlot() == AnimationSlot::fly) {
            EXPECT_GE(entity->getMaxAngularVel(), 100) << "turns for seconds";
            EXPECT_GE(entity->getAngularAccel(), entity->getMaxAngularVel()) << "turns late";
            EXPECT_LE(entity->getMaxAngularVel(), 1500) << "whirls around";
        }
        for (int i = 0; i < entity->getNumControllers(); ++i) {
            const EntityController& drive = *entity->getController(i);
            const bool flees = drive.getType() == Type::evade;
            if (!flees && drive.getType() != Type::attack)
                continue;
            for (const AffectEntity& rule : drive.getTargetRules())
                EXPECT_NE(rule.condition, flees ? Condition::smaller : Condition::larger);

            const bool isShot = kindOf(name).empty();
            EXPECT_LE(drive.getMaxSpeed(), isShot ? 60 : 12) << "widths a second";
            if (entity->getSwimBiteAnim()) {
                EXPECT_GE(drive.getMaxSpeed(), 0.4) << "creeps";
            }
        }
    }
}

TEST_F(WholeCatalogue, WhoeverIsEatenHasAVoiceOfItsKindAndSex)
{
    const SoundEffectSystem& sounds = SoundEffectSystem::instance();
    // Boats sound like those who sit in them.
    const std::set<std::string> women = {"kayak", "mermaid", "sailboat", "swimmerfemale",
                                         "windsurfer"};
    const std::set<std::string> men = {"aluminumfishingboat",
                                       "biologist",
                                       "canoe",
                                       "fisherman",
                                       "kid",
                                       "merman",
                                       "rowboat",
                                       "scuba",
                                       "snorkle",
                                       "swimmermale"};
    std::set<const SoundEffect*> ofThings;
    Options::instance().setBloodOn(true);
    for (const auto& [name, entity] : defs.getDefs()) {
        const std::string kind = name.substr(0, name.find('_'));
        const auto screamsLike = [&, entity = entity](const char* voice) {
            const SoundEffect* const scream = sounds.getSoundEffect(voice);
            return entity->getEatenSound() == scream || entity->getEaten2Sound() == scream;
        };
        EXPECT_EQ(screamsLike("ladydeath"), women.contains(kind)) << name;
        EXPECT_EQ(screamsLike("death"), men.contains(kind)) << name;
        const bool lives =
            entity->getSkeleton() || entity->getWavyImage() || entity->getSwimBiteAnim();
        if (entity->getLoopSound() || (!lives && entity->getBleedAmount() == 0))
            ofThings.insert(entity->getEatenSound());
    }
    // A seal's voice is a sea lion's. But all fish sound alike, and monsters growl like a crocodile.
    std::set<std::string> animals = {"clam", "crab", "oyster"};
    for (const auto& [name, entity] : defs.getDefs())
        if ((entity->getSwimBiteAnim() || entity->getMoveAnimSlot() == AnimationSlot::fly) &&
            !entity->getLoopSound())
            animals.insert(name.substr(0, name.find('_')));
    for (const std::string& animal : animals) {
        const ElementEntity::Pointer entity = defs.getDef(animal + "_base");
        if (!entity)
            continue;
        for (const SoundEffect* const sound : {entity->getEatenSound(), entity->getEaten2Sound()}) {
            const std::string voice = sounds.getSoundEffectName(sound);
            const auto isNamedSo = [&](const std::string& kind) {
                return kind.find(voice) != kind.npos || voice.find(kind) != voice.npos;
            };
            EXPECT_TRUE(isNamedSo(animal) || !ofThings.contains(sound))
                << animal << " sounds like a thing";
            EXPECT_TRUE(voice == "fish" || voice == "crocodile" || isNamedSo(animal) ||
                        std::ranges::none_of(animals, isNamedSo))
                << animal << " has the voice of a " << voice;
        }
    }
}

TEST_F(WholeCatalogue, EvenASmallOneIsHeardWhenItIsEaten)
{
    for (const auto& [name, entity] : defs.getDefs())
        entity->setNeededSounds();
    SoundEffectSystem::instance().loadNeeded();
    for (const auto& [name, definition] : defs.getDefs()) {
        if (definition->isPlayer())
            continue;
        SoundEffectSystem::instance().stopAllSounds();
        ElementEntity entity(*definition);
        entity.setActualArea(100);
        entity.playEatenSound();
        for (const SoundEffect* const sound : {entity.getEatenSound(), entity.getEaten2Sound()})
            EXPECT_TRUE(!sound || sound->isPlaying()) << name;
    }
}

// In all levels the player starts with about this area.
TEST_F(WholeCatalogue, ABiteHurtsWithoutKillingAndNobodyBleedsMoreThanAFish)
{
    constexpr double player = 2000;
    Options::instance().setBloodOn(true);
    const float blood = def("fish_base").getBleedAmount();
    EXPECT_GT(blood, 0);
    for (const auto& [name, definition] : defs.getDefs()) {
        EXPECT_LT(definition->getBleedAmount(), 1.5 * blood) << name;
        const bool neverMoves = !definition->getUseOthersInterVars() &&
                                definition->getMoveAnimSlot() == AnimationSlot::idle;
        const bool isThing =
            definition->getLoopSound() || definition->getNormalDeathSound() || neverMoves;
        if (isThing && !definition->isPlayer()) {
            EXPECT_LT(definition->getBleedAmount(), 0.3 * blood)
                << name << " is a thing, and bleeds";
        } else if (definition->getAirBubbleEmitter()) {
            EXPECT_GT(definition->getBleedAmount(), 0.3 * blood)
                << name << " breathes, and hardly bleeds";
        }
        ElementEntity attacker(*definition);
        attacker.setActualArea(4 * player);
        const double share = attacker.getDamageAmount(player) / player;
        if (share > 0) {
            attacker.setActualArea(40 * player);
            const double most = attacker.getDamageAmount(player) / player;
            EXPECT_GE(most, share) << name << " hurts less when it is larger";
            EXPECT_GT(share, 0.008) << name;
            EXPECT_LT(most, definition->getSwimBiteAnim() ? 0.5 : 2.0) << name;
        }
    }
}

TEST_F(WholeCatalogue, WhatIsMadeOfTheSameSoundsAlikeAndNothingElseDoes)
{
    const std::vector<std::string> materials[] = {
        {"lighthouse", "house", "house2", "house3", "aquariumbuilding", "moon", "braincoral1",
         "braincoral2", "redcoral1", "redcoral2", "pillarcoral1", "pillarcoral2", "staghorncoral1",
         "staghorncoral2"},
        {"canoe", "rowboat", "sailboat", "woodencrate", "woodenbarrel", "treasurechest_open",
         "lifeguardtower", "pier_boardwalk1", "pier_post2"},
        {"tallship", "sunkenpiratesship"},
        {"aircraftcarrier", "destroyer", "cruise", "oiltanker"},
        {"ferry", "yacht", "hovercraft", "jetski", "aluminumfishingboat", "nuclearsubmarine",
         "personalsubmarine", "underwatercar", "oilplatform", "helicopter", "attackhelicopter",
         "floatplane", "fighterjet", "jumbojet", "mine"},
        {"anchor", "goldbar", "jump_hoop", "armour_helmet", "armour_breastplate",
         "armour_gauntlet"},
        {"doubloon", "bottlecap"},
        {"beerbottle"},
        {"popcan"},
        {"beachball"},
        {"rubberducky"},
        {"lifering"},
        {"humanskull", "pearl"},
        {"log", "palmtree"},
        {"crab", "lobster", "shrimp", "clam", "oyster", "turtle"},
        {"jellyfish", "squid", "anemone", "seaweed", "seaweed2"},
        {"jumbosquid", "octopus"},
        {"fish", "clownfish", "dory", "salmon", "mackerel", "barracuda", "greatwhiteshark"},
        {"pelican", "puffin"},
    };
    expectSoundsByGroup(materials, &ElementEntity::getEatenSound);
}

TEST_F(WholeCatalogue, EnginesOfTheSameSizeSoundAlikeAndNothingElseDoes)
{
    const std::vector<std::string> engines[] = {
        {"aircraftcarrier", "destroyer", "oiltanker", "cruise", "ferry", "steamboat"},
        {"yacht"},
        {"aluminumfishingboat"},
        {"hovercraft"},
        {"nuclearsubmarine"},
        {"personalsubmarine", "underwatercar"},
        {"floatplane"},
        {"fighterjet", "jumbojet"},
        {"helicopter", "attackhelicopter"},
    };
    expectSoundsByGroup(engines, &ElementEntity::getLoopSound);
}

// Visits every file of the sound list, under the name of its effect, or as one of the "engines".
void forEachSound(const std::function<void(const std::string& effect, const std::string& file,
                                           float volume)>& visit)
{
    BGUI::XmlDocument list;
    ASSERT_TRUE(list.loadFile(BGUI::Pathnames::instance().getSound() + "soundeffects.xml"));
    const auto visitFile = [&](const std::string& effect, const BGUI::XmlElement& element) {
        std::string file;
        float volume = 1;
        element.queryStringAttribute("filename", file);
        element.queryFloatAttribute("volume", volume);
        visit(effect, file, volume);
    };
    BGUI::XmlElement root = list.getRoot();
    while (BGUI::XmlElement sound = root.iterateChildren()) {
        std::string name;
        sound.queryStringAttribute("name", name);
        if (sound.getName() == "loopsound")
            visitFile("engines", sound);
        while (const BGUI::XmlElement take = sound.iterateChildren("sample"))
            visitFile(name, take);
    }
}

// Several engines run at once, and any of the takes of a sound may play.
TEST_F(WholeCatalogue, EnginesAreAboutEquallyLoudAndSoAreTheTakesOfASound)
{
    std::map<std::string, std::set<float>> volumes;
    forEachSound([&](const std::string& effect, const std::string&, float volume) {
        volumes[effect].insert(volume);
    });
    EXPECT_GT(volumes["engines"].size(), 1u);
    for (const auto& [group, values] : volumes)
        EXPECT_LT(*values.rbegin(), 2.5 * *values.begin()) << group;
}

TEST_F(WholeCatalogue, APlayersMouthMovesWhileItsVoiceIsHeard)
{
    const support::GameStep step(0.016);
    forEachSound([](const std::string& effect, const std::string& file, float) {
        if (!effect.starts_with("goo") && !effect.starts_with("dolphin"))
            return;
        constexpr double dt = 0.016;
        const SoundSample sample(file, 1);
        TalkingAnim mouth;
        mouth.animateSoundSample(&sample);
        double first = 9, last = 0;
        for (double time = 0; time < 3; time += dt, mouth.update())
            if (mouth.isMouthOpen()) {
                first = std::min(first, time);
                last = time;
            }
        const double length = SoundSample::getPresetSampleLength(file);
        EXPECT_LT(first, 0.15) << file;
        EXPECT_GT(last, 0.25 * length) << file;
        EXPECT_LT(last, 1.2 * length) << file;
    });
}

TEST_F(WholeCatalogue, PlayersHaveTheHelpersForTightPlaces)
{
    EXPECT_TRUE(def("shark").getEntityTracker());
    EXPECT_TRUE(def("shark").getEntityPinnedDown());
}

TEST_F(Catalogue, ASkeletonCopyOutlivesItsDefinition)
{
    using namespace catalogue;
    static constexpr Family plain;
    static constexpr Base bases[] = {
        {"twin", plain, skeletonCopy("shark"), "shark_disp", "fish", {}, {}, uncounted},
        {"ghost", plain, skeletonCopy("nowhere"), "shark_disp", "fish", {}, {}, uncounted},
    };
    addBases(defs, bases);

    EXPECT_FALSE(def("ghost").getSkeleton());
    EXPECT_EQ(log.count("\"nowhere\" is missing"), 1);

    const ElementEntity::Pointer placed = def("twin").cloneEntity();
    defs.removeDef("twin");
    ASSERT_TRUE(placed->getSkeleton());
    EXPECT_NE(placed->getSkeleton(), SkeletonManager::instance().getSkeleton("shark"));
    placed->initializeAnimatingEntity();
    EXPECT_TRUE(placed->getSkeletonState());
}

TEST_F(Catalogue, AVariantOfAnUnknownBaseIsSkippedAndLogged)
{
    catalogue::addBases(defs, catalogue::creatureBases);
    static constexpr catalogue::Variant variants[] = {{"lost", "nowhere"}, {"found", "fish_base"}};
    catalogue::addVariants(defs, variants);

    EXPECT_FALSE(defs.getDef("lost"));
    EXPECT_TRUE(defs.getDef("found"));
    EXPECT_EQ(log.count("lost is skipped"), 1);
}

}
