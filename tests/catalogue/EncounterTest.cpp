// Puts the game's own definitions into the water with a player.

#include "ai/Sea.h"
#include "ai/creatures/ControllerAttack.h"
#include "audio/SoundEffectSystem.h"
#include "catalogue/Catalogue.h"
#include "effects/PlayView.h"
#include "effects/particles/AirParticle.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"

#include <map>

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

    void removeBoth(const Entity& one, const Entity& other)
    {
        one->removeSelf();
        other->removeSelf();
        step();
    }

    static bool hasEnded(const Entity& entity)
    {
        return entity->isDead() || entity->getBeingEaten();
    }

    static bool hasController(const ElementEntity& entity, EntityController::Type type)
    {
        for (int i = 0; i < entity.getNumControllers(); ++i)
            if (entity.getController(i)->getType() == type)
                return true;
        return false;
    }

    // Whether it attacks this prey, or anything if none is given, with a gun or without one.
    static bool attacks(const ElementEntity& entity, bool withGun, ElementEntity* prey = nullptr)
    {
        for (int i = 0; i < entity.getNumControllers(); ++i) {
            const auto attack =
                std::dynamic_pointer_cast<ControllerAttack>(entity.getController(i));
            if (attack && attack->getWeapon().shot.empty() != withGun &&
                (!prey || attack->affectEntity(*prey)))
                return true;
        }
        return false;
    }

    // How often a second it repeats its movement.
    double strokesPerSecond(const Entity& entity)
    {
        const BoneAnimationPlaying& strokes =
            entity->getBoneAnimationsPlaying()->getNormalAnimation();
        const double before = strokes.getAnimTime();
        step();
        return std::fmod(strokes.getAnimTime() - before + 1, 1) / dt;
    }

    ElementEntityDefs& defs = ElementEntityDefs::instance();
};

TEST_F(Encounter, EachPlayerCreatureCatchesAFleeingFishAndGrows)
{
    for (const char* const name : {"shark", "dolphin", "goldfish"}) {
        joystick = {-1, 0};
        const Entity fish = place("clownfish_barrel1", {-500, 1000}, 30);
        players = {place(name, {0, 1000}, 100)};
        const double area = players[0]->getActualArea();

        EXPECT_TRUE(runUntil([&] { return fish->getBeingEaten(); }, 3)) << name;
        EXPECT_GT(players[0]->getActualArea(), area) << name;
        EXPECT_TRUE(players[0]->getFlipY()) << name << " swims on its back";
        EXPECT_NE(fish->getEffectColour(), BGUI::Colour()) << "its crumbs and its arrow are white";
        joystick = {0, 1};
        run(1);
        EXPECT_GT(std::abs(std::remainder(players[0]->getAngle(), 180)), 60)
            << name << " can't dive";
        players[0]->removeSelf();
    }
}

TEST_F(Encounter, WhoeverSwimsFallsBackIntoTheWaterButOnlySomeStayInsideTheEdge)
{
    addWall({700, 0}, 800)->setWallType(ElementWall::edge); // from x = 300 on
    for (const auto& [name, staysInside] :
         {std::pair{"shark", true}, {"crocodile_crocodile1", true}, {"fish_base", false}}) {
        const Entity swimmer = place(name, {0, -100}, 60);
        EXPECT_TRUE(runUntil([&] { return swimmer->getPos().y > 100; }, 2)) << name;

        run(1, [&] { swimmer->setVel({600, 0}); });
        EXPECT_EQ(swimmer->getPos().x < 300, staysInside) << name;
        swimmer->removeSelf();
    }
}

