// The bases of people on land and of all that lives or drives under water.
#include "catalogue/bases/Families.h"
#include "catalogue/bases/Players.h"

namespace catalogue {
namespace {

// clang-format off
constexpr Family walker = {
    &steered, {.maxTilt = 0, .fixedRotation = true, .friction = 0.5, .splash = false,
               .ridesWaves = true, .walk = Walk::orSwim}};

// Its bubbles have a breath but no position, so they depend on the bone "airbubble" in the
// skeletons of its bases; a base with a plain image would have to give a position, as the
// underwater car does. The family is applied before the base, so a base adds to it without
// repeating it: crocodile_base gets the bubbles from here and a maxTilt of 45 from its own row.
// dolphin_base is outside this family, and its empty Bubbles{} creates an emitter without
// calmBreath.
constexpr Family airBreather = {&swimmer, {.bubbles = Bubbles{.breath = calmBreath}}};

// The two values of false and the bleed of 0 are not the same as leaving the fields out: they call
// the setters and so replace whatever swimmer or its parents chose. plankton1_base to
// plankton3_base belong to swimmer directly and therefore keep its directedTravel. A shared
// category is not inherited, because build looks at the base's own family and not at the parents.
// This family names none, so phytoplankton1_base and phytoplankton2_base are separate AI
// categories, although they share a display key.
constexpr Family plantPlankton = {
    &swimmer, {.sideView = false, .directedTravel = false, .translucent = true, .bleed = 0}};

// Moving or inserting a row with a kind of its own shifts the numbers of the kinds after it. A
// kind of its own is the default, so a "_slider" needs countsAs to share that of its namesake,
// with `{}` holding the place of the settings before it. Fields named within the settings must
// keep the order in which Settings declares them, or the row does not compile. For the walkers y
// points downward: at biologist_base -0.35 puts the lift of 5000 above the centre, where -3500
// pulls down under water.
constexpr Base creatureBaseRows[] = {
    // name, family, look, display key, eaten sound, colours, settings, kind, rules

    // People who walk. Under water the point at the head holds them upright.
    {"biologist_base", walker, skeleton("biologist"), "biologist_disp", "death",
        {"e3edf8", "45721b"}, {.points = {{{0, -0.35}, 0, 5000}}, .centre = Weight{3500, -3500}}},
    {"kid_base", walker, skeleton("kid"), "kid_disp", "death", {"e3edf8", "45721b"},
        {.points = {{{0, -0.35}, 0, 5000}}, .centre = Weight{3500, -3500}}, uncounted},
    {"fisherman_base", walker, skeleton("fisherman"), "fisherman_disp", "death",
        {"f2d862", "acb06c"}, {.points = {{{0, -0.215}, 0, 5000}}, .centre = Weight{3500, -3500}}},

    // Fish and the dolphin. A "_slider" looks like its namesake but is another AI category.
    {"clownfish_base", swimmer, skeleton("clownfish"), "fish_disp", "fish", {"dc9045", "faf9f8"}},
    {"barracuda_base", swimmer, skeleton("barracuda"), "barracuda_disp", "fish",
        {"cfdae2", "7e92b7"}},
    {"greatwhiteshark_base", swimmer, skeleton("greatwhiteshark"), "greatwhiteshark_disp", "fish",
        {"9c9999"}},
    {"whitetipshark_base", swimmer, skeleton("whitetipshark"), "whitetipshark_disp", "fish",
        {"9f9a97"}},
    {"fish_base", swimmer, skeleton("fish"), "fish_disp", "fish", {"d3d4d6"}},
    {"fish_slider", swimmer, skeletonCopy("fish"), "fish_disp", "fish", {"d3d4d6"}, {},
        countsAs("fish_base")},
    {"goldfish_base", swimmer, skeletonCopy("goldfish"), "goldfish_disp", "goodie1", {"f38515"},
        {.animationRate = AnimationRate{0.8, 0.25, 3}, .frequentAnimation = true,
         .finish = addGoldfishEye}},
    {"dolphin_base", swimmer, skeletonCopy("dolphin"), "dolphin_disp", "dolphindie", {"52add9"},
        {.bubbles = Bubbles{}, .animationRate = AnimationRate{0.8, 0.25, 3},
         .frequentAnimation = true, .finish = addDolphinFace}},
    {"salmon_base", swimmer, skeleton("salmon"), "salmon_disp", "fish", {"933e2a"}},

    // Sea mammals, reptiles and a frog
    {"crocodile_base", airBreather, skeleton("crocodile"), "crocodile_disp", "crocodile",
        {"7e8243"}, {.maxTilt = 45}},
    {"killerwhale_base", airBreather, skeleton("killerwhale"), "killerwhale_disp", "orca",
        {"2a2e31", "f8f8f9"}},
    {"spermwhale_base", airBreather, skeleton("spermwhale"), "spermwhale_disp", "spermwhale",
        {"929298"}},
    {"spermwhale_slider", airBreather, skeletonCopy("spermwhale"), "spermwhale_disp", "spermwhale",
        {"929298"}, {}, countsAs("spermwhale_base")},
    {"bluewhale_base", airBreather, skeleton("bluewhale"), "bluewhale_disp", "bluewhale",
        {"4c629d", "8ba5d0"}},
    {"bluewhale_slider", airBreather, skeletonCopy("bluewhale"), "bluewhale_disp", "bluewhale",
        {"4c629d", "8ba5d0"}, {}, countsAs("bluewhale_base")},
    {"turtle_base", airBreather, skeleton("turtle"), "turtle_disp", "crunchsquish",
        {"a9b361", "666037"}},
    {"frog_base", airBreather, skeleton("frog"), "frog_disp", "frog", {"81904b", "c8cdaf"},
        {.animationRate = slowStrokes}},
    {"walrus_base", airBreather, skeleton("walrus"), "walrus_disp", "walrus", {"83693b"}},
    {"polarbear_base", airBreather, skeleton("polarbear"), "polarbear_disp", "bear", {"e2e4e1"}},
    {"sealion_base", airBreather, skeleton("sealion"), "sealion_disp", "seal", {"a8a7a4"}},
    {"beluga_base", airBreather, skeleton("beluga"), "beluga_disp", "beluga", {"dbdcd9"}},
    {"beluga_slider", airBreather, skeletonCopy("beluga"), "beluga_disp", "beluga", {"dbdcd9"}, {},
        countsAs("beluga_base")},

    // The underwater car
    {"underwatercar_base", submersible, image("underwatercar", "underwatercar_screw"),
        "underwatercar_disp", "metalcrunch", {"b51614", "333333"},
        {.loopSound = "carloop1", .bubbles = Bubbles{{{0.15, -0.08}}, calmBreath}, .bleed = 0.1}},

    // Plankton and crustaceans
    {"phytoplankton1_base", plantPlankton, image("phytoplankton1"), "phytoplankton_disp", "fish",
        {"79a1c1", "4b7c7e"}},
    {"phytoplankton2_base", plantPlankton, image("phytoplankton2"), "phytoplankton_disp", "fish",
        {"79a1c1", "e3eeac"}},
    {"plankton1_base", swimmer, skeleton("plankton1"), "zooplankton_disp", "fish",
        {"6ac4b5", "6f2f44"}, {.sideView = false, .bleed = 0.05}},
    {"plankton2_base", swimmer, skeleton("plankton2"), "zooplankton_disp", "fish", {"c643c0"},
        {.bleed = 0.1}},
    {"plankton3_base", swimmer, skeleton("plankton3"), "zooplankton_disp", "fish", {"86a5ab"},
        {.sideView = false, .bleed = 0}},
    {"krill_base", swimmer, skeleton("krill"), "krill_disp", "crunchsquish", {"93b3bc", "bd7d46"},
        {.bleed = 0.15}},
    {"shrimp_base", swimmer, skeleton("shrimp"), "shrimp_disp", "crunchsquish", {"b57b63"},
        {.bleed = 0.25}},
    {"lobster_base", swimmer, skeleton("lobster"), "lobster_disp", "crunchsquish", {"603a27"},
        {.bleed = 0.35}},

    // The small submarine
    {"personalsubmarine_base", submersible, image("personalsubmarine", "personalsubmarine_screw"),
        "personalsubmarine_disp", "metalcrunch", {"e7bd51"},
        {.loopSound = "carloop1", .bubbles = Bubbles{{{0.4, -0.175}}, calmBreath}, .bleed = 0.2}},

    // Creatures of the deep
    {"jumbosquid_base", swimmer, skeleton("jumbosquid"), "jumbosquid_disp", "largesquish",
        {"c8cacb"}},
    {"kraken_base", swimmer, skeleton("kraken"), "kraken_disp", "crocodile", {"7d8548"}},
    {"lochness_base", airBreather, skeleton("lochness"), "lochness_disp", "crocodile", {"756e5d"}},
    {"jellyfish_base", swimmer, skeleton("jellyfish"), "jellyfish_disp", "squish",
        {"976699", "d971b8"}, {.directedTravel = false, .wobble = true, .bleed = 0}},
    {"octopus_base", swimmer, skeleton("octopus"), "octopus_disp", "largesquish", {"e09541"}},
    {"squid_base", swimmer, skeleton("squid"), "squid_disp", "squish", {"c3612e"}},

    // More sea life
    {"dory_base", swimmer, skeleton("dory"), "fish_disp", "fish", {"434f99", "e3e172"}},
    {"manatee_base", airBreather, skeleton("manatee"), "manatee_disp", "fish", {"a7a6a5"}},
    {"penguin_base", airBreather, skeleton("penguin"), "penguin_disp", "penguin",
        {"524f4e", "f9f9f9"}},
    {"penguin_slider", airBreather, skeletonCopy("penguin"), "penguin_disp", "penguin",
        {"524f4e", "f9f9f9"}, {}, countsAs("penguin_base")},
    {"mermaid_base", airBreather, skeleton("mermaid"), "mermaid_disp", "ladydeath",
        {"748952", "e3d79b"}},
    {"merman_base", airBreather, skeleton("merman"), "merman_disp", "death", {"858f5f", "68501e"}},
    {"narwhal_base", airBreather, skeleton("narwhal"), "narwhal_disp", "smallwhalesqueal",
        {"5c6163"}},
    {"seahorse_base", swimmer, skeleton("seahorse"), "seahorse_disp", "horse", {"a88ea5"}},
    {"swordfish_base", swimmer, skeleton("swordfish"), "swordfish_disp", "sword", {"8498a3"}},
    {"yellow_base", swimmer, skeleton("yellow"), "fish_disp", "fish", {"e6d539"}},
};
// clang-format on

}

// A span copies nothing: it refers to the array above, which lives as long as the program, and
// takes its length from it, so a new row needs no change here. The rows hold a reference to their
// family and lists that do not own their elements, which is why families and rows have to stay at
// namespace scope; a row kept from a local variable would be left dangling. constinit makes the
// compiler reject an initializer that would need to run at start-up, so static initialisation in
// another file cannot find the table still empty.
constinit const Bases creatureBases = creatureBaseRows;

}
