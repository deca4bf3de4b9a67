/*
 * Looks up the text and creates the font once, when the object is made, so that `draw` only has to
 * set the colour and place the line near the bottom of the display.
 */
#include "screens/menu/InitialLoadingGraphic.h"

#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/widgets/Dialog.h"
#include "profile/Options.h"

InitialLoadingGraphic::InitialLoadingGraphic()
    : text(BGUI::localText("startgameloading")),
      font(BGUI::Fonts::createTitleFont())
{}

InitialLoadingGraphic::~InitialLoadingGraphic() = default;

void InitialLoadingGraphic::draw(double red, double green, double blue)
{
    const Options& options = Options::instance();
    const int middle = options.getWidth() / 2;
    font->setColour(red, green, blue, 1);
    // Both side limits are the middle, which centres the text there whatever its width.
    font->drawStringCentered(text, middle, middle, options.getHeight() - 80);
}
