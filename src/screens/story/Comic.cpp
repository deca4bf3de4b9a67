/*
 * Tracks which mouse-over the pointer is on and draws the page in layers: picture, white blocks,
 * texts, then that mouse-over.
 */
#include "screens/story/Comic.h"

#include "profile/Options.h"

void Comic::messageMousePos(int x, int y, bool isOverChild)
{
    activeMouseOver = -1;
    for (std::size_t i = 0; i < mouseOvers.size(); ++i)
        if (!isOverChild && mouseOvers[i].contains(x, y))
            activeMouseOver = static_cast<int>(i);
}

void Comic::draw(int x, int y, MouseOverTag& tag, double opacity)
{
    // On the phones, a `y` of 100 puts picture, blocks and texts at 116.
    const int top = Options::isIPodIPhone() ? y + 16 : y;
    picture.blitAlphaRectFx(x, top, static_cast<float>(opacity));
    for (const WhiteBlock& block : whiteBlocks)
        block.draw(x, top, opacity);
    for (ComicText& text : texts)
        text.draw(x, top, opacity);
    if (activeMouseOver >= 0)
        mouseOvers[activeMouseOver].draw(x, y, tag, opacity);
}
