/*
 * The constructor fixes the text's font, size and spacing; each draw only sets the opacity and
 * adds the page's offset, and leaves out text marked as non-English while the language is English.
 */
#include "screens/story/ComicText.h"

#include "core/text/Languages.h"
#include "graphics/text/Fonts.h"
#include "gui/widgets/WidgetDrawing.h"
#include "profile/DeveloperSwitches.h"

using namespace BGUI;

ComicText::ComicText(const std::string& text, const ClipRect& area, bool isOnlyNonEnglish)
    : area(area),
      isOnlyNonEnglish(isOnlyNonEnglish)
{
    constexpr int centred = 1;

    block.setText(text);
    block.setFont(Fonts::instance().getFont(FontSlot::comic));
    block.setHAlign(centred);
    block.setVAlign(centred);
    block.setWidth(area.right - area.left);
    block.setHeight(area.bottom - area.top);
    // Read once here: a later change of language affects whether the text is drawn, but not its
    // line spacing.
    block.setVerticalSpacing(Languages::instance().isNonEnglish() ? 0 : 2);
}

void ComicText::draw(int offsetX, int offsetY, double opacity)
{
    if (!isOnlyNonEnglish || Languages::instance().isNonEnglish()) {
        block.setOpacity(static_cast<float>(opacity));
        block.draw(offsetX + area.left, offsetY + area.top);
    }
    if (developerSwitches.showCollisionInfo)
        drawRectEdge(moved(area, offsetX, offsetY), Colour(1, 0.4f, 0, 1));
}
