/*
 * Offers two buttons and keeps the answer together with the time the dialog has been shown; both
 * start afresh whenever it becomes visible.
 */
#include "play/dialogs/SwitchToTabletWindow.h"

#include "core/time/Timer.h"
#include "gui/scrolling/TextBox.h"

using BGUI::Placement;

SwitchToTabletWindow::SwitchToTabletWindow() : Dialog("switchtotabletwindow", 480, 400)
{
    setAlwaysOnTop(true);
    addButton("nottablettablet", Placement::bottom(120), 420, [this] { choose(Answer::tablet); });
    addButton("nottabletmouse", Placement::bottom(26), 420, [this] { choose(Answer::mouse); });
    addText(BGUI::localText("usingtabletswitch"), Placement::top(16), 440, 180)
        .setVerticalSpacing(2);
}

void SwitchToTabletWindow::messageBecomeVisible()
{
    // Without this, the answer from the last showing would block a new one in choose.
    answer = Answer::none;
    shownTime = 0;
}

void SwitchToTabletWindow::updateSelf()
{
    Dialog::updateSelf();
    shownTime += BGUI::Timer::dt;
}

// The dialog appears in the middle of play, so an early tap was meant for the game.
void SwitchToTabletWindow::choose(Answer chosen)
{
    constexpr double earliestAnswer = 0.75;

    // A tap after 0.5 s is ignored, one after 0.8 s counts, and later taps cannot change it.
    if (shownTime > earliestAnswer && answer == Answer::none)
        answer = chosen;
}
