/*
 * Advances play by one frame. updateSelf first deals with the tablet prompt and automatic pauses,
 * then either runs updatePlay or, while something interrupts, only keeps the on-screen controls up
 * to date. updatePlay moves clocks, level, engine, scripts and particles in a fixed order, all
 * working on the shared `run` state, and then settles the outcome and the cameras. The rest are
 * its steps: clocks, displays, the pause button and the reminder to boost.
 */
#include "play/GameWindow.h"

#include "ai/player/ControllerZodiDed.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "graphics/Shapes.h"
#include "gui/Manager.h"
#include "play/PlayerStarts.h"
#include "play/controls/Steering.h"
#include "profile/Achievements.h"
#include "profile/MidLevelProgress.h"
#include "profile/Options.h"
#include "scripting/ScriptManager.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"
#include "world/elements/ElementGooStart.h"

#include <algorithm>

using BGUI::Manager;
using BGUI::Timer;

namespace {

// The creature of the first sub-level's start, which decides how a size becomes a length.
int getCurrentLevelPlayerType(const MultiLevel& levels)
{
    constexpr int goldfish = 2;

    const ElementGooStart* start = getPlayerStart(*levels.getLevel(0), 0, 1);
    // Without such a start, sizes are converted as for type 2.
    return start ? start->getEntityTypeIndex() : goldfish;
}

}

void GameWindow::updateSelf()
{
    Window::updateSelf();
    // Done even when hidden or without a level, so that shapes of earlier frames do not pile up.
    BGUI::Shapes::instance().clearDelayDraws();
    if (!isVisible() || !multiLevel)
        return;

    if (Manager::fillMagentaBackground) {
        const BGUI::Colour& colour = getLevel()->averageBackgroundColour;
        Manager::instance().setFillBack(colour.r, colour.g, colour.b);
    }
    pauseButton.advanceTap();
    updateTabletPrompt();

    // An existing pause, a tip or an ended level is left alone, so the pause window is not
    // requested again in every frame. The return skips play for this frame even if the request is
    // refused.
    if (!paused && !tipVisible && !isOver() && mustPauseByItself()) {
        setPauseTransition();
        return;
    }
    if (!isInterrupted())
        checkBoostRequiredTip();

    // Asked again because the boost tip may just have opened, and play must then stand still in
    // this same frame.
    if (!isInterrupted()) {
        updatePlay();
    } else if (Steering::byOnScreenJoystick()) {
        virtualJoystick.updatePaused();
        virtualBoost.updatePaused();
    }
    // Outside the branches above, so it also runs while a won level is paused.
    if (isWon())
        levelStatus.setCompleteLevel();
}

void GameWindow::updateTabletPrompt()
{
    SwitchToTabletWindow& prompt = switchToTabletWindow;
    if (!prompt.isVisible() || !(prompt.isTabletPressed() || prompt.isMousePressed()))
        return;

    // Either button closes the prompt and captures the mouse again, but only the tablet button
    // changes the control method.
    if (prompt.isTabletPressed())
        Options::instance().setControlMethod(Options::touch);
    prompt.setVisible(false);
    Steering::captureMouse();
}

bool GameWindow::isInterrupted() const
{
    return paused || tipVisible || switchToTabletWindow.isVisible();
}

bool GameWindow::mustPauseByItself() const
{
    // The open tablet prompt holds back the pause for an inactive application, but not the one for
    // the overlay. Without an achievement service there is no overlay to check.
    return (!switchToTabletWindow.isVisible() && !Manager::isApplicationActive()) ||
           (Achievements::service && Achievements::service->getOverlayActive());
}

