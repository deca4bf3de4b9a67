/*
 * Shows either an animated text or a fixed message above a single button. The owner calls
 * `initVars` before each exchange, may replace the texts when something happens, and polls the
 * button's flag. That flag stays set until the next `initVars`; changing the texts doesn't clear
 * it.
 */
#include "online/scores/ConnectHighScoreWindow.h"

#include "core/time/Timer.h"
#include "gui/Manager.h"
#include "gui/buttons/TextButton.h"
#include "gui/scrolling/TextBox.h"

using namespace BGUI;

ConnectHighScoreWindow::ConnectHighScoreWindow() : Dialog("connecthighscorewindow", 350, 220)
{
    // Aligned left, so that the words stand still while the dots change.
    message = &addText({}, Placement::top(16), 300, 96);
    message->setTextAlign(alignLeft, alignCentre);
    button = &addButton("cancel", Placement::bottom(24), 200, [this] { buttonWasReleased = true; });
    // This writes to the message and the button, so both have to exist by now.
    initVars();
}

void ConnectHighScoreWindow::initVars()
{
    buttonWasReleased = false;
    setConnectingToServerAnim();
    showAnimationStep();
    setButtonText(localText("cancel"));
}

void ConnectHighScoreWindow::setConnectingToServerAnim()
{
    // The visible text stays until the next step. Unless `showAnimationStep` is called as well,
    // the first text to appear is that of step 1.
    animating = true;
    animationStep = 0;
    stepTime = 0;
}

void ConnectHighScoreWindow::setProgressLabel(const std::string& text)
{
    animating = false;
    message->setText(text);
}

void ConnectHighScoreWindow::setButtonText(const std::string& text)
{
    button->setText(text);
}

void ConnectHighScoreWindow::showAnimationStep()
{
    // Steps count from 0 but the texts from 1: steps 0, 1 and 2 show "contactingserver1" to
    // "contactingserver3".
    message->setText(localText("contactingserver" + std::to_string(animationStep + 1)));
}

void ConnectHighScoreWindow::updateSelf()
{
    constexpr double secondsPerStep = 0.3;
    constexpr int numSteps = 3;

    Manager::instance().setFillBack(0, 0, 0);
    stepTime += Timer::dt;
    if (animating && stepTime > secondsPerStep) {
        // Starting again from zero drops the excess, so a long frame advances the dots by one step
        // and not by several.
        stepTime = 0;
        animationStep = (animationStep + 1) % numSteps;
        showAnimationStep();
    }
    Dialog::updateSelf();
}
