/*
 * Puts its child windows into an inner pane that moves with the scrolled offset, while the base
 * class supplies the bars.
 */
#pragma once

#include "gui/scrolling/Scrollable.h"
#include "gui/scrolling/ScrollableContent.h"

namespace BGUI {

// A scrollable window whose content is other windows.
class ScrollableWindow : public Scrollable {
public:
    ScrollableWindow();

    // The bars' buttons are added through Window::addWindow instead, so they don't scroll.
    void addWindow(Window* child) override { contentPane.addWindow(child); }
    void removeWindow(Window* child) override { contentPane.removeWindow(child); }
    void setContentWidth(int pixels) override;
    void setContentHeight(int pixels) override;
    void updateSelf() override;
    void drawBetweenWindowAndTransition() override;

private:
    ScrollableContent contentPane;
};

}