// The order is behaviour: the engine refills the warnings, the arrows look at what it has moved, a
// victory is found before a failure, and the cameras come last.
void GameWindow::updatePlay()
{
    Manager::instance().notifyGameWasUpdated();
    advanceClocks();
    move.updateOldGooUpdaters(*multiLevel, players);
    MidLevelProgress::instance().update();
    players.makeSureTwoPlayersBigAsSingle();
    updatePauseButtonVisibility();
    // The controls are read before the engine runs, so that steering acts on this frame's touches.
    if (Steering::byOnScreenJoystick()) {
        virtualJoystick.update();
        virtualBoost.update();
    }

    multiLevel->update();
    gooEatWarnings.clear();
    getLevel()->getElementEngine()->update(cameras.all());
    move.growInLeap(*multiLevel, players, cameras);
    players.updateHelperArrows();
    checkTriggers();
    // Adds up while at least one player is dead. Nothing here sets it back when all are alive.
    if (players.isAnyDead())
        run.deadTime += Timer::dt;
    updateDisplays();

    activeScripts.update();
    activeScripts.processActivateScriptMessage();
    particleEngine.update();
    additiveParticleEngine.update();
    tutArrowEngine.update();
    updateOutcome();
    checkPauseTriggers();
    cameras.updateCameras(players, *multiLevel);
}

void GameWindow::advanceClocks()
{
    run.gameTime += Timer::dt;
    timeSinceUsingKeyboard += Timer::dt;
    timeSinceUsingGamepad += Timer::dt;
    Options::instance().incrementTotalInGameTime();
    // A victory freezes the times below, including the wait between boost tips; a failure does
    // not. Game time and the device timers above run on in both cases.
    if (isWon())
        return;

    run.levelTime += Timer::dt;
    run.subLevelTime += Timer::dt;
    run.boostTipTimer += Timer::dt;
}

void GameWindow::updateDisplays()
{
    constexpr double smallestShownArea = 10;

    // Keeps the shown size from shrinking to nothing: an area of 4 is shown as 10.
    levelStatus.setGooActualArea(std::max(players.getLargestArea(), smallestShownArea),
                                 getCurrentLevelPlayerType(*multiLevel));
    levelStatus.setNumSpecialEaten(run.specialsEaten);
    timerDisplay.setTimeCountUp(run.levelTime);
}

// Under touch control any tap steers, so there the game is paused with three fingers instead.
void GameWindow::updatePauseButtonVisibility()
{
    const int method = Options::instance().getEffectiveControlMethod();
    // With two cameras the button stays hidden whatever the control method. The timer and the
    // eaten display are told in every frame, as their position depends on it.
    const bool isShown =
        cameras.size() < 2 && (method == Options::accelerometer || method == Options::joystick);
    pauseButton.setVisible(isShown);
    timerDisplay.setPosition(isShown);
    eatenDisplay.setPosition(isShown);
}

// Reminds players who have not boosted for a long time in a sub-level that calls for it, but not in the middle
// of a leap.
void GameWindow::checkBoostRequiredTip()
{
    constexpr double secondsWithoutBoost = 30;
    constexpr double secondsBetweenTips = 60;

    // A required boost brings the tip back again and again, a recommended one only once per loaded
    // level.
    const bool isDue = run.boostNeed == BoostNeed::required ||
                       (run.boostNeed == BoostNeed::recommended && !run.boostTipShown);
    // The tip timer starts at 1000 seconds, so the first tip waits only for 30 seconds in the
    // sub-level. Showing it sets the timer to 0, and the next one is then at least 60 seconds
    // away.
    if (!isDue || isOver() || run.subLevelTime <= secondsWithoutBoost ||
        run.boostTipTimer <= secondsBetweenTips || usingAutoBoostControl() || tipWindow.isVisible())
        return;

    // One player who has been fast within the last 30 seconds, is out of the water or lacks such a
    // controller holds the tip back for all.
    const auto needsTip = [](const Players::Creature& creature) {
        const ControllerZodiDed* controller = Players::getController(*creature);
        return creature->isUnderwater() && controller &&
               controller->getTimeSinceFasterThan1() > secondsWithoutBoost;
    };
    if (!std::ranges::all_of(players.all(), needsTip))
        return;

    // Noted before the script runs, or the tip would be due again in the next frame.
    run.boostTipShown = true;
    run.boostTipTimer = 0;
    ScriptManager::instance().callGlobal("boostTip");
}
