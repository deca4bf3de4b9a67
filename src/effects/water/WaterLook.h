#pragma once

#include "core/math/Colour.h"

// The name, the colours and the far pictures of one type of water.
struct WaterLook {
    static constexpr int typeCount = 3; // 0 tropical, 1 temperate, 2 arctic

    // An unknown type has white gradients and no pictures.
    static const WaterLook& of(int waterType);

    const char* name;
    BGUI::Colour waterTop, waterMiddle, waterBottom;
    BGUI::Colour skyTop, skyMiddle, skyBottom;
    BGUI::Colour splash;
    BGUI::Colour tint; // over everything that is in the water
    const char* backCell;
    const char* farBackCell;
};
