/*
 * Shows a fixed message, and on OK slides and fades itself out while the options screen goes back
 * to the one before.
 */
#include "screens/options/DisplayConfirmWindow.h"

#include "gui/HandOver.h"
#include "gui/ScreenNames.h"
#include "screens/options/OptionsWindow.h"

using namespace BGUI;

DisplayConfirmWindow::DisplayConfirmWindow()
    : Dialog(ScreenName::displayConfirmWindow, 250, 240, shade)
{
    addText("Display changes will not take effect until you restart the game.", Placement::top(20),
            200, 110);
    addButton("ok", Placement::bottomRight(20, 20), 100, [this] { okAction(); });
}

void DisplayConfirmWindow::okAction()
{
    startTransition(*this, Transition::opacityOut, 0.5, Transition::slideOut);
    setAlwaysActive(false);
    // The screen is looked up by name; if none is found, only this dialog goes away.
    if (auto* options = findScreen<OptionsWindow>(ScreenName::optionsWindow))
        options->transitionOptionsToPrevious();
}
