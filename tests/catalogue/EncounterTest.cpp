// Puts the game's own definitions into the water, with a player or with each other.

#include "ai/Sea.h"
#include "ai/creatures/ControllerAttack.h"
#include "catalogue/Catalogue.h"
#include "catalogue/bases/Base.h"
#include "effects/PlayView.h"
#include "effects/particles/AirParticle.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"

namespace {

class Encounter : public Sea {
protected:
    using Names = std::vector<std::string>;

    Encounter()
    {
        buildCatalogue(defs);
        Options::instance().setControlMethod(Options::joystick);
    }

    Entity place(const std::string& name, const Vector2d& pos, double width)
    {
        return pond->add(*defs.getDefs().at(name), pos, width);
    }

    // Places it at the surface, or in the sky if it flies.
    Entity placeAtHome(const std::string& name)
    {
        return place(name, {0, flies(*defs.getDefs().at(name)) ? -1000.0 : 0.0}, 100);
    }

    // Places a player that neither sinks nor rises.
    Entity placePlayer(const std::string& name, const Vector2d& pos, double width)
    {
        players = {place(name, pos, width)};
        players[0]->setNoGravity(true);
        return players[0];
    }

    void remove(std::initializer_list<Entity> entities)
    {
        for (const Entity& entity : entities)
            entity->removeSelf();
        step();
    }

    Names definitionsThat(const std::function<bool(const ElementEntity&)>& condition) const
    {
        Names names;
        for (const auto& [name, definition] : defs.getDefs())
            if (condition(*definition))
                names.push_back(name);
        EXPECT_FALSE(names.empty());
        return names;
    }

    // Leaves out the variants for single levels, which have the same body.
    Names basesThat(const std::function<bool(const ElementEntity&)>& condition) const
    {
        return definitionsThat([&](const ElementEntity& definition) {
            return !definition.getUseOthersInterVars() && condition(definition);
        });
    }

    static bool swims(const ElementEntity& entity) { return entity.getSwimBiteAnim(); }
    static bool flies(const ElementEntity& entity)
    {
        return entity.getMoveAnimSlot() == AnimationSlot::fly;
    }
    static bool isSteered(const ElementEntity& entity)
    {
        const bool isShot = entity.getEatenEntityIndex() < 0;
        return entity.getDirectedTravel() && !isShot;
    }

    static bool hasMovingParts(const ElementEntity& entity)
    {
        return isSteered(entity) && entity.getSkeleton();
    }

    static bool anyController(const ElementEntity& entity,
                              const std::function<bool(EntityController&)>& condition)
    {
        for (int i = 0; i < entity.getNumControllers(); ++i)
            if (condition(*entity.getController(i)))
                return true;
        return false;
    }

    static bool flees(const ElementEntity& entity)
    {
        return anyController(entity, [](EntityController& controller) {
            return controller.getType() == EntityController::Type::evade;
        });
    }

    static bool shoots(const EntityController& controller)
    {
        const auto* const attack = dynamic_cast<const ControllerAttack*>(&controller);
        return attack && !attack->getWeapon().shot.empty();
    }

    static bool isGone(const Entity& entity) { return entity->isDead() || entity->getBeingEaten(); }

    // Whether a player has been bitten, hit or eaten.
    bool isHarmed(const Entity& player) const
    {
        return isGone(player) || (!hits.empty() && hits.back() > 0);
    }

    // How often a second it beats its fins or wings, or takes a step, at this speed.
    double strokesPerSecond(const Entity& entity, double speed)
    {
        joystick = {speed / 300, 0}; // players drift without it
        run(0.5, [&] { entity->setVel({speed, entity->getVel().y}); });
        const BoneAnimationPlaying& strokes =
            entity->getBoneAnimationsPlaying()->getNormalAnimation();
        const double before = strokes.getAnimTime();
        step();
        return std::fmod(strokes.getAnimTime() - before + 1, 1) / dt;
    }

