// Birds and aircraft.
#include "catalogue/variants/Variant.h"

namespace catalogue {
namespace {

// clang-format off
constexpr Variant birdRows[] = {
    // name, base, rules, controllers (kind, targets, speed, acceleration), settings

    // Birds have no controllers; their levels give them paths or directions.
    {"seagull_lab1", "seagull_base"},
    {"seagull_grass2", "seagull_base", {blockSmallerPlayer, passThrough}},
    {"seagull_pier1", "seagull_base", {blockSmallerPlayer, passThrough}},
    {"seagull_mermaid1", "seagull_base", {blockSmallerPlayer, passThrough}},
    {"seagull_crocodile1", "seagull_base"},
    {"seagull_fisherman1", "seagull_base", {blockSmallerPlayer, passThrough}},
    {"seagull_jump1", "seagull_base", {blockSmallerPlayer, passThrough}},
    {"seagull_sink1a", "seagull_base", {blockSmallerPlayer, passThrough}},
    {"puffin_iceburg1", "puffin_base"},
    {"puffin_iceburg2", "puffin_base", {body("puffin_base", none)}},
    {"puffin_slidehard1", "puffin_base"},
    {"puffin_plankton1a", "puffin_base", {body("puffin_base", none)}},
    {"pelican_ferry1", "pelican_base", {body("pelican_base", none)}},
};

// Because the propeller counts as the mouth, a missile can meet either of two parts. That is why
// helicopters and floatplanes that react to missile_base list destroySelf twice, once for body and
// once for mouth; with one entry missing, a hit on that part would lack the rule. The jets have no
// mouth rules and list their threats once. reach and gun belong in the inner braces of the attack
// controller, not in the row's settings. In each gun the .shot is a row name from Projectiles.cpp,
// whereas rules and exceptions name a base.
constexpr Variant aircraftRows[] = {
    // name, base, rules, controllers (kind, targets, speed, acceleration), settings

    // Floatplanes and helicopters have their propeller as their mouth.
    {"floatplane_flying1", "floatplane_base", {biteSmallerPlayer}, {}, {.absDamage = 2400}},
    {"floatplane_flying2", "floatplane_base",
        {biteSmallerPlayer},
        {{evade, {largerPlayer}, 2, 20}},
        {.absDamage = 50}},
    {"floatplane_fisherman1", "floatplane_base",
        {biteSmallerPlayer},
        {{evade, {largerPlayer}, 2, 20}},
        {.absDamage = 200}},
    {"floatplane_sink1a", "floatplane_base",
        {biteSmallerPlayer, body("floatplane_base", none), body("missile_base", destroySelf),
         mouth("missile_base", destroySelf), body("attackhelicopter_base", destroySelf),
         mouth("attackhelicopter_base", destroySelf)},
        {{evade, {largerPlayer}, 2, 20}},
        {.fracDamageMin = DamageAt{0.05, 1}, .fracDamageMax = DamageAt{0.2, 5}}},
    {"helicopter_slidehard1", "helicopter_base"},
    {"helicopter_lochness1a", "helicopter_base"},
    {"helicopter_sink1a", "helicopter_base",
        {biteSmallerPlayer, body("helicopter_base", none), body("missile_base", destroySelf),
         mouth("missile_base", destroySelf), body("attackhelicopter_base", destroySelf),
         mouth("attackhelicopter_base", destroySelf)}, {},
        {.fracDamageMin = DamageAt{0.05, 1}, .fracDamageMax = DamageAt{0.2, 5}}},
    {"helicopter_dolphin2a", "helicopter_base",
        {biteSmallerPlayer, body("helicopter_base", none), body("bullet_base", destroySelf),
         mouth("bullet_base", destroySelf), body("fighterjet_base", destroySelf),
         mouth("fighterjet_base", destroySelf)}, {},
        {.fracDamageMin = DamageAt{0.05, 1}, .fracDamageMax = DamageAt{0.2, 50}}},
    {"helicopter_plankton1a", "helicopter_base",
        {biteSmallerPlayer, body("helicopter_base", none)}, {},
        {.fracDamageMin = DamageAt{0.05, 1}, .fracDamageMax = DamageAt{0.2, 10}}},

    // Airliners
    {"jumbojet_flying2", "jumbojet_base",
        {body(player, damage, smaller)},
        {{evade, {largerPlayer}, 2, 20},
         {avoid, {allNotSmaller}, 2, 20}},
        {.absDamage = 50}},
    {"jumbojet_sink1", "jumbojet_base", {body("jumbojet_base", none)}, {{avoidWater, {}, 2, 20}}},
    {"jumbojet_dolphin2", "jumbojet_base",
        {body("jumbojet_base", none)},
        {{avoidWater, {}, 2, 20}}},
    {"jumbojet_plankton1a", "jumbojet_base",
        {body("jumbojet_base", none)},
        {{avoidWater, {}, 2, 20}}},

    // Fighter jets. A carrier launches the one of "fighterjet2".
    {"fighterjet_flying2", "fighterjet_base",
        {body(player, damage, smaller)},
        {{evade, {largerPlayer}, 3, 20},
         {avoid, {allNotSmaller}, 3, 20}},
        {.absDamage = 50}},
    {"fighterjet_fighterjet1", "fighterjet_base",
        {body(player, damage, smaller), body("bullet_base", destroySelf)},
        {{avoid, {allNotSmaller, except("palmtree_base")}, 1.5, 10},
         {avoidWater, {}, 1.5, 10},
         {attack, {anyPlayer}, 1.5, 10,
          {.reach = 400, .gun = Gun{.shot = "bullet_fighterjet1", .speed = 80, .width = 0.06,
              .minWidth = 0.01, .period = 0.3, .muzzle = {0.5, 0.1}, .angle = 40}}}},
        {.absDamage = 150}},
    {"fighterjet_fighterjet2", "fighterjet_base",
        {body(player, damage, smaller), body("missile_base", destroySelf),
         body("bullet_base", destroySelf)},
        {{avoid, {allNotSmaller}, 4, 12},
         {avoidWater, {}, 4, 12},
         {keepHorizontalDirection, {}, 4, 12},
         {attack, {anyPlayer}, 4, 12,
          {.reach = 400, .gun = Gun{.shot = "bullet_fighterjet2", .speed = 60, .width = 0.18,
              .minWidth = 7, .period = 0.3, .muzzle = {0.5, 0.1}, .angle = 40}}}},
        {.growth = 2}},
    {"fighterjet_aircraftcarrier1", "fighterjet_base",
        {body(player, damage, smaller), body("missile_base", destroySelf),
         body("bullet_base", destroySelf)}},
    {"fighterjet_dolphin2a", "fighterjet_base",
        {body("bullet_base", destroySelf)},
        {{avoid, {allNotSmaller}, 2.5, 40},
         {avoidWater, {}, 2.5, 40},
         {keepHorizontalDirection, {}, 2.5, 40},
         {attack, {anyPlayer}, 2.5, 40,
          {.reach = 400, .gun = Gun{.shot = "bullet_dolphin2a", .speed = 100, .width = 0.045,
              .minWidth = 8, .period = 0.1, .muzzle = {0.5, 0.1}, .angle = 40}}}}},
    {"fighterjet_dolphin2b", "fighterjet_base",
        {body("bullet_base", destroySelf)},
        {{avoid, {allNotSmaller, except("aircraftcarrier_base")}, 5, 80},
         {avoidWater, {}, 5, 80},
         {keepHorizontalDirection, {}, 5, 80},
         {attack, {anyPlayer}, 5, 80,
          {.reach = 400, .gun = Gun{.shot = "bullet_dolphin2a", .speed = 70, .width = 0.075,
              .minWidth = 12, .period = 0.1, .muzzle = {0.5, 0.1}, .angle = 40}}}}},

    // Attack helicopters. A carrier launches the one of "fighterjet2".
    {"attackhelicopter_attackhelicopter1", "attackhelicopter_base",
        {biteSmallerPlayer, body("missile_base", destroySelf), mouth("missile_base", destroySelf)},
        {{avoid, {allNotSmaller}, 2, 8, {.reach = 0.25}},
         {avoidWater, {}, 2, 8, {.reach = 0.25}},
         {attack, {anyPlayer}, 2, 8,
          {.reach = 400, .gun = Gun{.shot = "missile_attackhelicopter1", .speed = 15, .width = 0.2,
              .period = 1, .muzzle = {0.4, 0.15}, .angle = 40}}}},
        {.absDamage = 340}},
    {"attackhelicopter_fighterjet2", "attackhelicopter_base",
        {biteSmallerPlayer, body("missile_base", destroySelf), mouth("missile_base", destroySelf),
         body("bullet_base", destroySelf), mouth("bullet_base", destroySelf)},
        {{avoid, {allNotSmaller}, 2, 8, {.reach = 0.25}},
         {avoidWater, {}, 2, 8, {.reach = 0.25}},
         {keepHorizontalDirection, {}, 1, 4},
         {attack, {anyPlayer}, 2, 8,
          {.reach = 400, .gun = Gun{.shot = "missile_fighterjet2", .speed = 15, .width = 0.5,
              .period = 1, .muzzle = {0.4, 0.15}, .angle = 40}}}},
        {.growth = 2}},
    {"attackhelicopter_aircraftcarrier1", "attackhelicopter_base",
        {biteSmallerPlayer, body("missile_base", destroySelf), mouth("missile_base", destroySelf),
         body("bullet_base", destroySelf), mouth("bullet_base", destroySelf)}},
    {"attackhelicopter_sink1a", "attackhelicopter_base",
        {biteSmallerPlayer, body("missile_base", destroySelf), mouth("missile_base", destroySelf),
         body("bullet_base", destroySelf), mouth("bullet_base", destroySelf)},
        {{avoid, {}, 2, 8, {.reach = 0.25}},
         {avoidWater, {}, 2, 8, {.reach = 0.25}},
         {keepHorizontalDirection, {}, 1, 4},
         {attack, {anyPlayer}, 2, 8,
          {.reach = 400, .gun = Gun{.shot = "missile_sink1a", .speed = 15, .width = 0.22,
              .period = 1, .muzzle = {0.4, 0.15}, .angle = 40}}}},
        {.absDamage = 400}},
};
// clang-format on

}

// These rows end at the rules column at the latest. A row of two strings, such as seagull_lab1,
// adds nothing to its base, so an edit to seagull_base shows there directly. The six gulls with
// rules combine passThrough with blockSmallerPlayer, so the player's size decides whether the bird
// is an obstacle. puffin_iceburg2, puffin_plankton1a and pelican_ferry1 name their own base with
// none, so that birds of a flock have no effect on each other when they touch. Since the rule
// names the base, it also covers other variants of the same bird.
constinit const Variants birdVariants = birdRows;
// Rows of one level form chains through bases. attackhelicopter_sink1a fires missile_sink1a, whose
// base is missile_base, and helicopter_sink1a and floatplane_sink1a list missile_base and
// attackhelicopter_base with destroySelf. In the same way helicopter_dolphin2a answers bullet_base
// and fighterjet_base. Changing the base of a shot would break such a chain without a compile
// error. Armed jets give their controllers one shared pace, for example 4 and 12, while two attack
// helicopters hold direction at 1 and 4, half of the 2 and 8 used to avoid and attack. The
// aircraftcarrier1 rows carry rules but no controllers.
constinit const Variants aircraftVariants = aircraftRows;

}
