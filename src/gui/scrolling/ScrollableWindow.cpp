#include "gui/scrolling/ScrollableWindow.h"

#include "gui/ScreenClip.h"

namespace BGUI {

ScrollableWindow::ScrollableWindow()
{
    contentPane.setDrawInNormalHierarchy(false);
    Window::addWindow(&contentPane);
    moveChildToBottom(&contentPane); // so that the bars' buttons get the pointer first
}

void ScrollableWindow::setContentWidth(int pixels)
{
    Scrollable::setContentWidth(pixels);
    contentPane.setPixWidth(pixels);
}

void ScrollableWindow::setContentHeight(int pixels)
{
    Scrollable::setContentHeight(pixels);
    contentPane.setPixHeight(pixels);
}

// What lies under the bars can't be hit.
void ScrollableWindow::updateSelf()
{
    Scrollable::updateSelf();
    contentPane.setContent(getContentX(), getContentY());
    contentPane.setContainRect(0, 0, getViewWidth(), getViewHeight());
}

void ScrollableWindow::drawBetweenWindowAndTransition()
{
    const ScreenClip clip(getViewArea());
    contentPane.draw();
}

}