    // Whether the traveller has to go round the other, above or below.
    bool isInTheWay(const std::string& other, const std::string& traveller)
    {
        const Entity obstacle = place(other, {0, 1000}, 200);
        const Entity swimmer = place(traveller, {-300, 1000}, 40);
        for (const Entity& entity : {swimmer, obstacle})
            entity->setNoGravity(true);
        run(1, [&] { swimmer->setVel({600, 0}); });
        const bool wentRound = std::abs(swimmer->getPos().y - 1000) > 1;
        remove({swimmer, obstacle});
        return wentRound;
    }

    struct Ends {
        bool large;
        bool small;
    };

    // Puts one into the mouth of the other. Returns who is gone after that.
    Ends meet(const std::string& largeName, const std::string& smallName)
    {
        const Entity large = place(largeName, {0, 1000}, 200);
        const Entity small = place(smallName, large->getMouthEntryWorldPos(), 50);
        run(0.3);
        const Ends ends = {isGone(large), isGone(small)};
        remove({large, small});
        return ends;
    }

    struct Fire {
        Entity shooter;
        std::optional<Shot> shot;
    };

    // Lets it see a player: an aircraft one that leaps, and a vessel one that swims.
    Fire provoke(const std::string& name)
    {
        const double height = flies(*defs.getDefs().at(name)) ? -600 : 150;
        const Entity shooter = place(name, {-300, std::min(height, 0.0)}, 150);
        const Entity player = placePlayer("shark", {100, height}, 40);
        shots.clear();
        runUntil([&] { return !shots.empty(); }, 5);
        remove({shooter, player});
        return {shooter, shots.empty() ? std::nullopt : std::optional(shots[0])};
    }

