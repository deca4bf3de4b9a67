/*
 * Draws a profile name centred over a background and frame chosen by the button's state, all faded
 * with its opacity.
 */
#include "screens/profiles/PlayerNameButton.h"

#include "graphics/text/Font.h"
#include "gui/widgets/WidgetDrawing.h"

using namespace BGUI;

void PlayerNameButton::draw()
{
    const ClipRect area = screenRect(*this);
    if (getState() == stateDown)
        fillRect(area, grey(1, getOpacity()));
    if (getState() == stateDown || getState() == stateOver) {
        const Colour edge = faded(Colour(0, 0, 0.3f, 1), getOpacity());
        drawRectEdge(area, edge);
        // A second edge one pixel further in makes the frame two pixels thick.
        drawRectEdge({area.left + 1, area.top + 1, area.right - 1, area.bottom - 1}, edge);
    }

    Font& font = *getFont();
    font.setColour(0, 0, 0, isEnabled() ? getOpacity() : getOpacity() * 0.5);
    // A name 100 wide in a button of 300 starts (300 - 100) / 2 = 100 from the left.
    font.drawStringFromLeft(text, area.left + (getPixWidth() - font.getStringWidth(text)) / 2,
                            area.top + (getPixHeight() - font.getHeightPix()) / 2);
    Button::draw();
}
