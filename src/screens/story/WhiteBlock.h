#pragma once

#include "graphics/ClipRect.h"

// A translucent white rectangle on a comic page, which makes a text above it readable.
struct WhiteBlock {
    void draw(int offsetX, int offsetY, double opacity) const;

    BGUI::ClipRect area; // pixels of the page
    bool isOnlyNonEnglish = false;
};
