// Objects and scenery.
#include "catalogue/variants/Variant.h"

namespace catalogue {
namespace {

// clang-format off
constexpr Variant objectRows[] = {
    // name, base, rules, controllers (kind, targets, speed, acceleration), settings

    // Things that float
    {"woodenbarrel_barrel1small", "woodenbarrel_base", {}, {}, {.growth = 1}},
    {"woodenbarrel_barrel1large", "woodenbarrel_base", {}, {}, {.growth = 2}},
    {"woodenbarrel_normal", "woodenbarrel_base", {}, {}, {.staticBody = true, .growth = 1}},
    {"woodenbarrel_plankton1a", "woodenbarrel_base", {}, {}, {.growth = 1}},
    {"woodenbarrel_pier1", "woodenbarrel_base", {}, {}, {.growth = 1}},
    {"woodencrate_normal", "woodencrate_base", {}, {}, {.growth = 1}},
    {"woodencratesquare_normal", "woodencratesquare_base", {}, {}, {.friction = 0.5}},
    {"rubberducky_normal", "rubberducky_base"},
    {"rubberducky_ducky1", "rubberducky_base",
        {blockSmallerPlayer, passThrough}, {},
        {.dropInheritedRules = true}},
    {"lifering_normal", "lifering_base"},
    {"lifevest_normal", "lifevest_base"},
    {"coconut_1", "coconut_base"},
    {"log_coconut2", "log_base",
        {biteSmallerPlayer, mouth("coconut_base", eat)}, {},
        {.staticBody = true, .absDamage = 329.20000000000005}},
    {"log_static", "log_base", {passThrough}, {}, {.staticBody = true, .dropInheritedRules = true}},

    // Things that sink
    {"bucket_pier1", "bucket_base", {}, {},
        {.staticBody = false, .density = 0.5, .friction = 0.2, .centre = Weight{3000, -300},
         .splash = false, .ridesWaves = true, .bleed = 0, .dropInheritedRules = true}},
    {"fishfood_sink1a", "fishfood_base", {}, {}, {.centre = Weight{2000, -700}}},
    {"fishfood_sink1b", "fishfood_base", {}, {}, {.centre = Weight{1000, -200}}},

    // Treasure
    {"doubloon_static", "doubloon_base",
        {passThrough}, {},
        {.staticBody = true, .dropInheritedRules = true}},
    {"humanskull_static", "humanskull_base",
        {passThrough}, {},
        {.staticBody = true, .dropInheritedRules = true}},
    {"humanskull_physic_grownorm", "humanskull_physic", {}, {}, {.growth = 1}},
    {"goldbar_static", "goldbar_base",
        {passThrough}, {},
        {.staticBody = true, .dropInheritedRules = true}},
    {"tricorn_static", "tricorn_base",
        {passThrough}, {},
        {.staticBody = true, .dropInheritedRules = true}},
    {"anchor_static", "anchor_base",
        {passThrough}, {},
        {.staticBody = true, .dropInheritedRules = true}},
    {"cutlass_static", "cutlass_base",
        {passThrough}, {},
        {.staticBody = true, .dropInheritedRules = true}},
    {"treasurechest_open_static", "treasurechest_open_base", {passThrough}},
    {"treasurechest_open_physic", "treasurechest_open_base", {}, {},
        {.staticBody = false, .friction = 0.2, .centre = Weight{3500, -1500}}},
    {"treasurechest_close_static", "treasurechest_close_base", {passThrough}},

    // On the sea floor. The oysters have damage values but no rule that uses them.
    {"helmet_static", "helmet_base", {}, {}, {.staticBody = true}},
    {"beerbottle_static", "beerbottle_base", {}, {}, {.staticBody = true}},
    {"bottlecap_static", "bottlecap_base", {}, {}, {.staticBody = true}},
    {"popcan_static", "popcan_base", {}, {}, {.staticBody = true}},
    {"starfish_static", "starfish_base", {}, {}, {.staticBody = true}},
    {"clam_plankton1", "clam_base", {passThrough}},
    {"clam_normal", "clam_base", {passThrough}},
    {"oyster_clampdown1", "oyster_base", {passThrough}, {}, {.absDamage = 2160}},
    {"oyster_clampdown3", "oyster_base", {passThrough}, {}, {.absDamage = 130.8}},

    // Live mines explode on whatever touches them.
    {"mine_mines1", "mine_base",
        {body(everyone, damageDestroySelf)}, {},
        {.staticBody = true, .absDamage = 350, .burst = Burst::explosion}},
    {"mine_pac1", "mine_base",
        {body(everyone, damageDestroySelf)}, {},
        {.staticBody = true, .absDamage = 500, .burst = Burst::explosion}},

    // On the shore. The buildings of "sink1a" stop missiles.
    {"house_static", "house_base", {}, {}, {.staticBody = true}},
    {"house_sink1a", "house_base", {body("missile_base", slide)}, {}, {.staticBody = true}},
    {"house2_static", "house2_base", {}, {}, {.staticBody = true}},
    {"house2_sink1a", "house2_base", {body("missile_base", slide)}, {}, {.staticBody = true}},
    {"house3_static", "house3_base", {}, {}, {.staticBody = true}},
    {"house3_sink1a", "house3_base", {body("missile_base", slide)}, {}, {.staticBody = true}},
    {"aquariumbuilding_dolphin2", "aquariumbuilding_base", {}, {}, {.staticBody = true}},
    {"palmtree_barrel1", "palmtree_base", {}, {}, {.growth = 2}},
    {"lifeguardtower_nocollide", "lifeguardtower_base"},
    {"lifeguardtower_collide", "lifeguardtower_base", {blockSmallerPlayer}},
    {"lighthouse_collide", "lighthouse_base", {blockSmallerPlayer}},
    {"lighthouse_nocollide", "lighthouse_base", {passThrough}},
    {"lighthouse_sink1a", "lighthouse_base", {body("missile_base", slide), passThrough}},
};
// clang-format on

}

// A contact is described from each side in that side's own row. The sink1a houses and lighthouse
// answer missile_base with slide, while missile_sink1a in Projectiles.cpp has its own rule to
// destroy itself on everyone. Likewise log_coconut2 eats coconut_base by mouth, which is the base
// of coconut_1. Variants of one base may differ in a single setting: the small and large barrel1
// barrels have growth 1 and 2 and are otherwise equal. bucket_pier1 and treasurechest_open_physic
// write staticBody = false in full, where the other loose objects leave it out. A base need not
// end in _base, as humanskull_physic shows.
constinit const Variants objectVariants = objectRows;

}
