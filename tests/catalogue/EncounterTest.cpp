// Puts the game's own definitions into the water, with a player or with each other.

#include "catalogue/Attacks.h"
#include "catalogue/CatalogueSea.h"
#include "catalogue/Players.h"

namespace {

// The helpers are of two kinds. Some judge the state of entities that a test has placed. The
// others, isInTheWay and meet, are whole experiments: they place two entities, let the water run,
// note the outcome and take both out again, so that a test can go through a long list of names in
// one sea without leftovers from the pair before. In this sea y grows downwards and the surface is
// near 0, so that a y of 1000 is deep water.
class Encounter : public CatalogueSea {
protected:
    // Places a player that neither sinks nor rises.
    Entity placePlayer(const std::string& name, const Vector2d& pos, double width)
    {
        // The assignment replaces the whole list, so the new player is alone in it. The one before
        // is dropped from the list here, but it is for the test to take it out of the water.
        players = {place(name, pos, width)};
        players[0]->setNoGravity(true);
        return players[0];
    }

    // Being eaten counts as gone at once, so a test can stop before the victim is dead.
    static bool isGone(const Entity& entity) { return entity->isDead() || entity->getBeingEaten(); }

    // Whether a player has been eaten, or has lost some of its size.
    bool isHarmed(const Entity& player) const
    {
        // Only the latest hit counts, and it must be above 0: after hits of 5 and 0 the player is
        // unharmed. The hits aren't tied to the player passed in, so a test clears them before
        // each new pair, or the harm done by the last danger would be put down to the next.
        return isGone(player) || (!hits.empty() && hits.back() > 0);
    }

    // Goes by the controllers that the entity carries, not by how it moves. It serves as the
    // filter for definitionsThat, which makes the list of those that must then really swim away.
    static bool flees(const ElementEntity& entity)
    {
        for (int i = 0; i < entity.getNumControllers(); ++i)
            if (entity.getController(i)->getType() == EntityController::Type::evade)
                return true;
        return false;
    }

    // Leaves out those that shoot, and their shots.
    static bool hunts(const ElementEntity& entity, ElementEntity& prey)
    {
        // One attack is enough, but it has to affect this very prey. The answer therefore holds
        // for the two that are in the water now, not for the hunter's definition as such.
        return isMeal(entity) &&
               std::ranges::any_of(attacksOf(entity), [&](ControllerAttack* attack) {
                   return attack->getWeapon().shot.empty() && attack->affectEntity(prey);
               });
    }

    // Whether the traveller has to go round the other, above or below.
    bool isInTheWay(const std::string& other, const std::string& traveller)
    {
        const Entity obstacle = place(other, {0, 1000}, 200);
        const Entity swimmer = place(traveller, {-300, 1000}, 40);
        // Without gravity neither sinks nor rises by itself, which would look like a detour.
        for (const Entity& entity : {swimmer, obstacle})
            entity->setNoGravity(true);
        // The speed is set again and again during the run, so that whatever slows or turns the
        // swimmer can't keep it from reaching the obstacle.
        run(1, [&] { swimmer->setVel({600, 0}); });
        // Both start at a height of 1000. A swimmer that ends at 1000.5 went straight on, one at
        // 998 or 1002 went round. This has to be read before the two are removed.
        const bool wentRound = std::abs(swimmer->getPos().y - 1000) > 1;
        remove({swimmer, obstacle});
        return wentRound;
    }

    // True stands for gone, so a survivor is false.
    struct Ends {
        bool large;
        bool small;
    };

