/*
 * Draws a menu entry as a filled rectangle with an edge, a caption and an optional check mark.
 * Each state has its own colours for back, edge and text, which the constructor fills with
 * defaults and draw looks up by the current state. Changing the caption or the check mark
 * recalculates the size while autoSize is on.
 */
#include "gui/buttons/MenuButton.h"

#include "graphics/text/Font.h"
#include "gui/widgets/WidgetDrawing.h"

namespace BGUI {

namespace {

// Its width is part of every entry's natural width. On a left-aligned entry it has to fit into the
// padding, because it is drawn to the left of the caption.
const std::string checkMark = "-";
constexpr int padding = 10; // pixels to the left and the right of the caption

}

MenuButton::MenuButton()
{
    const Colour white;
    const Colour black(0, 0, 0, 1);
    const Colour darkBlue(0, 0, 0.3f, 1);
    // The order in each row is back, edge, text.
    looks[stateUp] = {white, white, black};
    looks[stateDown] = {darkBlue, darkBlue, white};
    looks[stateOver] = {darkBlue, darkBlue, white};
    looks[stateDisabled] = {white, white, grey(0.5, 1)};
    setFont(FontSlot::menu);
}

void MenuButton::setText(const std::string& caption)
{
    text = caption;
    calcAutoSize();
}

void MenuButton::setChecked(bool on)
{
    checked = on;
    calcAutoSize();
}

void MenuButton::calcAutoSize()
{
    // Turning autoSize off keeps the last size, and turning it on changes nothing until the next
    // call of this method.
    if (autoSize)
        setPixSize(getNaturalButtonWidth(), getFont()->getHeightPix());
}

int MenuButton::getNaturalButtonWidth() const
{
    // The mark is counted whether or not the entry is checked, so checking it doesn't change the
    // width. If caption and mark measure 70 together, the result is 90.
    return getFont()->getStringWidth(text + checkMark) + 2 * padding;
}

void MenuButton::setUpBackColour(float r, float g, float b, float a)
{
    // The colour setters store only the colour; draw applies the window's opacity on top of its
    // alpha.
    looks[stateUp].back = Colour(r, g, b, a);
}

void MenuButton::setUpEdgeColour(float r, float g, float b, float a)
{
    looks[stateUp].edge = Colour(r, g, b, a);
}

void MenuButton::setUpTextColour(float r, float g, float b, float a)
{
    looks[stateUp].text = Colour(r, g, b, a);
}

void MenuButton::setDownBackColour(float r, float g, float b, float a)
{
    looks[stateDown].back = Colour(r, g, b, a);
}

void MenuButton::setDownEdgeColour(float r, float g, float b, float a)
{
    looks[stateDown].edge = Colour(r, g, b, a);
}

void MenuButton::setDownTextColour(float r, float g, float b, float a)
{
    looks[stateDown].text = Colour(r, g, b, a);
}

void MenuButton::setOverBackColour(float r, float g, float b, float a)
{
    looks[stateOver].back = Colour(r, g, b, a);
}

void MenuButton::setOverEdgeColour(float r, float g, float b, float a)
{
    looks[stateOver].edge = Colour(r, g, b, a);
}

void MenuButton::setOverTextColour(float r, float g, float b, float a)
{
    looks[stateOver].text = Colour(r, g, b, a);
}

void MenuButton::setDisabledBackColour(float r, float g, float b, float a)
{
    looks[stateDisabled].back = Colour(r, g, b, a);
}

void MenuButton::setDisabledEdgeColour(float r, float g, float b, float a)
{
    looks[stateDisabled].edge = Colour(r, g, b, a);
}

void MenuButton::setDisabledTextColour(float r, float g, float b, float a)
{
    looks[stateDisabled].text = Colour(r, g, b, a);
}

void MenuButton::draw()
{
    const Look& look = looks.of(*this);
    const ClipRect area = screenRect(*this);
    fillRect(area, faded(look.back, getOpacity()));
    const Colour edge = faded(look.edge, getOpacity());
    drawRectEdge(area, edge);
    // A second outline, one pixel inside the first, thickens the edge.
    drawRectEdge({area.left + 1, area.top + 1, area.right - 1, area.bottom - 1}, edge);

    Font& font = *getFont();
    setColour(font, faded(look.text, getOpacity()));
    // Centring measures the caption without the mark, so the caption doesn't move when it is
    // checked. A caption of 60 in a width of 100 starts 20 from the left; a left-aligned one
    // starts at 10.
    const int x =
        area.left + (leftAlign ? padding : (getPixWidth() - font.getStringWidth(text)) / 2);
    const int y = area.top + (getPixHeight() - font.getHeightPix()) / 2;
    // The mark ends where the caption begins.
    if (checked)
        font.drawStringFromRight(checkMark, x, y);
    font.drawStringFromLeft(text, x, y);
    Button::draw();
}

}
