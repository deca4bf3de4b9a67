/*
 * Draws the localized loading text in yellow over a dark shadow.
 */
#include "screens/profiles/LoadingDisplay.h"

#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/widgets/Dialog.h"
#include "gui/widgets/WidgetDrawing.h"

void LoadingDisplay::drawLoadingMessage()
{
    BGUI::Font& font = *BGUI::Fonts::instance().getFont(BGUI::FontSlot::title);
    const std::string text = BGUI::localText("ingameloading");
    // The shadow goes first, 2 pixels right and down, so that the yellow text covers it.
    font.setColour(0.2, 0.2, 0, 1);
    font.drawStringFromLeft(text, 22, 22);
    BGUI::setColour(font, BGUI::Colour("ffeb00"));
    font.drawStringFromLeft(text, 20, 20);
}
