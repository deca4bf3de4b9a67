/*
 * Loads the caller's tag with this part's text and its tag position plus the page's offset, then
 * draws it, so one tag can serve many parts in turn.
 */
#include "screens/story/ComicMouseOver.h"

#include "gui/widgets/WidgetDrawing.h"
#include "profile/DeveloperSwitches.h"
#include "screens/story/MouseOverTag.h"

void ComicMouseOver::draw(int offsetX, int offsetY, MouseOverTag& tag, double opacity) const
{
    tag.setText(text);
    tag.setDesiredScreenPos(BGUI::Vector2d(offsetX + tagX, offsetY + tagY));
    tag.draw(opacity);
    if (developerSwitches.showCollisionInfo)
        BGUI::drawRectEdge(BGUI::moved(area, offsetX, offsetY), BGUI::Colour(1, 0, 0, 1));
}
