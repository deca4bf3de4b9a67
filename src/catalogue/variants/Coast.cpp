// The creatures and plants of shallow water.
#include "catalogue/variants/Variant.h"

namespace catalogue {
namespace {

// clang-format off
constexpr Variant coastRows[] = {
    // name, base, rules, controllers (kind, targets, speed, acceleration), settings

    // Manatees and merfolk. One manatee grazes on seaweed.
    {"manatee_lab1", "manatee_base",
        {body(player, damage, smaller)},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller}, 0.75, 3}}},
    {"manatee_mermaid1", "manatee_base", {},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller, except("seaweed_base"), except("seaweed2_base")}, 0.75, 3}}},
    {"manatee_manatee1", "manatee_base",
        {mouth("seaweed_base", eat, smaller), mouth("seaweed2_base", eat, smaller)},
        {{attack, {{"seaweed_base", smaller}, {"seaweed2_base", smaller}}, 0.75, 3,
             {.reach = 2000}},
         {evade, {largerPlayer}, 0.75, 5},
         {avoid, {allNotSmaller}, 0.75, 3, {.reach = 0.35}}}},
    {"mermaid_mermaid1", "mermaid_base", {},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller}, 0.75, 3}}},
    {"merman_mermaid1", "merman_base", {},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller}, 0.75, 3}}},

    // Narwhals and swordfish
    {"narwhal_lab1", "narwhal_base",
        {body(player, damage, smaller)},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller}, 0.75, 3}}},
    {"narwhal_fighterjet1", "narwhal_base",
        {body("bullet_base", destroySelf), mouth("bullet_base", none),
         body("missile_base", destroySelf), mouth("missile_base", none),
         body("narwhal_base", none)},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller, except("narwhal_base")}, 0.75, 3}},
        {.burst = Burst::blood}},
    {"narwhal_plankton1a", "narwhal_base",
        {biteSmallerPlayer, body("narwhal_base", none)},
        {{evade, {largerPlayer}, 0.75, 3}},
        {.fracDamageMin = DamageAt{0.05, 1}, .fracDamageMax = DamageAt{0.2, 40},
         .burst = Burst::blood}},
    {"swordfish_lab1", "swordfish_base",
        {body(player, damage, smaller)},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller}, 0.75, 3}}},
    {"swordfish_sink1", "swordfish_base",
        {biteSmallerPlayer, blockSmallerPlayer, body("swordfish_base", none)},
        {{evade, {largerPlayer}, 1.5, 5}},
        {.absDamage = 300}},

    // Seahorses and yellow fish are harmless prey.
    {"seahorse_lab1", "seahorse_base", {},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller}, 0.75, 3}}},
    {"seahorse_clampdown3", "seahorse_base", {},
        {{evade, {largerPlayer}, 3, 7},
         {avoid, {allNotSmaller}, 1.5, 3}}},
    {"yellow_lab1", "yellow_base", {},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller}, 0.75, 3}}},
    {"yellow_coral1", "yellow_base",
        {passThrough, blockSmallerPlayer},
        {{evade, {largerPlayer}, 5, 10},
         {avoid, {}, 2, 6}}},
    {"yellow_clampdown3", "yellow_base", {},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller}, 0.75, 3}}},
    {"yellow_flying1", "yellow_base"},
    {"yellow_anemone1", "yellow_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller}, 0.75, 3}}},
    {"yellow_mines1", "yellow_base",
        {body("mine_base", destroySelf)}, {},
        {.dropInheritedRules = true}},
    {"yellow_anemone2", "yellow_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer, {"barracuda_base"}}, 4, 15},
         {avoid, {}, 3, 9}}},
    {"yellow_ferry1", "yellow_base",
        {passThrough, blockSmallerPlayer},
        {{evade, {{"whitetipshark_base", larger}, {"swordfish_base", larger}, largerPlayer}, 4,
             15}}},

    // On the sea floor. One anemone stings.
    {"crab_lab1", "crab_base", {passThrough}},
    {"crab_plankton1", "crab_base", {passThrough}},
    {"crab_normal", "crab_base", {passThrough}},
    {"seaweed_lab1", "seaweed_base"},
    {"seaweed_normal", "seaweed_base"},
    {"seaweed2_normal", "seaweed2_base"},
    {"anemone_lab1", "anemone_base"},
    {"anemone_normal", "anemone_base",
        {biteSmallerPlayer, eatAllSmaller}, {},
        {.fracDamageMin = DamageAt{0.05, 1.5}, .fracDamageMax = DamageAt{0.25, 15}}},
};
// clang-format on

}

// Rules and controllers have to agree, since a controller steers and a rule decides what contact
// does. manatee_manatee1 attacks both seaweed bases when they are smaller, and its mouth rules eat
// the same two bases under the same condition; changing one list alone would make it chase what it
// cannot eat. manatee_mermaid1 has no such rules and instead exempts both seaweeds from avoid, as
// allNotSmaller would otherwise include large plants. Size conditions are given per target:
// yellow_anemone2 flees barracuda_base with no size stated, while yellow_ferry1 flees
// whitetipshark_base and swordfish_base with larger.
constinit const Variants coastVariants = coastRows;

}
