/*
 * Turns seconds into the text of a clock and puts the clock in its place on the screen. Both time
 * setters go through show. Both layout setters store their values and work the position out afresh
 * from everything stored, so they may come in either order.
 */
#include "play/hud/TimerDisplay.h"

#include "core/math/Numbers.h"
#include "core/text/Text.h"
#include "graphics/images/ImageMaps.h"
#include "gui/Manager.h"
#include "world/MultiLevel.h"

using BGUI::Manager;

TimerDisplay::TimerDisplay()
{
    setName("timerdisplay");
    setCellPair(BGUI::ImageMaps::instance().getPair("timer"));
    time.setPixSize(90, 37);
    addWindow(&time);
    show(0);
    setPosAndAlign();
}

void TimerDisplay::setTimeCountUp(double seconds)
{
    show(BGUI::truncateToInt(seconds));
}

void TimerDisplay::setTimeLeft(double seconds)
{
    // With 0.2 seconds left the clock still reads 0:01.
    show(BGUI::roundUpToInt(seconds));
}

void TimerDisplay::show(int seconds)
{
    // The time may be passed in every update, as the text is set only when the whole second
    // changes. The initial -1 lets the constructor's show(0) through.
    if (std::exchange(shownSeconds, seconds) != seconds)
        time.label.setText(BGUI::timeSecondsToSecondDisplay(seconds));
}

void TimerDisplay::setLayout(const SplitScreen& newSplit, int newVictoryType)
{
    split = newSplit;
    victoryType = newVictoryType;
    setPosAndAlign();
}

void TimerDisplay::setPosition(bool isPauseButtonShown)
{
    besidePauseButton = isPauseButtonShown;
    setPosAndAlign();
}

void TimerDisplay::setPosAndAlign()
{
    if (split.isSideBySide()) {
        // With an inset of 0 the clock comes to 40 for specials (0 + 4 + 36) and to 50 otherwise.
        const int statusTop = std::max(Manager::getSafeAreaInsetTopRender(), 0) + 4;
        setAlign(alignCentre, alignTop);
        setPixAlPos(0, statusTop + (victoryType == MultiLevel::specials ? 36 : 46));
        return;
    }
    setAlign(alignRight, split.isSplit() ? alignCentre : alignTop);
    setPixAlPos(Manager::getInGameSafeRight() + (besidePauseButton ? 38 : 0),
                Manager::getInGameSafeTop());
}
