#pragma once

#include "graphics/ClipRect.h"

#include <string>

class MouseOverTag;

// A part of a comic page that shows a tag while the pointer is over it.
struct ComicMouseOver {
    bool contains(int x, int y) const
    {
        return x >= area.left && x < area.right && y >= area.top && y < area.bottom;
    }
    void draw(int offsetX, int offsetY, MouseOverTag& tag, double opacity) const;

    std::string text;
    BGUI::ClipRect area; // pixels of the page
    int tagX = 0;
    int tagY = 0;
};