TEST_F(Encounter, WhoeverSwimsSplashesWhenItFallsIntoTheWater)
{
    pond->waves().activateVisuals();
    WaterParticleEngine& drops = *pond->waves().getPoolAt({0, 100})->getWaterParticleEngine();
    for (const auto& [name, definition] : defs.getDefs()) {
        if (definition->getUseOthersInterVars() || !definition->getSwimBiteAnim())
            continue;
        drops.clearActive();
        const Entity swimmer = place(name, {0, -30}, 60);
        run(0.2, [&] { swimmer->setVel({0, 600}); });
        EXPECT_GT(drops.getNumActive(), 0) << name;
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

    const Entity missile = place("missile_base", {0, -800}, 20);
    const Entity torpedo = place("torpedo_base", {0, 800}, 20);
    run(3);
    EXPECT_FALSE(missile->isDead() || torpedo->isDead()) << "they need time to hunt";
}

TEST_F(Encounter, ATorpedoHomesInOnThePlayerAndExplodes)
{
    players = {place("shark", {0, 1400}, 60)};
    const Entity torpedo = place("torpedo_sink1", {-500, 1000}, 40);
    EXPECT_TRUE(runUntil([&] { return torpedo->isDead(); }, 5));
    EXPECT_EQ(hits.size(), 1u);
    EXPECT_GT(additiveParticles.getNumActive(), 25) << "the sparks of its explosion";
}

TEST_F(Encounter, WhoeverTouchesADangerIsHurtOrEaten)
{
    for (const char* const name :
         {"anemone_normal", "fighterjet_fighterjet1", "greatwhiteshark_pac1",
          "jellyfish_jellyfish1", "mine_mines1", "salmon_salmon1a"}) {
        const Entity danger = place(name, {0, 1000}, 200);
        players = {place("shark", danger->getMouthEntryWorldPos(), 60)};
        run(0.1);
        EXPECT_TRUE(hasEnded(players[0]) || (!hits.empty() && hits.back() > 0)) << name;
        removeBoth(danger, players[0]);
        hits.clear();
    }
}

TEST_F(Encounter, PeopleStayUprightOnLandAndFloatInTheWater)
{
    addWall({0, -300}, 400);
    const Entity walker = place("biologist_base", {150, -560}, 80);
    const Entity swimmer = place("biologist_barrel1", {40, 100}, 80);
    const Entity bathers[] = {place("swimmermale_base", {-400, 100}, 80),
                              place("swimmerfemale_base", {-600, 100}, 80),
                              place("snorkle_base", {-800, 100}, 80)};
    players = {place("shark", {0, 500}, 300)}; // the swimmer flees from it
    walker->setVel({-400, 0});
    double tilt = 0;
    run(5, [&] {
        for (const Entity& bather : bathers)
            bather->goToPos(bather->getPos() + Vector2d(30, 1000), 0.5, 2, false);
        for (const Entity& person : {walker, swimmer, bathers[0], bathers[1], bathers[2]})
            tilt = std::max(tilt, std::abs(std::remainder(person->getAngle(), 180)));
    });
    EXPECT_EQ(swimmer->getAnimationType(), AnimationSlot::swim);
    EXPECT_LT(tilt, 1);
    EXPECT_LT(swimmer->getPos().y, 80);
    for (const Entity& bather : bathers)
        EXPECT_NEAR(bather->getPos().y, 0, bather->getHeight() / 2)
            << bather->getName() << " leaves the surface";
}

TEST_F(Encounter, PeopleTakeStepsThatSuitTheirSpeed)
{
    addWall({0, -300}, 400); // its top is at y = -500
    for (const char* const name : {"biologist_base", "kid_base", "fisherman_base"}) {
        const Entity person = place(name, {150, -560}, 80);
        run(0.7, [&] { person->setVel({-160, person->getVel().y}); });
        EXPECT_EQ(person->getAnimationType(), AnimationSlot::walk) << name;
        const double steps = strokesPerSecond(person);
        EXPECT_GT(steps, 0.7) << name << " glides along";
        EXPECT_LT(steps, 8) << name << " trips along";
        person->removeSelf();
        step();
    }
}

TEST_F(Encounter, EveryoneSetsOffWhereItWantsToAndOnlyDiversDoSoSteeply)
{
    for (const auto& [name, definition] : defs.getDefs()) {
        const bool isShot = definition->getEatenEntityIndex() < 0;
        if (definition->getUseOthersInterVars() || !definition->getDirectedTravel() || isShot)
            continue;
        const double sky = definition->getMoveAnimSlot() == AnimationSlot::fly ? -1 : 1;
        const Entity entity = place(name, {0, sky < 0 ? -1000.0 : 0.0}, 100);
        double tilt = 0;
        run(1, [&] {
            entity->goToPos(entity->getPos() + Vector2d(30, 1000 * sky), 2, 6, false);
            tilt = std::max(tilt, std::abs(std::remainder(entity->getAngle(), 180)));
        });
        EXPECT_GT(entity->getVel().getR(), 50) << name;
        const bool dives = entity->getSwimBiteAnim() || name.starts_with("crab");
        if (!dives || name.starts_with("scuba")) {
            EXPECT_LT(tilt, 60) << name;
        } else {
            EXPECT_GT(tilt, 35) << name << " can't dive";
        }
        entity->removeSelf();
        step();
    }
}

TEST_F(Encounter, EveryHunterCatchesASmallerPlayer)
{
    std::map<std::string, double> hurts;
    for (const auto& [name, definition] : defs.getDefs()) {
        players = {place("dolphin", {0, 1000}, 80)};
        players[0]->setNoGravity(true);
        const Entity hunter = place(name, {220, 1050}, 200);
        if (attacks(*hunter, false, players[0].get())) {
            hits.clear();
            EXPECT_TRUE(runUntil([&] { return !hits.empty() || hasEnded(players[0]); }, 8)) << name;
            EXPECT_EQ(hunter->getFlipY(), hunter->getSidescrollAnimation())
                << name << " swims on its back";
            hurts[name] = hits.empty() ? 0 : hits.back();
        }
        removeBoth(hunter, players[0]);
    }
    for (const char* const name :
         {"crocodile_crocodile1", "greatwhiteshark_ferry1", "killerwhale_orca1",
          "kraken_fisherman1", "krill_plankton1", "lobster_lobster1", "missile_sink1a",
          "polarbear_iceburg1", "sealion_sink1a", "spermwhale_moby1c", "torpedo_sink1"})
        EXPECT_GT(hurts[name], 0) << name << " is the danger of its level";
}

TEST_F(Encounter, WhoeverCanFleeFleesALargerPlayer)
{
    for (const auto& [name, definition] : defs.getDefs()) {
        if (!hasController(*definition, EntityController::Type::evade))
            continue;
        players = {place("shark", {-250, 850}, 300)};
        players[0]->setNoGravity(true);
        const Entity prey = place(name, {0, 1000}, 60);
        run(1);
        if (prey->getSwimBiteAnim()) {
            EXPECT_GT(prey->getPos().y, 1001) << name << " can't swim down";
        }
        const bool isSlowToStart = name.starts_with("aircraftcarrier");
        EXPECT_GT(prey->getPos().x, isSlowToStart ? 0.5 : 2) << name;
        removeBoth(prey, players[0]);
    }
    for (const char* const name :
         {"biologist_barrel1", "clownfish_ferry1", "kayak_sink1", "lobster_lobster1",
          "manatee_manatee1", "penguin_iceburg1", "plankton1_plankton1", "scuba_scuba1",
          "squid_squid1", "turtle_octopus1", "underwatercar_traffic1", "yellow_coral1"})
        EXPECT_TRUE(hasController(*defs.getDefs().at(name), EntityController::Type::evade))
            << name << " has lost its fear";
}

TEST_F(Encounter, PreyFleesItsHunters)
{
    for (const auto& [preyName, hunterName] : {std::pair{"clownfish_ferry1", "whitetipshark_base"},
                                               {"yellow_anemone2", "barracuda_base"},
                                               {"fish_iceburg1", "penguin_base"},
                                               {"penguin_iceburg1", "polarbear_base"},
                                               {"sealion_orca1", "killerwhale_base"},
                                               {"beluga_orca1", "killerwhale_base"},
                                               {"snorkle_orca1", "killerwhale_base"},
                                               {"scuba_crocodile1", "crocodile_base"}}) {
        const Entity hunter = place(hunterName, {-250, 1000}, 300);
        const Entity prey = place(preyName, {0, 1000}, 60);
        run(1);
        EXPECT_GT(prey->getPos().x, 10) << preyName;
        removeBoth(prey, hunter);
    }
}

TEST_F(Encounter, APushedBeachBallFliesAheadOfThePusher)
{
    const Entity ball = place("beachball_base", {0, -500}, 100);
    const Entity shark = place("shark", {-200, -500}, 80);
    for (const Entity& entity : {shark, ball})
        entity->setNoGravity(true);
    shark->setVel({600, 0});
    EXPECT_TRUE(runUntil([&] { return ball->getVel().x > 600; }, 1));
}

TEST_F(Encounter, WhatIsThrownFliesOnAndNothingBouncesHigherThanItFell)
{
    addWall({0, 0}, 400); // its top is at y = -200
    for (const char* const name :
         {"beachball_base", "buoy_base", "coconut_1", "popcan_garbage1", "beerbottle_garbage1",
          "woodenbarrel_barrel1small", "woodencrate_normal", "log_base", "rubberducky_normal",
          "lifering_normal", "goldbar_physic", "humanskull_physic", "bucket_pier1"}) {
        const Entity thing = place(name, {-1000, -800}, 40);
        thing->setVel({400, -300});
        run(0.5);
        EXPECT_GT(thing->getPos().x, -1000 + 110) << name << " stops in the air";
        EXPECT_GT(thing->getVel().y, 0) << name << " doesn't fall";
        thing->removeSelf();

        const Entity falling = place(name, {0, -400}, 40);
        double highest = 0;
        run(2, [&] { highest = std::min(highest, falling->getPos().y); });
        EXPECT_GT(highest, -401) << name << " bounces higher than it fell";
        falling->removeSelf();
    }
}

TEST_F(Encounter, AShoalSpreadsOut)
{
    const Entity one = place("salmon_salmon1a", {0, 1000}, 60);
    const Entity other = place("salmon_salmon1a", {0, 1010}, 60);
    run(2);
    EXPECT_GT(distance(one, other->getPos()), 15);
}

TEST_F(Encounter, ACrabWalksThroughWalls)
{
    addWall({300, 1000}, 200);
    const Entity crab = place("crab_normal", {0, 1000}, 60);
    run(1, [&] { crab->setVel({600, 0}); });
    EXPECT_GT(crab->getPos().x, 400);
}

TEST_F(Encounter, SomeBlockTheWayAndOthersLetPass)
{
    struct Way {
        const char* traveller;
        const char* other;
        bool isBlocked;
    };
    constexpr Way ways[] = {
        {"shark", "lifeguardtower_collide", true},
        {"shark", "seagull_pier1", true},
        {"shark", "clownfish_coral1", true},
        {"salmon_base", "clownfish_coral1", false},
        {"salmon_base", "yellow_coral1", false},
        {"salmon_base", "fish_grass2", false},
        {"shark", "kayak_sink1", true},
        {"shark", "phytoplankton1_plankton1", true},
        {"shark", "crab_normal", false},
        {"shark", "biologist_lifeguard1", false},
        {"shark", "penguin_slideeasy1a", false},
        {"shark", "seaweed_normal", false},
        {"shark", "pillarcoral1_base", false},
        {"shark", "sunkenpiratesship_base", false},
        {"seagull_pier1", "seagull_pier1", false},
        {"puffin_iceburg2", "puffin_iceburg2", false},
        {"pelican_ferry1", "pelican_ferry1", false},
        {"sailboat_sink1", "kayak_sink1", false},
        {"tallship_moby1", "tallship_moby1", false},
    };
    // Fish swim through bathers and divers, and players don't.
    std::vector<Way> meetings(std::begin(ways), std::end(ways));
    for (const auto& [name, definition] : defs.getDefs())
        for (const char* const bather : {"swimmermale_", "swimmerfemale_", "snorkle_", "scuba_"})
            if (name.starts_with(bather) && !name.ends_with("_base"))
                meetings.insert(meetings.end(), {{"shark", name.c_str(), true},
                                                 {"salmon_base", name.c_str(), false}});
    for (const auto& [travellerName, otherName, isBlocked] : meetings) {
        const Entity other = place(otherName, {0, 1000}, 200);
        const Entity traveller = place(travellerName, {-300, 1000}, 40);
        for (const Entity& entity : {traveller, other})
            entity->setNoGravity(true);
        run(1, [&] { traveller->setVel({600, 0}); });
        // Whoever is blocked slips past above or below.
        EXPECT_EQ(std::abs(traveller->getPos().y - 1000) > 1, isBlocked)
            << travellerName << " meets " << otherName;
        removeBoth(traveller, other);
    }
}

TEST_F(Encounter, AJetWithoutATargetFliesLevel)
{
    const Entity jet = place("fighterjet_dolphin2b", {0, -800}, 60);
    jet->setBodyTransform({0, -800}, 25);
    jet->setVel({300, -140});
    run(3);
    EXPECT_NEAR(jet->getAngle(), 0, 5);
}

TEST_F(Encounter, AircraftFollowNobodyIntoTheSea)
{
    players = {place("shark", {300, 150}, 60)};
    for (const char* const name : {"fighterjet_dolphin2b", "attackhelicopter_sink1a"}) {
        const Entity aircraft = place(name, {0, -150}, 60);
        aircraft->setAngle(-30);
        double deepest = aircraft->getPos().y;
        run(5, [&] { deepest = std::max(deepest, aircraft->getPos().y); });
        EXPECT_LT(deepest, 50) << name; // it may touch the waves
        aircraft->removeSelf();
    }
}

TEST_F(Encounter, NobodyFidgetsAtRestAndTheStrokesSuitTheSpeed)
{
    for (const auto& [name, definition] : defs.getDefs()) {
        if (definition->getUseOthersInterVars() || !definition->getSkeleton())
            continue;
        const Entity entity = place(name, {0, 200}, 100); // in view, where also shells move
        if (definition->getSwimBiteAnim()) {
            run(0.3);
            EXPECT_NEAR(entity->getPos().y, 200, 2) << name << " sinks or rises";
        }
        const auto strokesAt = [&](double speed) {
            joystick = {speed / 300, 0}; // players drift without it
            run(0.5, [&] { entity->setVel({speed, 0}); });
            return strokesPerSecond(entity);
        };
        const double atRest = strokesAt(0), slow = strokesAt(100), fast = strokesAt(300);
        const bool hasAnEngine = definition->getLoopSound() != nullptr;
        EXPECT_GT(std::min({atRest, slow, fast}), hasAnEngine ? 0.5 : 0.1) << name << " is frozen";
        EXPECT_LT(atRest, 2.5) << name << " fidgets";
        EXPECT_LT(std::max(slow, fast), 12) << name << " flutters";
        if (definition->getSwimBiteAnim()) {
            EXPECT_GT(fast, 1.2 * slow) << name;
        }
        const int movement = entity->getAnimationType();
        if (movement != AnimationSlot::idle) {
            EXPECT_GT(fast, movement == AnimationSlot::walk ? 2.5 : 0.8) << name << " glides along";
        }
        entity->removeSelf();
        step();
    }
}

TEST_F(Encounter, WeaponsAndArmedVesselsExplodeAndEveryExplosionIsHeard)
{
    constexpr const char* explosive[] = {"torpedo",       "missile",         "mine",
                                         "underwatercar", "aircraftcarrier", "destroyer",
                                         "yacht",         "fighterjet",      "nuclearsubmarine",
                                         "helicopter",    "attackhelicopter"};
    const auto mustExplode = [&](const std::string& name) {
        const bool isInLevels = name != "mine_base" && name != "underwatercar_base";
        return isInLevels && std::ranges::count(explosive, name.substr(0, name.find('_'))) > 0;
    };
    const SoundEffect* const bang = SoundEffectSystem::instance().getSoundEffect("explosion");
    for (const auto& [name, definition] : defs.getDefs()) {
        const int before = additiveParticles.getNumActive();
        place(name, {0, -1000}, 60)->destroySelf();
        const bool explodes = additiveParticles.getNumActive() > before;
        const SoundEffect* const end = definition->getNormalDeathSound();
        EXPECT_TRUE(end == bang || (!end && !explodes)) << name << " doesn't end with a bang";
        EXPECT_TRUE(explodes || !mustExplode(name)) << name << " doesn't explode";
        for (int i = 0; i < 100 && additiveParticles.getNumActive() > 0; ++i)
            additiveParticles.update();
    }
}

// The ideas of many levels rest on who eats or destroys whom.
TEST_F(Encounter, TwoThatMeetEndAsTheirLevelsNeedIt)
{
    enum End { none, smaller, both };
    struct Meeting {
        const char* large;
        const char* small;
        End end;
    };
    constexpr Meeting meetings[] = {
        {"destroyer_aircraftcarrier1", "torpedo_aircraftcarrier1", both},
        {"underwatercar_traffic1", "torpedo_traffic1", both},
        {"turtle_traffic1", "torpedo_traffic1", both},
        {"beluga_fighterjet1", "bullet_fighterjet1", both},
        {"attackhelicopter_sink1a", "missile_sink1a", both},
        {"aircraftcarrier_sink1", "torpedo_sink1", both},
        {"nuclearsubmarine_sink1", "torpedo_sink1", both},
        {"yacht_sink1", "torpedo_sink1", both},
        {"personalsubmarine_torpedo1", "torpedo_torpedo1", both},
        {"floatplane_sink1a", "missile_sink1a", both},
        {"helicopter_sink1a", "missile_sink1a", both},
        {"helicopter_dolphin2a", "bullet_dolphin2a", both},
        {"fighterjet_fighterjet2", "missile_fighterjet2", both},
        {"house_sink1a", "missile_sink1a", smaller},
        {"mine_mines1", "yellow_mines1", both},
        {"greatwhiteshark_pac1", "mine_pac1", none},
        {"anemone_normal", "clownfish_anemone1", smaller},
        {"barracuda_anemone2", "yellow_anemone2", smaller},
        {"octopus_octopus1", "crab_normal", smaller},
        {"log_coconut2", "coconut_1", smaller},
        {"manatee_manatee1", "seaweed_normal", smaller},
        {"fish_ducky1", "shrimp_ducky1a", smaller},
        {"fish_frog1a", "frog_frog1a", smaller},
        {"lobster_lobster1", "shrimp_lobster1", smaller},
        {"crocodile_crocodile1", "swimmermale_crocodile1", smaller},
        {"kraken_fisherman1", "tallship_fisherman1", smaller},
        {"spermwhale_moby1c", "tallship_moby1", smaller},
        {"spermwhale_moby1", "jumbosquid_moby1", smaller},
        {"killerwhale_sink1a", "sealion_sink1a", smaller},
        {"sealion_sink1a", "fish_sink1a", smaller},
        {"polarbear_iceburg1", "penguin_iceburg1", smaller},
        {"penguin_iceburg1", "fish_iceburg1", smaller},
        {"plankton3_plankton2", "phytoplankton1_plankton1", smaller},
        {"plankton1_plankton2", "plankton3_plankton1", smaller},
        {"plankton2_plankton2", "plankton1_plankton1", smaller},
        {"krill_plankton1", "plankton2_plankton1", smaller},
        {"shrimp_plankton1", "krill_plankton1", smaller},
        {"greatwhiteshark_junk1", "woodenbarrel_normal", smaller},
    };
    for (const auto& [largeName, smallName, end] : meetings) {
        const Entity large = place(largeName, {0, 1000}, 200);
        const Entity small = place(smallName, large->getMouthEntryWorldPos(), 50);
        run(0.3);
        EXPECT_EQ(hasEnded(small), end != none) << smallName << " meets " << largeName;
        EXPECT_EQ(hasEnded(large), end == both) << largeName << " meets " << smallName;
        removeBoth(large, small);
    }
}

TEST_F(Encounter, SomeThingsFloatAndOthersSink)
{
    for (const auto& [name, sinks] : {std::pair{"popcan_garbage1", true},
                                      {"beerbottle_garbage1", true},
                                      {"bottlecap_garbage1", true},
                                      {"humanskull_physic", true},
                                      {"goldbar_physic", true},
                                      {"treasurechest_open_physic", true},
                                      {"bucket_pier1", true},
                                      {"fishfood_sink1a", true},
                                      {"fishfood_sink1b", true},
                                      {"beachball_base", false},
                                      {"coconut_1", false},
                                      {"log_base", false},
                                      {"woodenbarrel_barrel1large", false},
                                      {"pier_boardwalk1_base", false},
                                      {"woodencratesquare_normal", false}}) {
        const Entity thing = place(name, {0, 30}, 40);
        run(2);
        EXPECT_EQ(thing->getPos().y > 40, sinks) << name;
        thing->removeSelf();
    }
}

// Nobody lets out bubbles without a play window that could show them.
struct Window final : PlayView {
    explicit Window(const SpriteCamera& camera) : camera(camera) { playView = this; }
    ~Window() { playView = nullptr; }

    int getNumCameras() const override { return 1; }
    const SpriteCamera* getSpriteCamera(int) const override { return &camera; }
    double getMaxZoomOut() const override { return 1; }
    double getSubLevelTime() const override { return 0; }
    bool getDrawAirParticles() const override { return true; }

    const SpriteCamera& camera;
};

TEST_F(Encounter, ATorpedoLeavesItsWakeBehindAndSubmarinesLetOutAFewBubblesAtTheTop)
{
    const Window window(camera);
    pond->waves().activateVisuals();
    AirParticleEngine& bubbles = *pond->waves().getAirParticleEngine({0, 200});
    for (const char* const name : {"torpedo_base", "torpedo_kill", "nuclearsubmarine_base",
                                   "personalsubmarine_base", "underwatercar_base"}) {
        const bool isTorpedo = std::string(name).starts_with("torpedo");
        const Entity vessel = place(name, {0, 200}, 200);
        int count = 0;
        for (double time = 0; time < 9; time += dt) {
            bubbles.clearActive();
            step();
            bubbles.forEachActive([&](const AirParticle& bubble) {
                ++count;
                const Vector2d start = (bubble.pos - vessel->getPos()) / vessel->getWidth();
                EXPECT_LT(std::abs(start.x), 0.5) << name;
                EXPECT_LT(isTorpedo ? start.x : start.y, 0) << name;
            });
        }
        EXPECT_GT(count, 0) << name;
        EXPECT_NEAR(vessel->getPos().y, 200, 5) << name << " sinks or rises";
        EXPECT_EQ(count > 100, isTorpedo) << name << ": " << count;
        vessel->removeSelf();
        step();
    }
}

TEST_F(Encounter, EveryArmedVariantOpensFire)
{
    for (const auto& [name, definition] : defs.getDefs()) {
        const bool isHeard = definition->getAttackSound() && definition->getNumControllers() > 0;
        if ((!isHeard && !attacks(*definition, true)) ||
            name == "fighterjet_flying2") // the only one with a gun's sound that just flees
            continue;

        // Aircraft attack a leaping player, and ships one that swims.
        const bool flies = name.starts_with("fighterjet") || name.starts_with("attackhelicopter");
        const Entity shooter = place(name, {-300, flies ? -600.0 : 0.0}, 150);
        players = {place("shark", {100, flies ? -600.0 : 150.0}, 40)};
        players[0]->setNoGravity(true);
        shots.clear();

        EXPECT_TRUE(runUntil([&] { return !shots.empty(); }, 5)) << name;
        if (!shots.empty()) {
            const Vector2d muzzle = shooter->getEntityTransform().getInverse() * shots[0].pos;
            EXPECT_GT(muzzle.x, (flies ? 0.3 : 0.08) * shooter->getNaturalWidth())
                << name << " fires from its middle";
            EXPECT_LT(std::abs(muzzle.y), shooter->getNaturalHeight() / 2) << name;
            const bool isLaunched =
                defs.getDef(shots[0].entity->getName())->getLoopSound() != nullptr;
            EXPECT_EQ(muzzle.y < 0, isLaunched) << name << ": only aircraft start from a deck";
            EXPECT_LT(shots[0].width, (flies ? 0.6 : 0.3) * shooter->getWidth()) << name;
            const std::string sound =
                SoundEffectSystem::instance().getSoundEffectName(shooter->getAttackSound());
            EXPECT_TRUE(!defs.getDef(sound + "_base") ||
                        shots[0].entity->getName().starts_with(sound))
                << name << " fires something else than what is heard";
        }
        removeBoth(shooter, players[0]);
        EXPECT_TRUE(isHeard || name == "aircraftcarrier_fighterjet2b")
            << name << " fires in silence";
    }
}

}
