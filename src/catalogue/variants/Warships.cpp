// Warships. One that is hit by the torpedo of another ship usually blows up.
#include "catalogue/variants/Variant.h"

namespace catalogue {
namespace {

// clang-format off
constexpr Variant warshipRows[] = {
    // name, base, rules, controllers (kind, targets, speed, acceleration), settings

    // Carriers launch aircraft or torpedoes.
    {"aircraftcarrier_lab1", "aircraftcarrier_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 3}}},
    {"aircraftcarrier_fighterjet2", "aircraftcarrier_base",
        {body("aircraftcarrier_base", none), blockPlayer},
        {{evade, {largerPlayer}, 0.1, 0.4},
         {attack, {anyPlayer}, 0.1, 0.4,
          {.reach = 400, .gun = Gun{.shot = "fighterjet_fighterjet2", .speed = 10, .width = 0.1,
              .period = 3, .muzzle = {0.42, -0.16}, .angle = 130, .maxShots = 3}}}},
        {.attackSound = "jetcatapult", .minTurnTime = 7, .repulsor = true}},
    {"aircraftcarrier_fighterjet2b", "aircraftcarrier_base",
        {body("aircraftcarrier_base", none), blockPlayer},
        {{evade, {largerPlayer}, 0.1, 0.4},
         {attack, {anyPlayer}, 0.1, 0.4,
          {.reach = 400, .gun = Gun{.shot = "attackhelicopter_fighterjet2", .speed = 1,
              .width = 0.1, .period = 3, .muzzle = {0.42, -0.16}, .angle = 130, .maxShots = 3}}}},
        {.minTurnTime = 7, .repulsor = true}},
    {"aircraftcarrier_aircraftcarrier1", "aircraftcarrier_base",
        {body("aircraftcarrier_base", none), blockPlayer, body("torpedo_base", destroySelf)},
        {{attack, {anyPlayer}, 0.3, 1.2,
          {.reach = 400, .gun = Gun{.shot = "torpedo_aircraftcarrier1", .speed = 1, .width = 0.1,
              .period = 4, .muzzle = {0.1, 0.06}, .angle = 130, .maxShots = 3}}}},
        {.attackSound = "torpedo", .minTurnTime = 7, .repulsor = true}},
    {"aircraftcarrier_sink1", "aircraftcarrier_base",
        {body("aircraftcarrier_base", none), body("destroyer_base", none), blockPlayer,
         body("torpedo_base", destroySelf)}, {},
        {.minTurnTime = 7, .repulsor = true}},
    {"aircraftcarrier_dolphin2a", "aircraftcarrier_base",
        {body("aircraftcarrier_base", none), blockPlayer}, {},
        {.minTurnTime = 7, .repulsor = true}},

    // Destroyers
    {"destroyer_aircraftcarrier1", "destroyer_base",
        {body("destroyer_base", none), blockPlayer, body("torpedo_base", destroySelf)},
        {{attack, {anyPlayer}, 0.75, 3,
          {.reach = 400, .gun = Gun{.shot = "torpedo_aircraftcarrier1", .speed = 1, .width = 0.2,
              .period = 4, .muzzle = {0.25, 0.06}, .angle = 130, .maxShots = 3}}}},
        {.minTurnTime = 7, .repulsor = true}},
    {"destroyer_traffic1", "destroyer_base",
        {body("destroyer_base", none), blockPlayer},
        {{attack, {anyPlayer}, 0.2, 1,
          {.reach = 3000, .gun = Gun{.shot = "torpedo_traffic1", .speed = 1, .width = 0.05,
              .period = 1, .muzzle = {0.25, 0.06}, .angle = 160, .maxShots = 10}}}},
        {.minTurnTime = 7, .repulsor = true}},
    {"destroyer_sink1", "destroyer_base",
        {body("destroyer_base", none), body("yacht_base", none), blockPlayer,
         body("torpedo_base", destroySelf)},
        {{attack, {anyPlayer}, 0.2, 1,
          {.reach = 3000, .gun = Gun{.shot = "torpedo_sink1", .speed = 1, .width = 0.1, .period = 3,
              .muzzle = {0.25, 0.06}, .angle = 160, .maxShots = 10}}}},
        {.minTurnTime = 7, .repulsor = true}},
    {"destroyer_sink2", "destroyer_base",
        {body("destroyer_base", none), blockPlayer, body("torpedo_base", destroySelf)}, {},
        {.minTurnTime = 7, .repulsor = true}},

    // Submarines
    {"nuclearsubmarine_aircraftcarrier1", "nuclearsubmarine_base",
        {body("destroyer_base", none), blockPlayer, body("torpedo_base", destroySelf)},
        {{attack, {anyPlayer}, 0.75, 3,
          {.reach = 400, .gun = Gun{.shot = "torpedo_aircraftcarrier1", .speed = 1, .width = 0.25,
              .period = 4, .muzzle = {0.2, 0.01}, .angle = 130, .maxShots = 3}}}},
        {.minTurnTime = 7, .repulsor = true}},
    {"nuclearsubmarine_sink1", "nuclearsubmarine_base",
        {body("destroyer_base", none), body("nuclearsubmarine_base", none), blockPlayer,
         body("torpedo_base", destroySelf)},
        {{attack, {anyPlayer}, 0.75, 3,
          {.reach = 400, .gun = Gun{.shot = "torpedo_sink1", .speed = 1, .width = 0.12, .period = 4,
              .muzzle = {0.2, 0.01}, .angle = 130, .maxShots = 3}}}},
        {.minTurnTime = 7, .repulsor = true}},
    {"nuclearsubmarine_sink2", "nuclearsubmarine_base",
        {body("destroyer_base", none), body("nuclearsubmarine_base", none), blockPlayer,
         body("torpedo_base", destroySelf)}, {},
        {.minTurnTime = 7, .repulsor = true}},
    {"nuclearsubmarine_dolphin2a", "nuclearsubmarine_base",
        {body("destroyer_base", none), body("nuclearsubmarine_base", none), blockPlayer,
         body("torpedo_base", destroySelf)},
        {{attack, {anyPlayer}, 0.75, 3,
          {.reach = 400, .gun = Gun{.shot = "torpedo_dolphin2", .speed = 1, .width = 0.12,
              .minWidth = 30, .period = 4, .muzzle = {0.2, 0.01}, .angle = 130, .maxShots = 3}}}},
        {.minTurnTime = 7, .repulsor = true}},
};
// clang-format on

}

// The span does not copy the rows. It points at warshipRows, which has static storage and so lives
// as long as the program. Its length comes from the array (6 carriers, 4 destroyers and 4
// submarines give 14), so a new row needs no count changed. constinit makes the compiler reject
// any change that would need start-up code, so the table is ready before other static objects are
// constructed. The extern declaration in Variant.h must stay included, because a const at
// namespace scope is otherwise private to its source file. Rows fill Variant by position: a ship
// without controllers still needs {} before its settings.
constinit const Variants warshipVariants = warshipRows;

}
