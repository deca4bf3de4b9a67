// Shots. Each damages the player and is destroyed by whatever it hits.
#include "catalogue/variants/Variant.h"

namespace catalogue {
namespace {

// clang-format off
constexpr Variant projectileRows[] = {
    // name, base, rules, controllers (kind, targets, speed, acceleration), settings

    // Bullets fly straight.
    {"bullet_fighterjet1", "bullet_base",
        {body(player, damageDestroySelf), body(everyone, destroySelf)}, {},
        {.fracDamageMin = DamageAt{0.035, 0.0035}, .fracDamageMax = DamageAt{0.15, 0.05}}},
    {"bullet_fighterjet2", "bullet_base",
        {body(player, damageDestroySelf), body(everyone, destroySelf)}, {},
        {.absDamage = 1100}},
    {"bullet_dolphin2a", "bullet_base",
        {body(player, damageDestroySelf), body(everyone, destroySelf)}, {},
        {.tint = {{1, 0.3, 0.3}}, // the city behind them has yellow windows
         .fracDamageMin = DamageAt{0.02, 0.02}, .fracDamageMax = DamageAt{0.1, 0.1}}},

    // Missiles home in on a player nearby.
    {"missile_fighterjet2", "missile_base",
        {body(player, damageDestroySelf), body(everyone, destroySelf)},
        {{attack, {anyPlayer}, 10, 40, {.reach = 400}},
         {keepDirection, {}, 10, 40}},
        {.absDamage = 1800}},
    {"missile_attackhelicopter1", "missile_base",
        {body(player, damageDestroySelf), body(everyone, destroySelf)},
        {{attack, {anyPlayer}, 10, 40, {.reach = 400}},
         {keepDirection, {}, 10, 40}},
        {.absDamage = 340}},
    {"missile_sink1a", "missile_base",
        {body(player, damageDestroySelf), body(everyone, destroySelf)},
        {{attack, {anyPlayer}, 10, 40, {.reach = 400}},
         {keepDirection, {}, 10, 40}},
        {.absDamage = 400}},

    // Torpedoes. The last needs no damage value: the player's own rule makes it fatal.
    {"torpedo_aircraftcarrier1", "torpedo_base",
        {body(player, damageDestroySelf), body(everyone, destroySelf)},
        {{attack, {anyPlayer}, 10, 40, {.reach = 400}},
         {keepDirection, {}, 10, 40}},
        {.absDamage = 270}},
    {"torpedo_traffic1", "torpedo_base",
        {body(player, damageDestroySelf), body(everyone, destroySelf)},
        {{attack, {anyPlayer}, 10, 40, {.reach = 2000}},
         {keepDirection, {}, 10, 40}},
        {.fracDamageMin = DamageAt{0.02, 0.01}, .fracDamageMax = DamageAt{0.1, 0.5}}},
    {"torpedo_sink1", "torpedo_base",
        {body(player, damageDestroySelf), body(everyone, destroySelf)},
        {{attack, {anyPlayer}, 10, 40, {.reach = 2000}},
         {keepDirection, {}, 10, 40}},
        {.absDamage = 100, .fracDamageMin = DamageAt{0.02, 0.005},
         .fracDamageMax = DamageAt{0.03, 0.05}}},
    {"torpedo_dolphin2", "torpedo_base",
        {body(player, damageDestroySelf), body(everyone, destroySelf)},
        {{attack, {anyPlayer}, 10, 40, {.reach = 2000}},
         {keepDirection, {}, 10, 40}},
        {.absDamage = 100, .fracDamageMin = DamageAt{0.03, 0.005},
         .fracDamageMax = DamageAt{0.1, 0.1}}},
    {"torpedo_torpedo1", "torpedo_kill",
        {body(player, damageDestroySelf), body("torpedo_kill", destroySelf),
         body(everyone, destroySelf)},
        {{attack, {anyPlayer}, 40, 400, {.reach = 3000}},
         {keepDirection, {}, 40, 400}},
        {.maxAngularVel = 1440, .angularAccel = 4000, .smoothTurn = false}},
};
// clang-format on

}

// Guns in Sky.cpp refer to these rows by name in .shot, so a row must be renamed in both places.
// bullet_dolphin2a is fired by two jets, and a change to its damage affects both. Bullets have no
// controllers; their speed comes from the gun. Homing shots attack within reach, 400, 2000 or
// 3000, and otherwise keepDirection. Both controllers of a row carry the same pace, 10 and 40 or,
// for torpedo_torpedo1, 40 and 400; change them together, or the shot alters speed as it gains or
// loses its target. anyPlayer sets no size condition, so small players are chased too.
constinit const Variants projectileVariants = projectileRows;

}
