/*
 * Draws the caption in white, one font height above the button's top edge, over a black copy one
 * pixel further right and down that serves as its shadow.
 */
#include "screens/levels/GraphicButtonHoverText.h"

#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"

void GraphicButtonHoverText::draw()
{
    GraphicButton::draw();
    if (getState() != stateDown && getState() != stateOver)
        return;

    BGUI::Font& font = *BGUI::Fonts::instance().getFont(BGUI::FontSlot::normal);
    const int top = getTop() - font.getHeightPix();
    font.setColour(0, 0, 0, 1);
    font.drawStringCentered(hoverText, getLeft() + 1, getRight() + 1, top + 1);
    font.setColour(1, 1, 1, 1);
    font.drawStringCentered(hoverText, getLeft(), getRight(), top);
}