    // Puts the small one into the mouth of the large one. Returns which of them is gone after that.
    Ends meet(const std::string& largeName, const std::string& smallName)
    {
        // The large one has to be there first, as the place of the small one is worked out from
        // its mouth. They touch from the start, which is why a run of 0.3 is enough and neither
        // has to find the other.
        const Entity large = place(largeName, {0, 1000}, 200);
        const Entity small = place(smallName, large->getMouthEntryWorldPos(), 50);
        run(0.3);
        // Judged before the removal, so that taking them out of the water can't pass for an end
        // that they met.
        const Ends ends = {isGone(large), isGone(small)};
        remove({large, small});
        return ends;
    }
};

TEST_F(Encounter, EachPlayerCreatureCatchesAFleeingFishAndGrows)
{
    // The stick is held to the right, where the fish is, so the player swims at it through its own
    // steering.
    joystick = {1, 0};
    for (const char* const name : playerCreatures) {
        const Entity fish = place("clownfish_barrel1", {500, 1000}, 30);
        players = {place(name, {0, 1000}, 100)};
        // The area is noted before the chase and compared as soon as the fish counts as being
        // eaten, so the growth may not wait until the fish is swallowed.
        const double area = players[0]->getActualArea();

        EXPECT_TRUE(runUntil([&] { return fish->getBeingEaten(); }, 3))
            << name << " doesn't catch it";
        EXPECT_GT(players[0]->getActualArea(), area) << name << " doesn't grow";
        remove({players[0]});
    }
}

TEST_F(Encounter, WhoeverTouchesADangerIsHurtOrEaten)
{
    for (const char* const name :
         {"anemone_normal", "fighterjet_fighterjet1", "greatwhiteshark_pac1",
          "jellyfish_jellyfish1", "mine_mines1", "salmon_salmon1a"}) {
        // The player starts at the mouth of the danger, so the run of 0.1 tests the touch alone
        // and not the hunt.
        const Entity danger = place(name, {0, 1000}, 200);
        players = {place("shark", danger->getMouthEntryWorldPos(), 60)};
        hits.clear();
        run(0.1);
        EXPECT_TRUE(isHarmed(players[0])) << name << " does no harm";
        remove({danger, players[0]});
    }
}

TEST_F(Encounter, TheDangerOfALevelHuntsASmallerPlayerAndHarmsIt)
{
    for (const char* const name :
         {"crocodile_crocodile1", "greatwhiteshark_ferry1", "killerwhale_orca1",
          "kraken_fisherman1", "krill_plankton1", "lobster_lobster1", "polarbear_iceburg1",
          "sealion_sink1a", "spermwhale_moby1c"}) {
        const Entity player = placePlayer("dolphin", {0, 1000}, 80);
        // With the centres 220 apart and half widths of 40 and 100, a gap of 80 is left, and the
        // danger is also 50 too low. It has to steer to do harm, as the player isn't driven
        // towards it.
        const Entity danger = place(name, {220, 1050}, 200);
        hits.clear();
        EXPECT_TRUE(runUntil([&] { return isHarmed(player); }, 8)) << name << " does no harm";
        remove({danger, player});
    }
}

TEST_F(Encounter, EveryHunterReachesASmallerPlayer)
{
    for (const auto& [name, definition] : defs.getDefs()) {
        const Entity player = placePlayer("dolphin", {0, 1000}, 80);
        const Entity hunter = place(name, {220, 1050}, 200);
        // Whether something hunts can be asked only of entities that exist, so each definition is
        // placed first, and those that don't hunt are simply removed again.
        if (hunts(*hunter, *player)) {
            hits.clear();
            // Milder than isHarmed: a hit of 0 is enough here, since the question is whether the
            // hunter gets to its prey and not what that costs the prey.
            EXPECT_TRUE(runUntil([&] { return !hits.empty() || isGone(player); }, 8))
                << name << " can't get at it";
        }
        remove({hunter, player});
    }
}

TEST_F(Encounter, WhoeverCanFleeFleesALargerPlayer)
{
    for (const std::string& name : definitionsThat(flees)) {
        // The player is above and to the left of the prey, so fleeing shows as a move to the
        // right, to an x above 0.
        const Entity player = placePlayer("shark", {-250, 850}, 300);
        const Entity prey = place(name, {0, 1000}, 60);
        run(1);
        EXPECT_GT(prey->getPos().x, 0.5) << name << " stays";
        remove({prey, player});
    }
}

TEST_F(Encounter, PreyFleesItsHunters)
{
    // The first pair is written out because it gives the list its element type, which the bare
    // braces after it then take on.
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
        // The hunter is at the same height on the left. It reaches to -100 and the prey begins at
        // -30, so the prey has to notice it over a gap of 70.
        const Entity hunter = place(hunterName, {-250, 1000}, 300);
        const Entity prey = place(preyName, {0, 1000}, 60);
        run(1);
        EXPECT_GT(prey->getPos().x, 5) << preyName << " doesn't fear " << hunterName;
        remove({prey, hunter});
    }
}

