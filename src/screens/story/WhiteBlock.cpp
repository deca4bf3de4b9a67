/*
 * Fills the shifted rectangle with white at 0.6 of the page's opacity, unless it is marked as
 * non-English and the language is English.
 */
#include "screens/story/WhiteBlock.h"

#include "core/text/Languages.h"
#include "gui/widgets/WidgetDrawing.h"

void WhiteBlock::draw(int offsetX, int offsetY, double opacity) const
{
    if (!isOnlyNonEnglish || BGUI::Languages::instance().isNonEnglish())
        BGUI::fillRect(BGUI::moved(area, offsetX, offsetY), BGUI::grey(1, opacity * 0.6));
}
