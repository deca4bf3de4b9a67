// The bases of objects, plants and scenery.
#include "catalogue/bases/Families.h"
#include "entities/ElementEntity.h"

namespace catalogue {
namespace {

// Points all around the rim float a ball whichever way it has rolled.
void addRingOfPoints(ElementEntity& ball)
{
    // Each point carries a fixed share, so this count also sets the ball's total weight and lift:
    // 10 points give 10 * 500 = 5000 of gravity and 10 * 1200 = 12000 of buoyancy. With 12 points
    // the totals would become 6000 and 14400 unless the shares below are scaled down.
    constexpr int count = 10;

    for (int i = 0; i < count; ++i) {
        BGUI::Vector2d point;
        // The points sit 36 degrees apart: i = 0 gives 0, i = 3 gives 108 and i = 9 gives 324. The
        // loop ends there because 360 would put a second point on the first. Writing 360.0 keeps
        // the division in floating point, so the spacing stays even for a count such as 7 that
        // does not divide 360.
        point.setPolar(0.5, i * 360.0 / count);
        // The shares must be equal for each point. One with more buoyancy than the rest would make
        // the ball roll until that side was uppermost.
        ball.addGravBuoyPoint(point, 500, 1200);
    }
}

// clang-format off
constexpr Family object = {.settings = {.bleed = 0}};

// Fixed in place. An obstacle is solid, and creatures swim through scenery and fixtures.
constexpr Family obstacle = {&object, {.staticBody = true}};
// The rule is what lets creatures through; the static body still comes from obstacle. The empty
// braces hold the place of the settings, because the rules are the third member. A row can depart
// from its family: helmet_base is scenery, so it keeps the pass-through rule, but it sets
// staticBody to false and is therefore loose.
constexpr Family scenery = {&obstacle, {}, {passThrough}};
// A base of this family collects its traits up the chain: feetDistance here, the pass-through rule
// from scenery, the static body from obstacle and zero bleed from object. The parent is held by
// address, so it must be declared before its child.
constexpr Family fixture = {&scenery, {.feetDistance = 0.35}};
// Hangs from obstacle rather than fixture, so clams, oysters and chests stay solid. That is why
// feetDistance is repeated here: moving the family under fixture to save the repetition would also
// bring in the pass-through rule.
constexpr Family shell = {&obstacle, {.idleSpeed = 0.3, .feetDistance = 0.35}};

// Repeats three settings of steered instead of deriving from it, because these bodies do not
// travel where they face: directedTravel is left out. So is feetDistance, which the beach ball,
// buoy and mackerel rows add for themselves, while the fish food and the litter go without.
constexpr Family drifter = {
    &object, {.sideView = true, .maxAngularVel = 300, .angularAccel = 1200}};

// Sets how motion dies away but no weight, so a row has to bring its own centre. The negative
// buoyancy there makes the piece sink: -300 for the can, -450 for the bottle cap and -700 for the
// bottle.
constexpr Family litter = {
    &drifter, {.linearDampingWater = 3, .angularDampingWater = 0.6, .angularDampingAir = 0.001}};

// Nothing here keeps a body up. Each row must say how it floats, by points, a hull or a centre:
// the barrel has 1000 of buoyancy at each end, the rubber duck has a hull, and the coconut has a
// centre with 2500.
constexpr Family flotsam = {
    &object, {.splash = false, .ridesWaves = true}, {body(everyone, slide)}};

// Derives from object and not obstacle, so these rocks can move. Linear damping is the same 0.2 in
// water and air, so drift slows alike in both, and with zero angular damping a spin is not slowed
// at all.
constexpr Family spaceRock = {
    &object, {.linearDampingWater = 0.2, .linearDampingAir = 0.2, .angularDampingWater = 0,
              .angularDampingAir = 0}};

// grid cells, sway, ripple, still part
constexpr Sway seaweedSway = {7, {10, 0.1, 5}, {13.1, 0.03, 5}, 0.1};
constexpr Sway seaweed2Sway = {7, {10, 0.07, 5}, {13.1, 0.02, 5}, 0.1};
// Matches seaweedSway except for the last number of the sway and of the ripple, which is 10
// instead of 5.
constexpr Sway anemoneSway = {7, {10, 0.1, 10}, {13.1, 0.03, 10}, 0.1};
// Has the coarsest grid of the four, 2 cells against 7, and the smallest still part, 0.05 against
// 0.1.
constexpr Sway palmtreeSway = {2, {2, 0.1, 5}, {13.1, 0.01, 10}, 0.05};

// Columns go by position, so trailing ones can be dropped but not skipped: the chest rows write {}
// for their settings to reach the kind. Settings are named, and must follow the order in which
// their type declares them. A string in countsAs has to match the kind it joins: both loose skulls
// repeat "humanskull_base", and the closed chest repeats "treasurechest" from ownKindNamed on the
// open one, so rename them together. beachball_base lists no points because its finish function
// adds them.
constexpr Base objectBaseRows[] = {
    // name, family, look, display key, eaten sound, colours, settings, kind, rules

    // The crab, and things that drift
    {"crab_base", steered, skeleton("crab"), "crab_disp", "crunchsquish", {"98714b"},
        {.ignoresWalls = true, .centre = weightlessInWater, .noGravity = true, .walk = Walk::always,
         .animationRate = AnimationRate{4, 0.25, 8}, .bleed = 0.3}},
    {"beachball_base", drifter, image("beachball"), "beachball_disp", "beachball",
        {"fafafa", "f7d63c"},
        {.density = 0.05, .friction = 0.5, .bounce = 0.5, .spinOnCollide = 2,
         .linearDampingWater = 3, .linearDampingAir = 1, .angularDampingWater = 1,
         .angularDampingAir = 1, .splash = false, .ridesWaves = true, .feetDistance = 0.35,
         .finish = addRingOfPoints}},
    {"buoy_base", drifter, image("buoy"), "buoy_disp", "mediummetal", {"af2223"},
        {.density = 0.4, .linearDampingWater = 3, .linearDampingAir = 0.3, .angularDampingWater = 3,
         .angularDampingAir = 0.3,
         .points = {{{0, 1}, 4000, -4000}, {{0, 0.6}, 0, 5000},
                    {{-0.6, 0.5}, 0, 500}, {{0.6, 0.5}, 0, 500}},
         .splash = false, .ridesWaves = true, .feetDistance = 0.35}},
    {"mackerel_base", drifter, image("mackerel"), "mackerel_disp", "fish", {"6f8f75"},
        {.friction = 0.1, .linearDampingWater = 8, .angularDampingAir = 0.1,
         .points = {{{-0.5, 0}, 1000, 200}, {{0.5, 0}, 1000, 200}}, .ridesWaves = true,
         .swimBiteAnimation = true, .feetDistance = 0.35, .bleed = 1}},
    {"fishfood_base", drifter, image("fishfood"), "fishfood_disp", "bone", {"d45f33", "a92f23"},
        {.linearDampingWater = 8, .angularDampingAir = 0.1}},

    // Wrecks and treasure. The "_physic" forms are loose and sink.
    {"bucket_base", scenery, image("bucket"), "bucket_disp", "bucket", {"cbcbcb"}},
    {"armour_breastplate_base", scenery, image("armour_breastplate"), "armour_breastplate_disp",
        "ring", {"b9b9b9"}},
    {"armour_gauntlet_base", scenery, image("armour_gauntlet"), "armour_gauntlet_disp", "ring",
        {"b9b9b9"}},
    {"armour_helmet_base", scenery, image("armour_helmet"), "armour_helmet_disp", "ring",
        {"b9b9b9"}},
    {"sunkenpiratesship_base", scenery, image("sunkenpiratesship"), "sunkenpiratesship_disp",
        "tallship", {"847659"}},
    {"doubloon_base", obstacle, image("doubloon"), "doubloon_disp", "coin", {"e2ce6f"}},
    {"humanskull_base", obstacle, image("humanskull"), "humanskull_disp", "bone", {"e8e3ce"}},
    {"humanskull_physic", object, image("humanskull"), "humanskull_disp", "bone", {"e8e3ce"},
        {.density = 0.5, .friction = 0.2, .linearDampingWater = 4, .centre = Weight{3500, -1500},
         .growth = 5},
        countsAs("humanskull_base")},
    {"humanskull_physic_push", object, image("humanskull"), "humanskull_disp", "bone", {"e8e3ce"},
        {.density = 0.25, .friction = 0.2, .linearDampingWater = 4, .centre = Weight{3500, -500},
         .growth = 5},
        countsAs("humanskull_base")},
    {"goldbar_base", obstacle, image("goldbar"), "goldbar_disp", "ring", {"e4d05f"}},
    {"goldbar_physic", object, image("goldbar"), "goldbar_disp", "ring", {"e4d05f"},
        {.density = 8, .friction = 0.4, .centre = Weight{3500, -3000}}, countsAs("goldbar_base")},
    {"tricorn_base", obstacle, image("tricorn"), "tricorn_disp", "hat", {"866b44"}},
    {"anchor_base", obstacle, image("anchor"), "anchor_disp", "ring", {"b9b5b6"}},
    {"cutlass_base", obstacle, image("cutlass"), "cutlass_disp", "sword", {"dfe0db", "e3db85"}},

    // The inside of the planet, and space
    {"crust1_base", obstacle, image("rock_middle1"), "crust_disp", "stonea", {"bbbbbb"},
        {.tint = {{0.8, 0.5, 0.5}}}},
    {"crust2_base", obstacle, image("rock_middle2"), "crust_disp", "stonea", {"bbbbbb"},
        {.tint = {{0.8, 0.5, 0.5}}}},
    {"mantle1_base", obstacle, image("mantle1"), "mantle_disp", "stonea", {},
        {.tint = {{1, 0, 0}}}},
    {"outercore1_base", obstacle, image("mantle1"), "outercore_disp", "stonea", {},
        {.tint = {{1, 0.7, 0}}}},
    {"innercore1_base", obstacle, image("core"), "innercore_disp", "stonea", {}},
    {"earthchunk2_base", spaceRock, image("earthchunk2"), "earthchunk_disp", "stonea",
        {"d10e0e", "f0900f"}},
    {"earthchunk3_base", spaceRock, image("earthchunk3"), "earthchunk_disp", "stonea",
        {"f0d03c", "de7d0b"}},
    {"moon_base", spaceRock, image("planet_rockey"), "moon_disp", "stonea", {"a6a5a5"}},

    // Hoops to jump through
    {"jump_hoop_base", fixture, skeleton("jump_hoop"), "jump_hoop_disp", "ring", {"abacad"}},
    {"jump_hoop_damager", fixture, image("jump_hoop"), "jump_hoop_disp", "ring", {"abacad"},
        {.absDamage = 160}, uncounted, {body(player, damage), body("beachball_base", slide)}},

    // The reef and the shore
    {"seaweed_base", fixture, swaying("seaweed1", seaweedSway), "seaweed_disp", "squish",
        {"9cb975"}},
    {"seaweed2_base", fixture, swaying("seaweed2", seaweed2Sway), "seaweed_disp", "squish",
        {"9cb975"}},
    {"anemone_base", fixture, swaying("anemone", anemoneSway), "anemone_disp", "squish",
        {"613671", "e0bed8"}},
    {"pillarcoral1_base", fixture, image("pillarcoral1"), "pillarcoral_disp", "stonea", {"e2b068"}},
    {"pillarcoral2_base", fixture, image("pillarcoral2"), "pillarcoral_disp", "stonea", {"e2b068"}},
    {"redcoral1_base", fixture, image("redcoral1"), "redcoral_disp", "stonea", {"9e404b"}},
    {"redcoral2_base", fixture, image("redcoral2"), "redcoral_disp", "stonea", {"9e404b"}},
    {"braincoral1_base", fixture, image("braincoral1"), "braincoral_disp", "stonea", {"eadd7d"}},
    {"braincoral2_base", fixture, image("braincoral2"), "braincoral_disp", "stonea", {"eadd7d"}},
    {"staghorncoral1_base", fixture, image("staghorncoral1"), "staghorncoral_disp", "stonea",
        {"679795"}},
    {"staghorncoral2_base", fixture, image("staghorncoral2"), "staghorncoral_disp", "stonea",
        {"679795"}},
    {"pearl_base", fixture, image("pearl"), "pearl_disp", "bone", {"ecebe2"}},
    {"lifeguardtower_base", fixture, image("lifeguardtower"), "lifeguardtower_disp", "woodlarge",
        {"beb7a9", "65563e"}},
    {"lighthouse_base", fixture, image("lighthouse"), "lighthouse_disp", "stonea",
        {"dbdbdb", "a22d30"}},
    {"palmtree_base", fixture, swaying("palmtree", palmtreeSway), "palmtree_disp", "tree",
        {"8d7b58", "4d6b1c"}},

    // Shellfish and chests. A barnacle has a damage value but no rule that uses it.
    {"barnacle2_base", fixture, image("barnacle_body2"), "barnacle_disp", "bone", {"928ba1"},
        {.fracDamage = 0.025}},
    {"barnacle4_base", fixture, image("barnacle_body4"), "barnacle_disp", "bone",
        {"c3b79d", "5f5362"}, {.fracDamage = 0.025}},
    {"clam_base", shell, skeleton("clam"), "clam_disp", "crunchsquish", {"cbc4a5", "e7d286"}},
    {"oyster_base", shell, skeleton("oyster"), "oyster_disp", "crunchsquish", {"a49478", "efe3d2"}},
    {"treasurechest_open_base", shell, skeleton("treasurechest_open"), "treasurechest_disp",
        "woodlarge", {"5a4328", "9d915a"}, {}, ownKindNamed("treasurechest")},
    {"treasurechest_close_base", shell, skeleton("treasurechest_close"), "treasurechest_disp",
        "woodlarge", {"5a4328", "9d915a"}, {}, countsAs("treasurechest")},

    // Things that float
    {"woodenbarrel_base", flotsam, image("woodenbarrel"), "woodenbarrel_disp", "woodlarge",
        {"88734c", "b6b5b3"},
        {.density = 0.5, .friction = 0.2,
         .points = {{{0, -0.5}, 1000, 1000}, {{0, 0.5}, 1000, 1000}}}},
    {"woodenbarrel_shadow", fixture, image("woodenbarrel"), "woodenbarrel_disp", "woodlarge",
        {"88734c", "b6b5b3"}, {.idleSpeed = 0.3}, countsAs("woodenbarrel_base")},
    {"woodencrate_base", flotsam, image("woodencrate"), "woodencrate_disp", "woodlarge", {"c2a674"},
        {.density = 0.05, .friction = 0.2,
         .points = {{{-0.5, 0}, 1000, 1000}, {{0.5, 0}, 1000, 1000}}}},
    {"woodencratesquare_base", flotsam, image("woodencrate"), "woodencrate_disp", "woodlarge",
        {"c2a674"},
        {.density = 0.05, .points = {{{-0.5, 0}, 1000, 1000}, {{0.5, 0}, 1000, 1000}}},
        countsAs("woodencrate_base")},
    {"rubberducky_base", flotsam, image("rubberducky"), "rubberducky_disp", "duck", {"e7cd5b"},
        {.density = 0.3, .friction = 0.2, .hull = Hull{0.4, 0.3, 1.0}}},
    {"lifering_base", flotsam, image("lifering"), "lifering_disp", "plasticlarge", {"e18b25"},
        {.density = 0.3, .friction = 0.2, .hull = Hull{0.4, 0, 0}}},
    {"lifevest_base", flotsam, image("lifevest"), "lifevest_disp", "rip", {"e5853e"},
        {.density = 0.3, .friction = 0.2, .hull = Hull{0.4, 0, 0}}},
    {"log_base", flotsam, image("log"), "log_disp", "tree", {"8d6e49"},
        {.friction = 0.2, .points = {{{0, -0.5}, 1000, 1000}, {{0, 0.5}, 1000, 1000}}}},

    // Litter. The "_garbage1" forms are loose and sink.
    {"helmet_base", scenery, image("helmet"), "helmet_disp", "metalcrunch", {"b7ae5c", "b7ccd5"},
        {.staticBody = false, .splash = false}},
    {"popcan_base", scenery, image("popcan"), "popcan_disp", "popcan", {"c01b1b", "aeaeae"}},
    {"popcan_garbage1", litter, image("popcan"), "popcan_disp", "popcan", {"c01b1b", "aeaeae"},
        {.density = 0.3, .centre = Weight{1000, -300}}, countsAs("popcan_base")},
    {"beerbottle_base", scenery, image("beerbottle"), "beerbottle_disp", "glass",
        {"956733", "956733"}},
    {"beerbottle_garbage1", litter, image("beerbottle"), "beerbottle_disp", "glass",
        {"956733", "956733"}, {.centre = Weight{1000, -700}}, countsAs("beerbottle_base")},
    {"bottlecap_base", scenery, image("bottlecap"), "bottlecap_disp", "coin", {"9b9b9b"}},
    {"bottlecap_garbage1", litter, image("bottlecap"), "bottlecap_disp", "coin", {"9b9b9b"},
        {.centre = Weight{1000, -450}}, countsAs("bottlecap_base")},

    // The starfish, buildings, the sea mine and the coconut
    {"starfish_base", scenery, image("starfish"), "starfish_disp", "fish", {"e9aa3c"},
        {.bleed = 0.1}},
    {"house_base", scenery, image("house"), "house_disp", "stonea", {"2d6dce", "a39fb8"}},
    {"house2_base", scenery, image("house2"), "house_disp", "stonea", {"e2d03e", "a39fb8"}},
    {"house3_base", scenery, image("house3"), "house_disp", "stonea", {"c11831", "a39fb8"}},
    {"aquariumbuilding_base", scenery, image("aquariumbuilding"), "aquariumbuilding_disp", "stonea",
        {"3864b5", "eaeae7"}},
    {"mine_base", obstacle, image("mine"), "mine_disp", "metalcrunch", {"757070"},
        {.deathSound = "explosion"}},
    {"coconut_base", flotsam, image("coconut"), "coconut_disp", "coconut", {"664924"},
        {.eatenVolume = 4, .friction = 0.2, .linearDampingWater = 3, .linearDampingAir = 0.5,
         .centre = Weight{2000, 2500}}},
};
// clang-format on

}

// The array above is private to this file, so the rows are reached through this object. constinit
// makes it ready before any run-time initialiser starts, whatever order the files are initialised
// in.
constinit const Bases objectBases = objectBaseRows;

}
