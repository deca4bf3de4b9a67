/*
 * Draws the link in layers: a background while the pointer is over it or it is held down, then the
 * bullet, then whatever Button draws. The setters only store values that draw reads, so a change
 * shows at the next draw.
 */
#include "gui/buttons/TextLink.h"

#include "gui/widgets/WidgetDrawing.h"

namespace BGUI {

namespace {

constexpr int backgroundOverhang = 2; // pixels to the left and the right

}

void TextLink::setBulletPoint(const std::string& cellName, int, int x, int y)
{
    bullet = CellImage(cellName);
    bulletOffsetX = x;
    bulletOffsetY = y;
}

void TextLink::setDownOffset(int x, int y)
{
    downOffsetX = x;
    downOffsetY = y;
}

void TextLink::setOverBackgroundColour(float r, float g, float b, float a)
{
    overBackground = Colour(r, g, b, a);
}

void TextLink::setDownBackgroundColour(float r, float g, float b, float a)
{
    downBackground = Colour(r, g, b, a);
}

void TextLink::draw()
{
    ClipRect area = screenRect(*this);
    // The shift comes before the background and the bullet are placed, so both move together while
    // the link is down.
    if (getState() == stateDown)
        area = moved(area, downOffsetX, downOffsetY);

    const ClipRect behind = {area.left - backgroundOverhang, area.top,
                             area.right + backgroundOverhang, area.bottom};
    if (getState() == stateOver)
        fillRect(behind, faded(overBackground, getOpacity()));
    else if (getState() == stateDown)
        fillRect(behind, faded(downBackground, getOpacity()));

    bullet.draw(area.left + bulletOffsetX, area.top + bulletOffsetY, grey(1, getOpacity()));
    Button::draw();
}

}
