/*
 * Places the button within the safe area and turns raw touches into a tap that stays set until it
 * is forgotten or a finger is lifted elsewhere.
 */
#include "play/controls/PauseButton.h"

#include "core/time/Timer.h"
#include "gui/Manager.h"

using BGUI::DEvent;

PauseButton::PauseButton()
{
    setName("pausebutton");
    setGraphic("guipause", "guipause", "guipause", "guipause");
    setDownColor(0.8, 0.8, 0.8, 1);
    setAlign(alignRight, alignTop);
    setPixAlPos(BGUI::Manager::getInGameSafeRight(), BGUI::Manager::getInGameSafeTop());
    setContainCircle(18, 18, 100);
    setVisible(false);
}

bool PauseButton::takeTouch(const DEvent& event)
{
    const bool isInside = contains(static_cast<int>(event.touchX), static_cast<int>(event.touchY));
    if (event.touchPhase == DEvent::touchBegan && isInside) {
        pressed = true;
        pressTime = 0;
    } else if (event.touchPhase == DEvent::touchEnded) {
        // A tap not yet read outlives another lift on the button, but a lift outside, by whichever
        // finger, clears it.
        tapped = isInside && (tapped || pressed);
        pressed = false;
    }
    return isInside && event.touchPhase != DEvent::touchMoved;
}

void PauseButton::advanceTap()
{
    constexpr double longestTap = 0.4;

    // A press held for longer than the limit no longer counts when it is lifted.
    pressTime += BGUI::Timer::dt;
    if (pressTime > longestTap)
        pressed = false;
}
