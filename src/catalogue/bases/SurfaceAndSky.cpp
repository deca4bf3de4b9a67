// The bases of ships, bathers, birds, aircraft and their shots.
#include "catalogue/bases/Families.h"

namespace catalogue {
namespace {

// clang-format off
constexpr Family boat = {.settings = {.boat = true}};

// Stands apart from boat and steered, so a piece of pier has no hull and no turning speed, and
// floats by the points in its row. The boardwalk has a buoyancy of 1000 at both ends and lies
// level. The post has 200 at one end and 100 at the other, so the first end is lifted twice as
// hard and the post tips.
constexpr Family pier = {
    .settings = {.friction = 0.2, .splash = false, .ridesWaves = true, .bleed = 0}};

// Lies flat on the surface: both ends lift and the middle pulls down.
constexpr Family bather = {
    &steered, {.maxTilt = 0,
               .points = {{{0, 0.1}, 0, -2000}, {{-0.5, 0}, 0, 3300}, {{0.5, 0}, 0, 3300}},
               .centre = Weight{3500, -3500}, .boatAnimation = true}};

// Without gravity the centre point only tells whether it is under water.
constexpr Family flyer = {
    &steered, {.maxTilt = 30, .linearDampingAir = 0.3, .centre = weightlessInWater,
               .noGravity = true, .flying = true}};

// Takes tilt, flight and the lack of gravity from flyer and adds only the animation rate. That
// constant also serves the kayak and the scuba diver, so changing it to suit the birds would alter
// them as well.
constexpr Family bird = {&flyer, {.animationRate = slowStrokes}};

// The death sound and bleed are common to the aircraft, but the burst is not: the fighter jet and
// both helicopters ask for an explosion in their rows, while the floatplane and the airliner do
// not. A new aircraft that should burst has to say so itself.
constexpr Family aircraft = {&flyer, {.deathSound = "explosion", .bleed = 0.1}};

// With all four dampings at zero, a shot keeps its speed and spin until something else changes
// them. The family sets no lifeLength, so each row must: 5 for the bullet and 10 for the others.
// It does not derive from flyer because it serves torpedoes too. The missile and bullet switch
// gravity off for themselves, while a torpedo neither rises nor sinks in water, where its buoyancy
// is 0, but is pulled down by its gravity of 3500 once it leaves the water.
constexpr Family projectile = {
    &steered, {.linearDampingWater = 0, .linearDampingAir = 0, .angularDampingWater = 0,
               .angularDampingAir = 0, .destroyedByWalls = true, .centre = weightlessInWater,
               .highlightSmall = true, .bleed = 0}};

// Shared by both torpedo rows, which also have the same picture, colours, sounds and display key.
// Only their names differ, and the player's rules choose between them by name, so the rows cannot
// be merged. The bubbles start 0.4 from the centre, just short of the end at 0.5. The lifeLength
// here belongs to the bubbles; the torpedo's own is in its row.
constexpr Bubbles torpedoWake = {
    .pos = {{-0.4, 0}}, .breath = Breath{0.1, 8, 0.05, 500}, .lifeLength = {{1.5, 2.5}}};

// A boat gets no weight or points from its family, so each boat row must give a hull. A bather row
// needs neither: with its points all under water, the ends lift 3300 + 3300 = 6600 against 2000 +
// 3500 = 5500 pulling down, which leaves 1100 upwards. The scuba diver is a swimmer instead, with
// no such lift, and stays below. Shots pass nullptr as the eaten sound, since that column cannot
// be skipped, and are uncounted. Where a craft carries people, the second eaten sound adds the
// other half of the pair: "woodlarge" then "death" for the rowboat.
constexpr Base surfaceAndSkyBaseRows[] = {
    // name, family, look, display key, eaten sound, colours, settings, kind, rules

    // Ships
    {"aircraftcarrier_base", boat, image("aircraftcarrier"), "aircraftcarrier_disp", "hugemetal",
        {"878889", "5b1514"},
        {.deathSound = "explosion", .loopSound = "largeboat", .hull = Hull{0.4, 0.02, 0.2},
         .bleed = 0.1, .burst = Burst::explosion}},
    {"destroyer_base", boat, image("destroyer"), "destroyer_disp", "hugemetal",
        {"7e7f81", "6f383f"},
        {.deathSound = "explosion", .loopSound = "largeboat", .attackSound = "torpedo",
         .hull = Hull{0.4, 0.02, 0.2}, .bleed = 0.1, .burst = Burst::explosion}},
    {"tallship_base", boat, image("tallship"), "tallship_disp", "tallship", {"614f12", "ededed"},
        {.deathSound = "explosion", .hull = Hull{0.4, 0.2, 0.2}, .bleed = 0.1,
         .burst = Burst::explosion}},
    {"yacht_base", boat, image("yacht"), "yacht_disp", "metalcrunch", {"c8cdcf", "2c6c82"},
        {.deathSound = "explosion", .loopSound = "smallboat", .hull = Hull{0.4, 0.08, 0.2},
         .bleed = 0.1, .burst = Burst::explosion}},
    {"ferry_base", boat, image("ferry"), "ferry_disp", "metalcrunch", {"cbced4", "132f69"},
        {.deathSound = "explosion", .loopSound = "largeboat", .hull = Hull{0.4, 0.07, 0.2},
         .bleed = 0.1, .burst = Burst::explosion}},
    {"steamboat_base", boat, skeleton("steamboat"), "steamboat_disp", "steamboat",
        {"6f7647", "ebe9d9"},
        {.deathSound = "explosion", .loopSound = "largeboat", .hull = Hull{0.4, 0.05, 0.2},
         .bleed = 0.1, .burst = Burst::explosion}},
    {"oilplatform_base", boat, image("oilplatform"), "oilplatform_disp", "metalcrunch",
        {"9e3612", "514b44"},
        {.deathSound = "explosion", .hull = Hull{0.4, 0.2, 0.2}, .bleed = 0.1,
         .burst = Burst::explosion}},
    {"oiltanker_base", boat, image("oiltanker"), "oiltanker_disp", "hugemetal",
        {"a09c9d", "74240f"},
        {.deathSound = "explosion", .loopSound = "largeboat", .hull = Hull{0.4, 0.05, 0.2},
         .bleed = 0.1, .burst = Burst::explosion}},
    {"nuclearsubmarine_base", submersible, image("nuclearsubmarine", "nuclearsubmarine_screw"),
        "nuclearsubmarine_disp", "metalcrunch", {"898988", "b49505"},
        {.loopSound = "submarine", .attackSound = "torpedo",
         .bubbles = Bubbles{{{0.2, -0.07}}, calmBreath}, .bleed = 0.1, .burst = Burst::explosion}},
    {"cruise_base", boat, image("cruise"), "cruise_disp", "hugemetal", {"ecebeb", "9f2424"},
        {.deathSound = "explosion", .loopSound = "largeboat", .hull = Hull{0.5, 0.055, 0.2},
         .bleed = 0.05}},

    // Small craft, ice and pieces of pier
    {"rowboat_base", boat, skeleton("rowboat"), "rowboat_disp", "woodlarge", {"7b9e1b", "2e5bcd"},
        {.secondEatenSound = "death", .hull = Hull{0.35, 0.08, 0.5}, .bleed = 0.15}},
    {"canoe_base", boat, skeleton("canoe"), "canoe_disp", "woodlarge", {"a33d2c", "d6781c"},
        {.secondEatenSound = "death", .hull = Hull{0.5, 0.13, 0.4}, .bleed = 0.15}},
    {"kayak_base", boat, skeleton("kayak"), "kayak_disp", "ladydeath", {"e5c422", "d0771c"},
        {.secondEatenSound = "plasticlarge", .secondEatenVolume = 1.6, .hull = Hull{0.5, 0, 0.2},
         .animationRate = slowStrokes, .bleed = 0.15}},
    {"aluminumfishingboat_base", boat, image("aluminumfishingboat"), "aluminumfishingboat_disp",
        "metalcrunch", {"e8e8e9", "ca6e16"},
        {.secondEatenSound = "death", .loopSound = "tinyboat", .hull = Hull{0.5, 0.02, 0.4},
         .bleed = 0.1}},
    {"sailboat_base", boat, image("sailboat"), "sailboat_disp", "woodlarge", {"d88c11", "ecebe3"},
        {.secondEatenSound = "ladydeath", .hull = Hull{0.4, 0.03, 0.4}, .bleed = 0.1}},
    {"hovercraft_base", boat, image("hovercraft"), "hovercraft_disp", "metalcrunch",
        {"eac236", "525a63"},
        {.deathSound = "explosion", .loopSound = "jetboat", .hull = Hull{0.5, 0.15, 0.45},
         .bleed = 0.1}},
    {"windsurfer_base", boat, image("windsurfer"), "windsurfer_disp", "ladydeath",
        {"f3d042", "323768"},
        {.secondEatenSound = "windsurfer", .hull = Hull{0.5, 0.5, 1.3}, .bleed = 0.15}},
    {"iceburg_base", boat, image("iceburg"), "iceburg_disp", "iceburg", {"d6e1ea"},
        {.density = 1, .hull = Hull{0.35, -0.3, 0.2}, .bleed = 0}},
    {"raft_base", boat, image("raft"), "raft_disp", "raft", {"e9ca48"},
        {.hull = Hull{0.45, 0.05, 0.3}, .bleed = 0}},
    {"pier_boardwalk1_base", pier, image("pier_boardwalk1"), "pier_disp", "woodlarge", {"644f2b"},
        {.points = {{{-0.5, 0}, 1000, 1000}, {{0.5, 0}, 1000, 1000}}}},
    {"pier_post2_base", pier, image("pier_post2"), "pier_disp", "woodlarge", {"644f2b"},
        {.points = {{{-0.5, 0}, 1000, 200}, {{0.5, 0}, 1000, 100}}}},
    {"jetski_base", boat, image("jetski"), "jetski_disp", "metalcrunch", {"7da2b9", "9b8ba7"},
        {.deathSound = "explosion", .hull = Hull{0.45, 0.08, 0.3}, .bleed = 0}},

    // People in the water
    {"swimmermale_base", bather, skeleton("swimmermale"), "swimmer_male_disp", "death",
        {"dabf84", "bc2423"}, {.repulsor = true}},
    {"swimmerfemale_base", bather, skeleton("swimmerfemale"), "swimmer_female_disp", "ladydeath",
        {"c093d0", "b5691e"}, {.repulsor = true}},
    {"snorkle_base", bather, skeleton("snorkle"), "snorkle_disp", "death", {"cfb27b", "5681be"}},
    {"scuba_base", swimmer, skeleton("scuba"), "scuba_disp", "death", {"405fa3", "dfae31"},
        {.secondEatenSound = "scuba", .maxTilt = 30,
         .bubbles = Bubbles{.breath = Breath{0.001, 0.03, 1, 200}}, .animationRate = slowStrokes}},

    // Birds
    {"seagull_base", bird, skeleton("seagull"), "seagull_disp", "seagull", {"eaeae9"}},
    {"puffin_base", bird, skeleton("puffin"), "puffin_disp", "bird", {"60647a", "dbdbdf"}},
    {"pelican_base", bird, skeleton("pelican"), "pelican_disp", "bird", {"dad5c8", "cf6c19"}},

    // Aircraft
    {"floatplane_base", aircraft, image("floatplane"), "floatplane_disp", "metalcrunch",
        {"a2201f", "8a8a8a"}, {.secondEatenSound = "planecrash", .loopSound = "prop"}},
    {"fighterjet_base", aircraft, image("fighterjet"), "fighterjet_disp", "metalcrunch", {"90928c"},
        {.secondEatenSound = "fighterjetcrash", .loopSound = "jet", .attackSound = "bullet",
         .burst = Burst::explosion}},
    {"attackhelicopter_base", aircraft, skeleton("attackhelicopter"), "attackhelicopter_disp",
        "metalcrunch", {"6b6935", "8e8f8d"},
        {.secondEatenSound = "helicoptercrash", .loopSound = "helicopter", .attackSound = "missile",
         .fracDamage = 0.025, .burst = Burst::explosion}},
    {"helicopter_base", aircraft, skeleton("helicopter"), "helicopter_disp", "metalcrunch",
        {"b10f11", "6c6e71"},
        {.secondEatenSound = "helicoptercrash", .loopSound = "helicopter",
         .burst = Burst::explosion}},

    // Shots. A player is damaged by a torpedo, but destroyed by a "torpedo_kill".
    {"missile_base", projectile, image("missile"), "missile_disp", nullptr, {"bebebe", "a91d1d"},
        {.deathSound = "explosion", .noGravity = true, .flying = true, .burst = Burst::explosion,
         .lifeLength = 10},
        uncounted},
    {"bullet_base", projectile, image("bullet"), "bullet_disp", nullptr, {"cbcbcb"},
        {.maxTilt = 30, .noGravity = true, .flying = true, .lifeLength = 5}, uncounted},
    {"torpedo_base", projectile, image("missile"), "torpedo_disp", nullptr, {"c7c7c7", "ce3736"},
        {.deathSound = "explosion", .bubbles = torpedoWake, .burst = Burst::explosion,
         .lifeLength = 10},
        uncounted},
    {"torpedo_kill", projectile, image("missile"), "torpedo_disp", nullptr, {"c7c7c7", "ce3736"},
        {.deathSound = "explosion", .bubbles = torpedoWake, .burst = Burst::explosion,
         .lifeLength = 10},
        uncounted},

    // The airliner
    {"jumbojet_base", aircraft, image("jumbojet"), "jumbojet_disp", "metalcrunch",
        {"9fbb6a", "9fbb6a"}, {.secondEatenSound = "jumbojetcrash", .loopSound = "jet"}},
};
// clang-format on

}

// The conversion from the array has to be a constant expression, or constinit stops the build.
// Anything put in a row must therefore be known at compile time, such as a literal, a constant or
// the address of a function.
constinit const Bases surfaceAndSkyBases = surfaceAndSkyBaseRows;

}
