#pragma once

#include "graphics/images/ChunkedImage.h"
#include "screens/story/ComicMouseOver.h"
#include "screens/story/ComicText.h"
#include "screens/story/WhiteBlock.h"

#include <vector>

// A place on a page where the scrolling of a phone comes to rest.
struct SnapPoint {
    int x = 0;
    int y = 0;
};

// One comic page, as a script has built it. All positions are pixels from the picture's top left.
struct Comic {
    // The pointer selects the last mouse-over that contains it, unless it is over a child window.
    void messageMousePos(int x, int y, bool isOverChild);
    void draw(int x, int y, MouseOverTag& tag, double opacity);

    BGUI::ChunkedImage picture; // draws nothing if it could not be loaded
    std::vector<WhiteBlock> whiteBlocks;
    std::vector<ComicText> texts;
    std::vector<ComicMouseOver> mouseOvers;
    std::vector<SnapPoint> snapPoints;
    int numScrollPanels = -1;
    int activeMouseOver = -1;
};
