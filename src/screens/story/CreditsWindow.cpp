/*
 * Joins all the credit lines into one text block when it is built, and then moves that block up at
 * a fixed speed in each update. Every activation starts it again from below the screen. The run
 * ends when the text has passed the top or the skip button is pressed, and both ways go through
 * setTransitionOut, which changes the music and picks the next window.
 */
#include "screens/story/CreditsWindow.h"

#include "audio/NewMusicSystem.h"
#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/widgets/Dialog.h"
#include "profile/Options.h"
#include "screens/options/OptionsWindow.h"

using namespace BGUI;

namespace {

constexpr int numLines = 54;
constexpr int columnWidth = 800;
constexpr double pixelsPerSecond = 50;

}

CreditsWindow::CreditsWindow()
{
    setName(ScreenName::creditsWindow);
    setPixSize(Options::instance().getWidth(), Options::instance().getHeight());
    setAlign(alignCentre, alignCentre);

    Placement::bottomRight(Manager::getInGameSafeRight(), Manager::getInGameSafeBottom())
        .apply(skipButton);
    skipButton.setName("skipcredits");
    skipButton.setText(localText("skipcredits"));
    skipButton.setPixWidth(240);
    skipButton.setListener(this);
    addWindow(&skipButton);

    std::string text;
    for (int line = 1; line <= numLines; ++line)
        text += localText("credits" + std::to_string(line)) + "\n";
    credits.setText(text);
    credits.setFont(getFont());
    credits.setWidth(columnWidth);
    credits.setHeight(10000);
    credits.setHAlign(1);
    credits.setColor(1, 1, 1, 1);
    credits.recalc();
}

void CreditsWindow::messageActivate()
{
    ending = false;
    scrollY = Manager::getHeight();
}

void CreditsWindow::updateSelf()
{
    Manager::instance().setFillBack();
    Window::updateSelf();

    scrollY -= pixelsPerSecond * Timer::dt;
    // Text 1500 pixels high on a screen of 700 travels 2200 pixels, which takes 44 seconds. The
    // ending flag keeps the hand-over from being started again by updates that still arrive while
    // the window leaves.
    if (!ending && scrollY < -credits.getTextHeight()) {
        // Only a full run records this, as the skip button goes straight to setTransitionOut.
        Options::instance().setPlayedCredits(true);
        setTransitionOut();
    }
}

void CreditsWindow::draw()
{
    credits.draw(getPixWidth() / 2 - columnWidth / 2, roundToInt(scrollY + getTop()));
    Window::draw();
}

bool CreditsWindow::showUnlockedBonus()
{
    if (Options::instance().getShownUnlockedBonus())
        return false;
    // Saved at once, so that the notice is not due again after a restart. A second call returns
    // false, so a caller that needs the answer twice has to keep it.
    Options::instance().setShownUnlockedBonus();
    saveSettings();
    return true;
}

void CreditsWindow::setTransitionOut()
{
    NewMusicSystem::instance().playSong(NewMusicSystem::menuSong);
    ending = true;

    handOver(*this,
             showUnlockedBonus() ? ScreenName::unlockedBonusWindow : ScreenName::victoryWindow,
             {.in = Transition::opacityIn,
              .secondIn = Transition::slideIn,
              .seconds = 1,
              .inSeconds = 0.5});
}
