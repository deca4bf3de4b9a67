/*
 * Builds a notice of fixed size with one text and one button, whose callback captures the dialog
 * and hands over from it to the victory window.
 */
#include "screens/story/UnlockedBonusWindow.h"

#include "gui/HandOver.h"
#include "gui/ScreenNames.h"

using namespace BGUI;

UnlockedBonusWindow::UnlockedBonusWindow()
    : Dialog(ScreenName::unlockedBonusWindow, 420, 220, blackedOut)
{
    addText(localText("bonuslevelsunlocked"), Placement::top(16), 370, 96);
    addButton("ok", Placement::bottom(26), 180, [this] { okAction(); });
}

void UnlockedBonusWindow::okAction()
{
    handOver(*this, ScreenName::victoryWindow,
             {.in = Transition::opacityIn, .secondIn = Transition::slideIn, .seconds = 0.5});
}
