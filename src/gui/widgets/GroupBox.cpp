/*
 * Draws a thin edge around a panel and keeps the inner window that holds its children sized to
 * fit.
 */
#include "gui/widgets/GroupBox.h"

namespace BGUI {

GroupBox::GroupBox()
{
    // The base version is named because this class's own addWindow would add content to itself.
    Window::addWindow(&content);
}

void GroupBox::updateSelf()
{
    Window::updateSelf();
    content.setPixSize(getPixWidth() - 2, getPixHeight() - 2);
    content.setPixAlPos(1, 1);
}

void GroupBox::draw()
{
    const ClipRect area = screenRect(*this);
    drawRectEdge({area.left, area.top, area.right - 1, area.bottom - 1},
                 Colour(0.3f, 0.4f, 0.5f, getOpacity()));
    Window::draw();
}

}
