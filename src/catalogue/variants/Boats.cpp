// Unarmed vessels, on the surface and below it.
#include "catalogue/variants/Variant.h"

namespace catalogue {
namespace {

// clang-format off
constexpr Variant boatRows[] = {
    // name, base, rules, controllers (kind, targets, speed, acceleration), settings

    // Small craft collide only with the player, and flee a larger one.
    {"rowboat_lab1", "rowboat_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 3}}},
    {"canoe_lab1", "canoe_base", {passThrough, blockPlayer}, {{evade, {largerPlayer}, 0.75, 3}}},
    {"kayak_lab1", "kayak_base", {passThrough, blockPlayer}, {{evade, {largerPlayer}, 0.75, 3}}},
    {"kayak_sink1", "kayak_base", {passThrough, blockPlayer}, {{evade, {largerPlayer}, 0.75, 3}}},
    {"kayak_sink2", "kayak_base", {passThrough, blockPlayer}, {{evade, {largerPlayer}, 1.5, 5}}},
    {"aluminumfishingboat_lab1", "aluminumfishingboat_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 3}}},
    {"aluminumfishingboat_mermaid1", "aluminumfishingboat_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 3}}},
    {"aluminumfishingboat_dolphin2a", "aluminumfishingboat_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 2.5, 7}}},
    {"sailboat_lab1", "sailboat_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 3}}},
    {"sailboat_mermaid1", "sailboat_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 3}}},
    {"sailboat_lochness1a", "sailboat_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 3}}},
    {"sailboat_sink1", "sailboat_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 1, 4}}},
    {"hovercraft_lab1", "hovercraft_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 3}}},
    {"hovercraft_ferry1", "hovercraft_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 1.5, 5}}},
    {"hovercraft_sink1", "hovercraft_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 1.5, 5}}},
    {"windsurfer_lab1", "windsurfer_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 1.5, 5}}},
    {"windsurfer_dolphin2a", "windsurfer_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 3}}},

    // These go where the level sends them.
    {"jetski_ferry1", "jetski_base", {body("yacht_base", none)}},
    {"raft_iceburg1", "raft_base"},
    {"iceburg_iceburg1", "iceburg_base"},
    {"iceburg_iceburg2", "iceburg_base"},
    {"iceburg_iceburg3", "iceburg_base"},
    {"iceburg_plankton1a", "iceburg_base"},

    // Ships turn slowly and keep apart from their own kind.
    {"tallship_fisherman1", "tallship_base",
        {body("tallship_base", none), blockPlayer}, {},
        {.minTurnTime = 4, .repulsor = true}},
    {"tallship_moby1", "tallship_base",
        {body("tallship_base", none), blockPlayer}, {},
        {.minTurnTime = 4, .repulsor = true}},
    {"tallship_dolphin2a", "tallship_base",
        {body("tallship_base", none), body("yacht_base", none), blockPlayer}, {},
        {.minTurnTime = 4, .repulsor = true}},
    {"yacht_ferry1", "yacht_base",
        {body("yacht_base", none), blockPlayer}, {},
        {.minTurnTime = 2, .repulsor = true}},
    {"yacht_sink1", "yacht_base",
        {body("yacht_base", none), blockPlayer, body("torpedo_base", destroySelf)}, {},
        {.minTurnTime = 4, .repulsor = true}},
    {"yacht_dolphin2a", "yacht_base",
        {body("yacht_base", none), blockPlayer, body("torpedo_base", destroySelf)}, {},
        {.minTurnTime = 4, .repulsor = true}},
    {"steamboat_lochness1a", "steamboat_base",
        {passThrough}, {},
        {.minTurnTime = 4, .repulsor = true}},
    {"oilplatform_iceburg2", "oilplatform_base", {}, {}, {.repulsor = true}},
    {"oilplatform_plankton1a", "oilplatform_base", {}, {}, {.repulsor = true}},
    {"oiltanker_iceburg2", "oiltanker_base",
        {passThrough, blockSmallerPlayer}, {},
        {.minTurnTime = 3, .repulsor = true}},
    {"oiltanker_plankton1a", "oiltanker_base",
        {passThrough, blockSmallerPlayer}, {},
        {.minTurnTime = 3, .repulsor = true}},

    // Passenger ships
    {"cruise_lab1", "cruise_base", {passThrough, blockPlayer}, {{evade, {largerPlayer}, 0.75, 3}}},
    {"cruise_ferry1", "cruise_base",
        {passThrough, blockPlayer},
        {{evade, {largerPlayer}, 0.75, 3}}},
    {"cruise_dolphin2a", "cruise_base", {passThrough, blockPlayer}, {}, {.minTurnTime = 5}},
    {"ferry_ferry1", "ferry_base", {passThrough, blockPlayer}, {{evade, {largerPlayer}, 0.75, 3}}},
};

constexpr Variant submersibleRows[] = {
    // name, base, rules, controllers (kind, targets, speed, acceleration), settings

    // Underwater cars
    {"underwatercar_traffic1", "underwatercar_base",
        {body("underwatercar_base", none), body("torpedo_base", destroySelf),
         mouth("torpedo_base", none)},
        {{evade, {largerPlayer}, 3, 6}},
        {.repulsor = true, .burst = Burst::explosion}},
    {"underwatercar_lifeguard1", "underwatercar_base",
        {body("underwatercar_base", none), body("personalsubmarine_base", none)},
        {{evade, {largerPlayer}, 3, 6}},
        {.repulsor = true, .burst = Burst::explosion}},
    {"underwatercar_scuba1", "underwatercar_base",
        {body("underwatercar_base", none), body("personalsubmarine_base", none)},
        {{evade, {largerPlayer}, 3, 6}},
        {.repulsor = true, .burst = Burst::explosion}},
    {"underwatercar_ferry1", "underwatercar_base",
        {body("underwatercar_base", none)},
        {{evade, {largerPlayer}, 3, 6}},
        {.repulsor = true, .burst = Burst::explosion}},
    {"underwatercar_dolphin2a", "underwatercar_base",
        {body("underwatercar_base", none)},
        {{evade, {largerPlayer}, 3, 6}},
        {.repulsor = true, .burst = Burst::explosion}},

    // Small submarines
    {"personalsubmarine_lab1", "personalsubmarine_base", {},
        {{evade, {largerPlayer}, 0.75, 3},
         {avoid, {allNotSmaller}, 0.75, 3, {.reach = 0.25}}}},
    {"personalsubmarine_torpedo1", "personalsubmarine_base",
        {body("torpedo_kill", destroySelf)}, {},
        {.burst = Burst::explosion}},
    {"personalsubmarine_lifeguard1", "personalsubmarine_base",
        {body("underwatercar_base", none), body("personalsubmarine_base", none)},
        {{evade, {largerPlayer}, 3, 6}},
        {.burst = Burst::explosion}},
    {"personalsubmarine_scuba1", "personalsubmarine_base",
        {body("underwatercar_base", none), body("personalsubmarine_base", none)},
        {{evade, {largerPlayer}, 3, 6}},
        {.burst = Burst::explosion}},
};
// clang-format on

}

// boatRows has internal linkage, so other files reach its rows through this object. constinit
// rejects an initialiser that would have to run at start-up, so code that reads the table while
// another file's globals are being built still finds it complete. The array takes its length from
// the rows, so a new row needs no count. Pace belongs to the row and not to the base: kayak_sink1
// and kayak_sink2 share kayak_base and the same rules, yet evade at 0.75 and 3 against 1.5 and 5.
// In the same way minTurnTime is 2 for yacht_ferry1 and 4 for the other yachts.
constinit const Variants boatVariants = boatRows;
// Kept apart from the boats, so a row must go into the array whose group it should be published
// with. Torpedo rules depend on the base of the shot. personalsubmarine_torpedo1 names
// torpedo_kill, the base of torpedo_torpedo1 in Projectiles.cpp, while underwatercar_traffic1
// names torpedo_base, the base of torpedo_traffic1. That car has two entries for it: destroySelf
// when the torpedo meets its body, none when it meets its mouth. In personalsubmarine_lab1 the
// reach of 0.25 sits inside the braces of the avoid controller, so it applies to avoid and leaves
// evade as it was.
constinit const Variants submersibleVariants = submersibleRows;

}
