#include "editor/export/FlashAdjustments.h"

// None of these levels and definitions is part of the game itself.
const FlashAdjustments& flashAdjustments()
{
    using enum EntityController::Type;
    // clang-format off
    static const FlashAdjustments adjustments = {
        .reactShapes = {
            {"circle", {"web_buoy", "web_urchin", "web_bubble*"}},
            {"rect", {"web_anchor", "web_bollard", "web_crate", "web_gate", "web_hatch", "web_ladder",
                      "web_oar", "web_pallet", "web_ramp", "web_sign", "web_trap", "web_barge*",
                      "web_beam*", "web_brick*", "web_dock*", "web_fence*", "web_ferry*", "web_grate*",
                      "web_hull*", "web_net*", "web_pipe*", "web_plank*", "web_post*", "web_raft*",
                      "web_slab*"}},
        },
        .renamedReaction = {"web_trap", "web_prawn_small", "web_prawn"},
        .speeds = {
            {{"web_pool", "web_prawn", evade}, 0.8, 3.6},
            {{"web_pool", "web_prawn"}, 0.5, 2.0},
            {{"web_pool", "web_blenny"}, 1.0, 4.0},
            {{"web_canal", "web_pike", attack}, 1.5, 6.0},
            {{"web_canal", "web_pike"}, 0.9, 3.0},
            {{"web_lock", "web_eel", avoid}, 1.2, 5.0},
        },
        .extraRules = {
            {{"web_pool", "web_prawn", avoid}, false, {"web_weed1", "web_weed2", "web_weed3", "web_weed4",
                                                       "web_grit1", "web_grit2", "web_grit3", "web_grit4"}},
            {{"web_canal", "web_pike", avoid}, false, {"zodided"}},
            {{"web_lock", "web_eel", avoid}, true, {"web_gate"}},
        },
        .renames = {
            {"web_pool", false, {{"web_prawn*", "web_prawn"}, {"web_blenny*", "web_blenny"},
                                 {"web_bubble*", ""}, {"web_urchin", ""}}},
            {"web_canal", false, {{"web_pike*", "web_pike"}, {"web_barge*", "web_barge"},
                                  {"web_plank*", ""}, {"web_oar", ""}}},
            {"web_lock", false, {{"web_eel*", "web_eel"}, {"web_grate*", ""}, {"web_ladder", ""}}},
            {"web_quay", false, {{"web_ferry*", "web_ferry"}, {"web_post*", "web_post"},
                                 {"web_net*", ""}}},
            {"web_weir", true, {{"web_raft*", "web_plank"}, {"web_plank*", "web_beam"},
                                {"web_brick*", ""}, {"web_sign", ""}}},
        },
    };
    // clang-format on
    return adjustments;
}
