/*
 * Looks up the fixed colours and picture names of a type of water. The tables are built at the
 * first call and live until the program ends, so a caller may keep the reference. The type is the
 * index of the row, so the order of the rows must not change, and typeCount must grow with the
 * table.
 */
#include "effects/water/WaterLook.h"

namespace {

// Takes channels from 0 to 255 and returns them from 0 to 1, opaque: 51 becomes 0.2.
BGUI::Colour rgb(float r, float g, float b)
{
    return {r / 255, g / 255, b / 255, 1};
}

}

const WaterLook& WaterLook::of(int waterType)
{
    static const WaterLook looks[typeCount] = {
        {.name = "tropical",
         .waterTop = rgb(106, 189, 213),
         .waterMiddle = rgb(0, 112, 186),
         .waterBottom = rgb(4, 52, 101),
         .skyTop = rgb(0, 80, 131),
         .skyMiddle = rgb(0, 108, 173),
         .skyBottom = rgb(181, 213, 232),
         .splash = rgb(133, 204, 241),
         .tint = {0, 0.1f, 0.9f, 0.1f},
         .backCell = "watersurfacebacktrop",
         .farBackCell = "watersurfacefarbacktrop"},
        {.name = "temperate",
         .waterTop = rgb(109, 134, 201),
         .waterMiddle = rgb(53, 87, 154),
         .waterBottom = rgb(5, 43, 95),
         .skyTop = rgb(4, 80, 159),
         .skyMiddle = rgb(84, 154, 226),
         .skyBottom = rgb(221, 226, 230),
         .splash = rgb(154, 176, 222),
         .tint = {0, 0.3f, 0.7f, 0.1f},
         .backCell = "watersurfacebacktemp",
         .farBackCell = "watersurfacefarbacktemp"},
        {.name = "arctic",
         .waterTop = rgb(117, 193, 241),
         .waterMiddle = rgb(6, 139, 223),
         .waterBottom = rgb(4, 64, 184),
         .skyTop = rgb(0, 49, 90),
         .skyMiddle = rgb(1, 110, 201),
         .skyBottom = rgb(164, 193, 209),
         .splash = rgb(140, 201, 248),
         .tint = {0, 0, 1, 0.1f},
         .backCell = "watersurfacebackarct",
         .farBackCell = "watersurfacefarbackarct"},
    };
    // Both cell pointers are left out here and are therefore null, unlike in the rows above.
    static const WaterLook unknown = {
        .name = "tropical", .splash = {0.5f, 0.75f, 1, 1}, .tint = {0, 0, 1, 0.1f}};

    return waterType >= 0 && waterType < typeCount ? looks[waterType] : unknown;
}
