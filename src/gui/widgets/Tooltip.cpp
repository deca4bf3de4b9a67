/*
 * Places and draws a small text box near a point of the screen. setShow stores the text and
 * measures the box, and draw paints it while show is set. Since update clears show, a request must
 * come after update and before draw to be seen.
 */
#include "gui/widgets/Tooltip.h"

#include "core/Display.h"
#include "graphics/text/Fonts.h"
#include "gui/widgets/WidgetDrawing.h"

#include <algorithm>

namespace BGUI {

namespace {

constexpr int padX = 3; // pixels between the text and the box's edge
constexpr int padY = 1;
constexpr int screenMargin = 5;
constexpr int spaceAbove = 35; // space for the pointer
constexpr int spaceBelow = 6;

}

Tooltip::Tooltip() : font(Fonts::instance().getFont(FontSlot::smaller)) {}

void Tooltip::setShow(int x, int y, const std::string& newText)
{
    show = true;
    // Must be set before setDesiredPos, which measures it.
    text = newText;
    setDesiredPos(x, y);
}

void Tooltip::setDesiredPos(int x, int y)
{
    boxWidth = font->getStringWidth(text) + 2 * padX;
    boxHeight = font->getHeightPix() + 2 * padY;

    posX = std::max(x, screenMargin);
    // On a screen 800 wide, a box of 100 at x = 780 moves to 695.
    if (posX + boxWidth > display.width - screenMargin)
        posX = display.width - boxWidth - screenMargin;

    posY = y + spaceAbove;
    // On a screen 600 high, a box of 20 for y = 580 would end at 635, so it goes above, to 554.
    if (posY + boxHeight > display.height - screenMargin)
        posY = y - boxHeight - spaceBelow;
}

void Tooltip::draw()
{
    if (!show)
        return;

    const ClipRect box = {posX - 1, posY - 1, posX + boxWidth + 1, posY + boxHeight + 1};
    fillRect(box, Colour(0.9f, 0.9f, 1, 1));
    font->setColour(0, 0, 0, 1);
    font->drawStringCentered(text, posX, posX + boxWidth, posY + padY);
    drawRectEdge(box, Colour(0, 0, 0.2f, 1));
}

}
