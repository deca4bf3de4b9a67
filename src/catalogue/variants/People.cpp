// People on land and in the water.
#include "catalogue/variants/Variant.h"

namespace catalogue {
namespace {

// clang-format off
constexpr Variant walkerRows[] = {
    // name, base, rules, controllers (kind, targets, speed, acceleration), settings

    // Biologists and the kid stand still or run from a larger player.
    {"biologist_lab1", "biologist_base",
        {passThrough}, {},
        {.staticBody = true, .walk = Walk::no, .frequentAnimation = true}},
    {"biologist_lab2", "biologist_base", {passThrough}, {{evade, {largerPlayer}, 0.75, 20}}},
    {"biologist_barrel1", "biologist_base", {},
        {{evade, {largerPlayer}, 0.1, 1}},
        {.frequentAnimation = true}},
    {"biologist_grass2", "biologist_base",
        {passThrough}, {},
        {.staticBody = true, .frequentAnimation = true}},
    {"biologist_lifeguard1", "biologist_base",
        {passThrough}, {},
        {.displayKey = "lifeguard_disp", .staticBody = true, .walk = Walk::no}},
    {"kid_sink1", "kid_base",
        {passThrough}, {},
        {.staticBody = true, .walk = Walk::no, .frequentAnimation = true}},

    // Fishermen
    {"fisherman_fisherman1", "fisherman_base",
        {passThrough}, {},
        {.staticBody = true, .walk = Walk::no}},
    {"fisherman_pier1", "fisherman_base"},
    {"fisherman_pier2", "fisherman_base", {}, {}, {.growth = 3}},
};

constexpr Variant swimmerRows[] = {
    // name, base, rules, controllers (kind, targets, speed, acceleration), settings

    // Bathers and divers collide only with the player, and flee what could eat them.
    {"swimmermale_lab1", "swimmermale_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 5},
         {avoid, {allNotSmaller, except("beachball_base")}, 0.35, 3}}},
    {"swimmermale_crocodile1", "swimmermale_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer, {"crocodile_base", larger}}, 0.75, 5}}},
    {"swimmermale_lifeguard1", "swimmermale_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 5}}},
    {"swimmerfemale_crocodile1", "swimmerfemale_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer, {"crocodile_base", larger}}, 0.75, 5}}},
    {"swimmerfemale_lifeguard1", "swimmerfemale_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 5}}},
    {"snorkle_orca1", "snorkle_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer, {"killerwhale_base", larger}}, 0.75, 5}}},
    {"snorkle_lifeguard1", "snorkle_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 5}}},
    {"scuba_crocodile1", "scuba_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer, {"crocodile_base", larger}}, 0.75, 5}}},
    {"scuba_lifeguard1", "scuba_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 5}}},
    {"scuba_scuba1", "scuba_base", {passThrough, blockPlayer}, {{evade, {largerPlayer}, 0.75, 5}}},
    {"scuba_sink1", "scuba_base", {passThrough, blockPlayer}, {{evade, {largerPlayer}, 0.75, 5}}},
};
// clang-format on

}

// A walker here is either a static body or has an evade controller, not both: rows with staticBody
// = true leave the controllers empty, because a body that is fixed has no use for steering. The
// empty braces must stay, or the settings would land in the controllers column. Evade pace varies
// widely on one base, from 0.1 and 1 for biologist_barrel1 to 0.75 and 20 for biologist_lab2.
// biologist_lifeguard1 keeps biologist_base but sets displayKey to "lifeguard_disp", so its key
// does not follow its base.
constinit const Variants walkerVariants = walkerRows;
// Published apart from the walkers although both share this file, so a new person goes into the
// array that matches how it moves. These rows stop after the controllers and override no settings,
// so a change to a base's settings reaches them without a row here standing in the way. Like
// walkerVariants it is constant-initialised and does not depend on the order in which source files
// start up.
constinit const Variants swimmerVariants = swimmerRows;

}