TEST_F(Encounter, AircraftFollowNobodyIntoTheSea)
{
    // The shark is bait: it lies below the surface, ahead of the aircraft and beneath it.
    players = {place("shark", {300, 150}, 60)};
    for (const char* const name : {"fighterjet_dolphin2b", "attackhelicopter_sink1a"}) {
        const Entity aircraft = place(name, {0, -150}, 60);
        aircraft->setAngle(-30);
        // As y grows downwards, the largest y is the lowest point. It is followed through the
        // whole run, because an aircraft could dive in and be out again at the end.
        double deepest = aircraft->getPos().y;
        run(5, [&] { deepest = std::max(deepest, aircraft->getPos().y); });
        EXPECT_LT(deepest, 50) << name << " plunges in"; // it may touch the waves
        remove({aircraft});
    }
}

TEST_F(Encounter, ABeachBallFliesAwayWhenItIsPushed)
{
    const Entity ball = place("beachball_base", {0, -500}, 100);
    const Entity shark = place("shark", {-200, -500}, 80);
    // Both hang in the air at -500, where they would otherwise fall before the shark has crossed
    // the gap to the ball.
    for (const Entity& entity : {shark, ball})
        entity->setNoGravity(true);
    shark->setVel({600, 0});
    EXPECT_TRUE(runUntil([&] { return ball->getVel().x > 300; }, 1));
}

TEST_F(Encounter, AShoalSpreadsOut)
{
    const Entity one = place("salmon_salmon1a", {0, 1000}, 60);
    // They start 10 apart, much less than their width of 60, and have to end more than 12 apart.
    const Entity other = place("salmon_salmon1a", {0, 1010}, 60);
    run(2);
    EXPECT_GT(distance(one, other->getPos()), 12) << "they swim on top of each other";
}

TEST_F(Encounter, APlayerCantSwimThroughAnimalsBathersAndBoats)
{
    for (const char* const name :
         {"clownfish_coral1", "seagull_pier1", "phytoplankton1_plankton1", "swimmermale_crocodile1",
          "scuba_crocodile1", "kayak_sink1", "lifeguardtower_collide"})
        EXPECT_TRUE(isInTheWay(name, "shark")) << name << " lets it through";
}

TEST_F(Encounter, PlantsWrecksAndPeopleAshoreDontStopAPlayer)
{
    for (const char* const name : {"seaweed_normal", "pillarcoral1_base", "sunkenpiratesship_base",
                                   "crab_normal", "biologist_lifeguard1", "penguin_slideeasy1a"})
        EXPECT_FALSE(isInTheWay(name, "shark")) << name << " is in the way";
}

TEST_F(Encounter, FishBirdsAndBoatsPassEachOther)
{
    // The traveller comes first in these pairs, but isInTheWay takes the obstacle first, hence the
    // swapped arguments.
    for (const auto& [name, other] : {std::pair{"salmon_base", "clownfish_coral1"},
                                      {"salmon_base", "swimmermale_crocodile1"},
                                      {"salmon_base", "scuba_crocodile1"},
                                      {"seagull_pier1", "seagull_pier1"},
                                      {"tallship_moby1", "tallship_moby1"},
                                      {"sailboat_sink1", "kayak_sink1"}})
        EXPECT_FALSE(isInTheWay(other, name)) << name << " is stopped by " << other;
}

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
        // Both ends matter: the prey has to be gone and the hunter has to outlive its meal.
        const Ends ends = meet(hunter, prey);
        EXPECT_TRUE(ends.small) << hunter << " doesn't eat " << prey;
        EXPECT_FALSE(ends.large) << hunter << " dies of " << prey;
    }
}

TEST_F(Encounter, WeaponsAndTheirTargetsDestroyEachOther)
{
    // The target plays the large one, so the weapon begins at its mouth and needn't be aimed.
    for (const auto& [target, weapon] : {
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
        const Ends ends = meet(target, weapon);
        EXPECT_TRUE(ends.large) << target << " survives " << weapon;
        EXPECT_TRUE(ends.small) << weapon << " goes on after it has hit " << target;
    }
}

TEST_F(Encounter, AMineAndAFishThatTouchesItDestroyEachOther)
{
    const Ends ends = meet("mine_mines1", "yellow_mines1");
    EXPECT_TRUE(ends.large) << "the mine stays";
    EXPECT_TRUE(ends.small) << "the fish survives";
}

TEST_F(Encounter, HousesSurviveMissilesAndSharksTheMinesThatTheyGuard)
{
    // Only the large one is judged here. What becomes of the missile and the mine is left open.
    EXPECT_FALSE(meet("house_sink1a", "missile_sink1a").large) << "a missile destroys a house";
    EXPECT_FALSE(meet("greatwhiteshark_pac1", "mine_pac1").large) << "a mine destroys its guard";
}

}
