#pragma once

#include "graphics/ClipRect.h"
#include "graphics/text/TextBlock.h"

#include <string>

// Black text on a comic page, wrapped and centred in its rectangle.
class ComicText {
public:
    ComicText(const std::string& text, const BGUI::ClipRect& area, bool isOnlyNonEnglish);

    void draw(int offsetX, int offsetY, double opacity);

    // Valid once the text has been drawn.
    bool fitsItsArea() const { return block.getTextHeight() <= area.bottom - area.top; }

private:
    TextBlock block;
    BGUI::ClipRect area; // pixels of the page
    bool isOnlyNonEnglish;
};
