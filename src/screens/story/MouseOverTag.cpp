/*
 * Draws a framed line of text at a wanted point and pushes the whole frame back onto the screen
 * where it would stick out. The setters only store values. computePairs works out the rectangles
 * afresh from text, position and screen size, both for drawing and for getFrameArea, so the two
 * agree as long as nothing is set in between. A world position is converted at that moment too, so
 * the tag follows the play window's view. Nothing is drawn before setVisible(true).
 */
#include "screens/story/MouseOverTag.h"

#include "core/math/Numbers.h"
#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/Manager.h"
#include "gui/Window.h"
#include "gui/widgets/WidgetDrawing.h"

#include <algorithm>

using namespace BGUI;

namespace {

constexpr int leastInnerWidth = 50;
constexpr int innerHeight = 20;
constexpr Insets margins = {.left = 3, .top = 1, .right = 4, .bottom = 1};
constexpr Insets cornerInsets = {.left = 7, .top = 6, .right = 5, .bottom = 5}; // into the margins

Font& tagFont()
{
    return *Fonts::instance().getFont(FontSlot::smaller);
}

// How far a span has to move to lie between 0 and the limit.
int shiftInto(int start, int end, int limit)
{
    // With a limit of 100, a span from -5 to 40 gives 5, one from 90 to 110 gives -10, and one
    // already inside gives 0. A span longer than the limit still sticks out after the shift.
    return std::max(-start, 0) - std::max(end - limit, 0);
}

}

MouseOverTag::MouseOverTag()
    : frame{CellImage("gui_groupbox_topleft"),     CellImage("gui_groupbox_topright"),
            CellImage("gui_groupbox_bottomright"), CellImage("gui_groupbox_bottomleft"),
            CellImage("gui_groupbox_top"),         CellImage("gui_groupbox_right"),
            CellImage("gui_groupbox_bottom"),      CellImage("gui_groupbox_left")}
{}

void MouseOverTag::setDesiredScreenPos(const Vector2d& pos)
{
    desiredPos = pos;
    isOnScreenPos = true;
}

void MouseOverTag::setDesiredWorldPos(const Vector2d& pos)
{
    desiredPos = pos;
    isOnScreenPos = false;
}

Vector2d MouseOverTag::getAnchor() const
{
    const Window* play = Manager::instance().getGameWindow();
    // Without a play window there is nothing to convert with, and a world position is used as it
    // is.
    if (isOnScreenPos || !play)
        return desiredPos;
    return Vector2d(play->spriteToScreenX(desiredPos.x), play->spriteToScreenY(desiredPos.y));
}

int MouseOverTag::getWidth() const
{
    return std::max(leastInnerWidth, tagFont().getStringWidth(text)) + margins.left + margins.right;
}

int MouseOverTag::getHeight() const
{
    return innerHeight + margins.top + margins.bottom;
}

MouseOverTag::EdgePairs MouseOverTag::computePairs() const
{
    const Vector2d anchor = getAnchor();
    const int innerWidth = getWidth() - margins.left - margins.right;
    // An empty tag at (200, 100) has left = 200 - 25 - 3 = 172 and bottom = 100 - 5 + 2 = 97. Its
    // inner edge then runs from 179 to 224 across and from 81 to 92 down.
    const int left = roundToInt(anchor.x) - innerWidth / 2 - margins.left;
    const int bottom = roundToInt(anchor.y) - cornerInsets.bottom + 2 * margins.bottom;
    const ClipRect inner = {left + cornerInsets.left, bottom - getHeight() + cornerInsets.top,
                            left + getWidth() - cornerInsets.right, bottom - cornerInsets.bottom};
    // The frame is as thick as its top left and bottom right corner images, so changing those
    // images also changes the outer size.
    const ClipRect outer = {
        inner.left - frame.topLeft.getWidth(), inner.top - frame.topLeft.getHeight(),
        inner.right + frame.bottomRight.getWidth(), inner.bottom + frame.bottomRight.getHeight()};

    // The outer edge decides the shift, and both rectangles get the same one, so the frame keeps
    // its shape.
    const int x = shiftInto(outer.left, outer.right, Manager::getWidth());
    const int y = shiftInto(outer.top, outer.bottom, Manager::getHeight());
    return {moved(outer, x, y), moved(inner, x, y)};
}

void MouseOverTag::draw(double opacity)
{
    static const Colour backColour(0.912f, 0.882f, 0.769f, 1);

    if (!visible)
        return;

    const auto [area, inner] = computePairs();
    // The multiplier applies to the frame and its filling only. The text below takes the plain
    // opacity, and so stands out from a fainter back.
    const Colour colour = faded(tint, backOpacityMult * opacity);
    frame.draw(area, {}, colour);
    fillRect(inner, backColour * colour);

    Font& font = tagFont();
    font.setColour(0, 0, 0, opacity);
    font.drawStringCentered(text, area.left, area.right,
                            (area.top + area.bottom - font.getHeightPix()) / 2);
}
