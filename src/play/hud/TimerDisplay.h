#pragma once

#include "gui/widgets/Graphic.h"
#include "play/SplitScreen.h"
#include "play/hud/HudText.h"

// Shows the time of a level in minutes and seconds.
class TimerDisplay : public BGUI::Graphic {
public:
    TimerDisplay();

    void setTimeCountUp(double seconds); // shows the whole seconds that have passed
    void setTimeLeft(double seconds);    // rounds up, so that 0:00 means the end

    // On a split screen it stands below the level status, whose height the victory type decides.
    void setLayout(const SplitScreen& newSplit, int newVictoryType);
    void setPosition(bool isPauseButtonShown); // makes room for that button

private:
    void show(int seconds);
    void setPosAndAlign();

    HudText time;
    int shownSeconds = -1;
    SplitScreen split;
    int victoryType = 0;
    bool besidePauseButton = false;
};
