/*
 * A yes fades the menu and this window together and sets a flag. The game exits only when an out
 * transition of this window ends with that flag set, so closing it with a no leaves the game
 * running.
 */
#include "screens/menu/ConfirmExitWindow.h"

#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"

using namespace BGUI;

ConfirmExitWindow::ConfirmExitWindow() : Dialog(ScreenName::confirmExitWindow, 420, 220)
{
    addText(localText("confirmexit"), Placement::top(16), 370, 96);
    addButton("yes", Placement::bottomLeft(26, 26), 180, [this] { yesAction(); });
    addButton("no", Placement::bottomRight(26, 26), 180, [this] { noAction(); });
}

void ConfirmExitWindow::yesAction()
{
    // Without a menu the window still fades alone, and the exit still follows.
    if (Window* menu = findScreen(ScreenName::mainMenu)) {
        startTransition(*menu, Transition::opacityOut, 0.5);
        menu->setAlwaysActive(false);
    }
    startTransition(*this, Transition::colourOut, 0.5);
    setAlwaysActive(false);
    exiting = true;
}

void ConfirmExitWindow::noAction()
{
    handOver(*this, ScreenName::mainMenu, HandOver::closing(0.3));
}

void ConfirmExitWindow::transitionFinished(bool isIn)
{
    if (!isIn && exiting)
        Manager::instance().exit();
}
