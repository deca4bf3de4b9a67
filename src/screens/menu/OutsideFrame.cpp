/*
 * Builds a centred decorative window slightly larger than the screen and attaches it by plain
 * pointer, while the caller receives the ownership.
 */
#include "screens/menu/OutsideFrame.h"

using BGUI::FancyWindow;
using BGUI::Window;

std::unique_ptr<FancyWindow> addOutsideFrame(Window& screen)
{
    // An 800 by 600 screen gets an 832 by 632 frame, 16 pixels per side.
    constexpr int frameWidth = 32; // of both sides together

    auto frame = std::make_unique<FancyWindow>(FancyWindow::big, false, "");
    frame->setPixSize(screen.getPixWidth() + frameWidth, screen.getPixHeight() + frameWidth);
    frame->setAlign(Window::alignCentre, Window::alignCentre);
    frame->setNeverContains(true);
    frame->setFillBackground(false);
    frame->setMainMenuOutside(true);
    frame->setDrawInNormalHierarchy(false);
    screen.addWindow(frame.get());
    return frame;
}
