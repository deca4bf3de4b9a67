/*
 * Turns two buttons and the game pad into one of two answers that the owner polls. Each handler
 * sets its own flag only while the other is clear, so both are never true at once.
 */
#include "screens/levels/LevelSelectContinueWindow.h"

#include "gui/scrolling/TextBox.h"
#include "platform/IOSGameController.h"
#include "profile/LevelDefinitions.h"

using namespace BGUI;

LevelSelectContinueWindow::LevelSelectContinueWindow()
    : Dialog("levelselectcontinuewindow", 440, 220)
{
    setAlwaysOnTop(true);
    question = &addText(localText("continuelevel"), Placement::top(16), 400, 96);
    addButton("restart", Placement::bottomLeft(20, 20), 198,
              [this] { restartPressed = !continuePressed; });
    addButton("continue", Placement::bottomRight(20, 20), 198,
              [this] { continuePressed = !restartPressed; });
}

void LevelSelectContinueWindow::setLevel(const LevelKey& level)
{
    question->setText(localText("continuelevel", LevelDefinitions::getLevelDisplayName(level)));
}

void LevelSelectContinueWindow::updateSelf()
{
    Dialog::updateSelf();
    // A face button of the pad means continue, and it cannot overturn an earlier restart.
    if (IOSGameController::instance().isFaceButtonJustPressed())
        continuePressed = !restartPressed;
}