    Names armed() const
    {
        return definitionsThat(
            [](const ElementEntity& entity) { return anyController(entity, shoots); });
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

TEST_F(Encounter, EachPlayerCreatureSwimsDownWhenItIsSteeredDown)
{
    joystick = {0, 1};
    for (const char* const name : {"shark", "dolphin", "goldfish"}) {
        players = {place(name, {0, 500}, 100)};
        run(1);
        EXPECT_GT(players[0]->getPos().y, 600) << name;
        players[0]->removeSelf();
    }
}

TEST_F(Encounter, EachPlayerCreatureTurnsToTheLeftWithoutSwimmingOnItsBack)
{
    joystick = {-1, 0};
    for (const char* const name : {"shark", "dolphin", "goldfish"}) {
        players = {place(name, {0, 500}, 100)};
        run(1);
        EXPECT_TRUE(players[0]->getFlipY()) << name;
        players[0]->removeSelf();
    }
}

TEST_F(Encounter, WhoeverSwimsFallsBackIntoTheWaterWithASplash)
{
    pond->waves().activateVisuals();
    WaterParticleEngine& drops = *pond->waves().getPoolAt({0, 100})->getWaterParticleEngine();
    for (const std::string& name : basesThat(swims)) {
        drops.clearActive();
        const Entity swimmer = place(name, {0, -200}, 60);
        EXPECT_TRUE(runUntil([&] { return swimmer->getPos().y > 0; }, 2))
            << name << " hangs in the air";
        run(0.1);
        EXPECT_GT(drops.getNumActive(), 0) << name << " makes no splash";
        remove({swimmer});
    }
}

TEST_F(Encounter, WhoeverSwimsHoldsItsDepth)
{
    for (const std::string& name : basesThat(swims)) {
        const Entity swimmer = place(name, {0, 500}, 100);
        run(0.5);
        EXPECT_NEAR(swimmer->getPos().y, 500, 40) << name << " sinks or rises";
        remove({swimmer});
    }
}

TEST_F(Encounter, FishLeaveALevelAtItsEdgeButPlayersAndItsGuardsDont)
{
    addWall({700, 0}, 800)->setWallType(ElementWall::edge); // from x = 300 on
    for (const auto& [name, mayLeave] :
         {std::pair{"fish_base", true}, {"shark", false}, {"crocodile_crocodile1", false}}) {
        const Entity swimmer = place(name, {0, 100}, 60);
        run(1, [&] { swimmer->setVel({600, 0}); });
        EXPECT_EQ(swimmer->getPos().x > 300, mayLeave) << name;
        swimmer->removeSelf();
    }
}

TEST_F(Encounter, EveryoneSetsOffWhereItWantsTo)
{
    for (const std::string& name : basesThat(isSteered)) {
        const Entity entity = placeAtHome(name);
        run(1, [&] { entity->goToPos(entity->getPos() + Vector2d(1000, 0), 2, 6, false); });
        EXPECT_GT(entity->getVel().x, 50) << name;
        remove({entity});
    }
}

TEST_F(Encounter, NobodyTravelsToTheLeftOnItsBack)
{
    for (const std::string& name : basesThat(isSteered)) {
        const Entity entity = placeAtHome(name);
        joystick = {-1, 0};
        run(1.5, [&] { entity->goToPos(entity->getPos() - Vector2d(1000, 0), 2, 6, false); });
        const bool hasABack = !name.starts_with("plankton");
        EXPECT_TRUE(entity->getFlipY() || !hasABack) << name;
        remove({entity});
    }
}

TEST_F(Encounter, FishDiveHeadFirstAndWhoeverFloatsOrFliesStaysLevel)
{
    for (const auto& [name, dives] : {std::pair{"fish_base", true},
                                      {"greatwhiteshark_base", true},
                                      {"turtle_base", true},
                                      {"squid_base", true},
                                      {"rowboat_base", false},
                                      {"swimmermale_base", false},
                                      {"scuba_base", false},
                                      {"seagull_base", false},
                                      {"helicopter_base", false}}) {
        const Entity entity = placeAtHome(name);
        const double way = entity->getPos().y < 0 ? -1000 : 1000; // away from the surface
        double tilt = 0;
        run(1, [&] {
            entity->goToPos(entity->getPos() + Vector2d(30, way), 2, 6, false);
            tilt = std::max(tilt, std::abs(std::remainder(entity->getAngle(), 180)));
        });
        EXPECT_EQ(tilt > 60, dives) << name;
        remove({entity});
    }
}

TEST_F(Encounter, NobodyMovesWithoutFinsWingsLegsOrOars)
{
    for (const std::string& name : basesThat(hasMovingParts)) {
        const Entity entity = place(name, {0, 200}, 100);
        EXPECT_NE(entity->getMoveAnimSlot(), AnimationSlot::idle) << name << " has no movement";
        EXPECT_GT(strokesPerSecond(entity, 300), 0.5) << name << " glides along stiffly";
        remove({entity});
    }
}

TEST_F(Encounter, NobodyFidgetsAtRestOrFluttersWhenItMoves)
{
    for (const std::string& name : basesThat(hasMovingParts)) {
        const Entity entity = place(name, {0, 200}, 100);
        if (swims(*entity)) {
            EXPECT_LT(strokesPerSecond(entity, 0), 3) << name << " fidgets";
        }
        EXPECT_LT(strokesPerSecond(entity, 300), 15) << name << " flutters";
        remove({entity});
    }
}

TEST_F(Encounter, WhoeverSwimsFasterBeatsItsFinsFaster)
{
    for (const std::string& name : basesThat(
             [](const ElementEntity& entity) { return hasMovingParts(entity) && swims(entity); })) {
        const Entity swimmer = place(name, {0, 200}, 100);
        EXPECT_GT(strokesPerSecond(swimmer, 300), strokesPerSecond(swimmer, 100)) << name;
        remove({swimmer});
    }
}

TEST_F(Encounter, PeopleTakeStepsThatSuitTheirSpeed)
{
    addWall({0, -300}, 400); // its top is at y = -500
    for (const char* const name : {"biologist_base", "kid_base", "fisherman_base"}) {
        const Entity person = place(name, {150, -560}, 80);
        const double steps = strokesPerSecond(person, -160);
        EXPECT_EQ(person->getAnimationType(), AnimationSlot::walk) << name;
        EXPECT_GT(steps, 0.7) << name << " glides along";
        EXPECT_LT(steps, 8) << name << " trips along";
        remove({person});
    }
}

TEST_F(Encounter, PeopleStayUprightOnLandAndInTheWater)
{
    addWall({0, -300}, 400); // its top is at y = -500
    const Entity walker = place("biologist_base", {150, -560}, 80);
    const Entity swimmer = place("biologist_barrel1", {40, 100}, 80);
    placePlayer("shark", {0, 500}, 300); // the swimmer flees from it
    walker->setVel({-400, 0});
    run(3, [&] {
        for (const Entity& person : {walker, swimmer})
            ASSERT_LT(std::abs(std::remainder(person->getAngle(), 180)), 5) << person->getName();
    });
    EXPECT_EQ(swimmer->getAnimationType(), AnimationSlot::swim) << "walks in the water";
}

TEST_F(Encounter, BathersStayAtTheSurface)
{
    for (const char* const name : {"swimmermale_base", "swimmerfemale_base", "snorkle_base"}) {
        const Entity bather = place(name, {0, 100}, 80);
        run(3, [&] { bather->goToPos(bather->getPos() + Vector2d(30, 1000), 0.5, 2, false); });
        EXPECT_NEAR(bather->getPos().y, 0, bather->getHeight()) << name;
        remove({bather});
    }
}

TEST_F(Encounter, ABulletFliesStraightAndEndsAtAWall)
{
    addWall({600, -500}, 200);
    const Entity bullet = place("bullet_base", {0, -500}, 20);
    bullet->setVel({600, 0});
    EXPECT_TRUE(runUntil([&] { return bullet->isDead(); }, 2)) << "it flies through the wall";
    EXPECT_GT(bullet->getPos().x, 450) << "it ends before the wall";
    EXPECT_NEAR(bullet->getPos().y, -500, 1) << "it rises or falls";
}

TEST_F(Encounter, AShotHasTimeToHitBeforeItVanishes)
{
    for (const char* const name : {"bullet_base", "missile_base", "torpedo_base"}) {
        const Entity shot = place(name, {0, 800}, 20);
        run(2);
        EXPECT_FALSE(shot->isDead()) << name << " vanishes at once";
        EXPECT_TRUE(runUntil([&] { return shot->isDead(); }, 20)) << name << " never vanishes";
    }
}

TEST_F(Encounter, ATorpedoHomesInOnThePlayerAndHurtsIt)
{
    players = {place("shark", {0, 1400}, 60)};
    const Entity torpedo = place("torpedo_sink1", {-500, 1000}, 40);
    EXPECT_TRUE(runUntil([&] { return torpedo->isDead(); }, 5));
    EXPECT_EQ(hits.size(), 1u);
}

TEST_F(Encounter, WeaponsAndArmedVesselsExplode)
{
    for (const char* const name :
         {"torpedo_sink1", "missile_sink1a", "mine_mines1", "attackhelicopter_sink1a",
          "fighterjet_fighterjet2", "destroyer_aircraftcarrier1", "nuclearsubmarine_sink1"}) {
        additiveParticles.clearActive();
        place(name, {0, -1000}, 60)->destroySelf();
        EXPECT_GT(additiveParticles.getNumActive(), 0) << name;
    }
}

TEST_F(Encounter, EveryExplosionIsHeard)
{
    for (const auto& [name, definition] : defs.getDefs()) {
        additiveParticles.clearActive();
        place(name, {0, -1000}, 60)->destroySelf();
        EXPECT_TRUE(definition->getNormalDeathSound() || additiveParticles.getNumActive() == 0)
            << name << " explodes in silence";
    }
}

TEST_F(Encounter, WhoeverTouchesADangerIsHurtOrEaten)
{
    for (const char* const name :
         {"anemone_normal", "fighterjet_fighterjet1", "greatwhiteshark_pac1",
          "jellyfish_jellyfish1", "mine_mines1", "salmon_salmon1a"}) {
        const Entity danger = place(name, {0, 1000}, 200);
        players = {place("shark", danger->getMouthEntryWorldPos(), 60)};
        hits.clear();
        run(0.1);
        EXPECT_TRUE(isHarmed(players[0])) << name;
        remove({danger, players[0]});
    }
}

TEST_F(Encounter, TheDangerOfALevelHuntsASmallerPlayerAndHarmsIt)
{
    for (const char* const name :
         {"crocodile_crocodile1", "greatwhiteshark_ferry1", "killerwhale_orca1",
          "kraken_fisherman1", "krill_plankton1", "lobster_lobster1", "missile_sink1a",
          "polarbear_iceburg1", "sealion_sink1a", "spermwhale_moby1c", "torpedo_sink1"}) {
        const Entity player = placePlayer("dolphin", {0, 1000}, 80);
        const Entity danger = place(name, {220, 1050}, 200);
        hits.clear();
        EXPECT_TRUE(runUntil([&] { return isHarmed(player); }, 8)) << name;
        remove({danger, player});
    }
}

TEST_F(Encounter, EveryHunterReachesASmallerPlayer)
{
    for (const auto& [name, definition] : defs.getDefs()) {
        const Entity player = placePlayer("dolphin", {0, 1000}, 80);
        const Entity hunter = place(name, {220, 1050}, 200);
        if (anyController(*hunter, [&](EntityController& controller) {
                return controller.getType() == EntityController::Type::attack &&
                       !shoots(controller) && controller.affectEntity(*player);
            })) {
            hits.clear();
            EXPECT_TRUE(runUntil([&] { return !hits.empty() || isGone(player); }, 8)) << name;
        }
        remove({hunter, player});
    }
}

TEST_F(Encounter, WhoeverCanFleeFleesALargerPlayer)
{
    for (const std::string& name : definitionsThat(flees)) {
        const Entity player = placePlayer("shark", {-250, 850}, 300);
        const Entity prey = place(name, {0, 1000}, 60);
        run(1);
        EXPECT_GT(prey->getPos().x, 0.5) << name;
        remove({prey, player});
    }
}

TEST_F(Encounter, PreyFleesItsHunters)
{
    for (const auto& [preyName, hunterName] : {std::pair{"clownfish_ferry1", "shark"},
                                               {"squid_squid1", "shark"},
                                               {"turtle_octopus1", "shark"},
                                               {"kayak_sink1", "shark"},
                                               {"underwatercar_traffic1", "shark"},
                                               {"clownfish_ferry1", "whitetipshark_base"},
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
        EXPECT_GT(prey->getPos().x, 5) << preyName << " doesn't fear " << hunterName;
        remove({prey, hunter});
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

TEST_F(Encounter, WhatIsThrownFliesOnAndFalls)
{
    for (const char* const name : {"beachball_base", "coconut_1", "popcan_garbage1",
                                   "lifering_normal", "goldbar_physic", "fishfood_sink1a"}) {
        const Entity thing = place(name, {0, -800}, 40);
        thing->setVel({400, -300});
        run(0.5);
        EXPECT_GT(thing->getPos().x, 50) << name << " stops in the air";
        EXPECT_GT(thing->getVel().y, 0) << name << " doesn't fall";
        remove({thing});
    }
}

TEST_F(Encounter, NothingBouncesHigherThanItFell)
{
    addWall({0, 0}, 400); // its top is at y = -200
    for (const catalogue::Base& base : catalogue::objectBases) {
        const Entity thing = place(base.name, {0, -400}, 40);
        double highest = 0;
        run(2, [&] { highest = std::min(highest, thing->getPos().y); });
        EXPECT_GT(highest, -405) << base.name;
        remove({thing});
    }
}

TEST_F(Encounter, SomeThingsFloatAndOthersSink)
{
    for (const auto& [name, sinks] : {std::pair{"goldbar_physic", true},
                                      {"beerbottle_garbage1", true},
                                      {"humanskull_physic", true},
                                      {"fishfood_sink1a", true},
                                      {"beachball_base", false},
                                      {"coconut_1", false},
                                      {"log_base", false},
                                      {"woodenbarrel_barrel1large", false}}) {
        const Entity thing = place(name, {0, 30}, 40);
        run(2);
        EXPECT_EQ(thing->getPos().y > 40, sinks) << name;
        remove({thing});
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

TEST_F(Encounter, APlayerCantSwimThroughAnimalsBathersAndBoats)
{
    for (const char* const name :
         {"clownfish_coral1", "seagull_pier1", "phytoplankton1_plankton1", "swimmermale_crocodile1",
          "scuba_crocodile1", "kayak_sink1", "lifeguardtower_collide"})
        EXPECT_TRUE(isInTheWay(name, "shark")) << name;
}

TEST_F(Encounter, PlantsWrecksAndPeopleAshoreDontStopAPlayer)
{
    for (const char* const name : {"seaweed_normal", "pillarcoral1_base", "sunkenpiratesship_base",
                                   "crab_normal", "biologist_lifeguard1", "penguin_slideeasy1a"})
        EXPECT_FALSE(isInTheWay(name, "shark")) << name;
}

TEST_F(Encounter, FishBirdsAndBoatsPassEachOther)
{
    for (const auto& [name, other] : {std::pair{"salmon_base", "clownfish_coral1"},
                                      {"salmon_base", "swimmermale_crocodile1"},
                                      {"salmon_base", "scuba_crocodile1"},
                                      {"seagull_pier1", "seagull_pier1"},
                                      {"tallship_moby1", "tallship_moby1"},
                                      {"sailboat_sink1", "kayak_sink1"}})
        EXPECT_FALSE(isInTheWay(other, name)) << name << " is stopped by " << other;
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

// The ideas of many levels rest on the next three tests.
TEST_F(Encounter, HuntersEatTheirPrey)
{
    for (const auto& [hunter, prey] : {
             std::pair{"anemone_normal", "clownfish_anemone1"},
             {"barracuda_anemone2", "yellow_anemone2"},
             {"octopus_octopus1", "crab_normal"},
             {"log_coconut2", "coconut_1"},
             {"manatee_manatee1", "seaweed_normal"},
             {"fish_ducky1", "shrimp_ducky1a"},
             {"fish_frog1a", "frog_frog1a"},
             {"lobster_lobster1", "shrimp_lobster1"},
             {"crocodile_crocodile1", "swimmermale_crocodile1"},
             {"kraken_fisherman1", "tallship_fisherman1"},
             {"spermwhale_moby1c", "tallship_moby1"},
             {"spermwhale_moby1", "jumbosquid_moby1"},
             {"killerwhale_sink1a", "sealion_sink1a"},
             {"sealion_sink1a", "fish_sink1a"},
             {"polarbear_iceburg1", "penguin_iceburg1"},
             {"penguin_iceburg1", "fish_iceburg1"},
             {"plankton3_plankton2", "phytoplankton1_plankton1"},
             {"plankton1_plankton2", "plankton3_plankton1"},
             {"plankton2_plankton2", "plankton1_plankton1"},
             {"krill_plankton1", "plankton2_plankton1"},
             {"shrimp_plankton1", "krill_plankton1"},
             {"greatwhiteshark_junk1", "woodenbarrel_normal"},
         }) {
        const Ends ends = meet(hunter, prey);
        EXPECT_TRUE(ends.small) << hunter << " doesn't eat " << prey;
        EXPECT_FALSE(ends.large) << hunter << " dies of " << prey;
    }
}

TEST_F(Encounter, AShotEndsWithWhatItHits)
{
    for (const auto& [target, shot] : {
             std::pair{"destroyer_aircraftcarrier1", "torpedo_aircraftcarrier1"},
             {"underwatercar_traffic1", "torpedo_traffic1"},
             {"turtle_traffic1", "torpedo_traffic1"},
             {"beluga_fighterjet1", "bullet_fighterjet1"},
             {"attackhelicopter_sink1a", "missile_sink1a"},
             {"aircraftcarrier_sink1", "torpedo_sink1"},
             {"nuclearsubmarine_sink1", "torpedo_sink1"},
             {"yacht_sink1", "torpedo_sink1"},
             {"personalsubmarine_torpedo1", "torpedo_torpedo1"},
             {"floatplane_sink1a", "missile_sink1a"},
             {"helicopter_sink1a", "missile_sink1a"},
             {"helicopter_dolphin2a", "bullet_dolphin2a"},
             {"fighterjet_fighterjet2", "missile_fighterjet2"},
         }) {
        const Ends ends = meet(target, shot);
        EXPECT_TRUE(ends.small) << shot << " flies on through " << target;
        EXPECT_TRUE(ends.large) << target << " survives " << shot;
    }
    EXPECT_FALSE(meet("house_sink1a", "missile_sink1a").large) << "a missile destroys a house";
}

TEST_F(Encounter, AMineDestroysAFishButNotTheSharkThatGuardsIt)
{
    EXPECT_TRUE(meet("mine_mines1", "yellow_mines1").small);
    EXPECT_FALSE(meet("greatwhiteshark_pac1", "mine_pac1").large);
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

TEST_F(Encounter, VesselsLetOutBubblesAndATorpedoDoesSoBehind)
{
    const Window window(camera);
    pond->waves().activateVisuals();
    AirParticleEngine& bubbles = *pond->waves().getAirParticleEngine({0, 200});
    for (const char* const name : {"torpedo_base", "torpedo_kill", "nuclearsubmarine_base",
                                   "personalsubmarine_base", "underwatercar_base"}) {
        const bool isTorpedo = std::string(name).starts_with("torpedo");
        const Entity vessel = place(name, {0, 200}, 200);
        bubbles.clearActive();
        EXPECT_TRUE(runUntil([&] { return bubbles.getNumActive() > 0; }, 12)) << name;
        bubbles.forEachActive([&](const AirParticle& bubble) {
            EXPECT_LT(std::abs(bubble.pos.x - vessel->getPos().x), vessel->getWidth() / 2) << name;
            EXPECT_TRUE(!isTorpedo || bubble.pos.x < vessel->getPos().x) << name;
        });
        remove({vessel});
    }
}

TEST_F(Encounter, EveryArmedVariantOpensFire)
{
    for (const std::string& name : armed())
        EXPECT_TRUE(provoke(name).shot) << name;
}

TEST_F(Encounter, ShotsLeaveTheFrontOfTheirShooterAndAreSmallerThanIt)
{
    for (const std::string& name : armed())
        if (const auto [shooter, shot] = provoke(name); shot) {
            const Vector2d muzzle = shooter->getEntityTransform().getInverse() * shot->pos;
            EXPECT_GT(muzzle.x, 0) << name << " fires from its back";
            EXPECT_LT(std::abs(muzzle.y), shooter->getNaturalHeight())
                << name << " fires from afar";
            EXPECT_LT(shot->width, shooter->getWidth()) << name;
        }
}

TEST_F(Encounter, EveryShotIsHeard)
{
    for (const std::string& name : armed())
        if (const auto [shooter, shot] = provoke(name); shot) {
            EXPECT_TRUE(shooter->getAttackSound() || shot->entity->getLoopSound()) << name;
        }
}

}
