/*
 * Offers two buttons whose actions record the answer in flags.
 */
#include "screens/options/NotTabletConfirmWindow.h"

#include "gui/scrolling/TextBox.h"

using BGUI::Placement;

NotTabletConfirmWindow::NotTabletConfirmWindow() : Dialog("confirmwindow", 480, 400)
{
    setAlwaysOnTop(true);
    addText(BGUI::localText("nottabletclicktogo"), Placement::top(16), 440, 180)
        .setVerticalSpacing(2);
    // Each flag is set to the opposite of the other: after mouse, pressing tablet leaves
    // tabletPressed false.
    addButton("nottablettablet", Placement::bottom(120), 420,
              [this] { tabletPressed = !mousePressed; });
    addButton("nottabletmouse", Placement::bottom(26), 420,
              [this] { mousePressed = !tabletPressed; });
}
