/*
 * Turns keys, touches, gestures and gamepad presses into pauses and steering. Events come in
 * through messageCallback, while the three-finger gesture, the button's taps and the gamepad are
 * polled in checkPauseTriggers. Both ways lead to setPauseTransition, which brings up the dialog
 * and only then calls setPaused. The flags paused and tipVisible decide whether a touch is routed
 * to the creatures and the on-screen controls.
 */
#include "play/GameWindow.h"

#include "audio/SoundEffectSystem.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "host/Engine.h"
#include "play/controls/Steering.h"
#include "play/dialogs/GamePaused.h"

using BGUI::DEvent;
using BGUI::Manager;
using BGUI::Timer;
using BGUI::Transition;

void GameWindow::setPauseTransition()
{
    // Stands before the returns, so that the tap is dropped even when no pause can follow from it.
    pauseButton.forgetTap();
    if (isInterrupted() || isOver())
        return;

    // A dialog that is already in transition is left alone, so a second trigger during the fade
    // does not start it anew.
    Window* pauseWindow = findScreen(ScreenName::gamePaused);
    if (!pauseWindow || pauseWindow->getTransition())
        return;

    startTransition(*pauseWindow, Transition::opacityIn, 0.3, Transition::slideIn);
    pauseWindow->setAlwaysActive(true);
    Manager::instance().moveChildToTopMes(pauseWindow);
    // Comes last: without a dialog to resume from, the game must not stop.
    setPaused(true);
}

void GameWindow::setPaused(bool on)
{
    paused = on;
    setAlwaysActive(!on);
    if (host::Engine* engine = host::Engine::current()) // for the boost button
        engine->input().setCornerFingerOn(!on && Steering::byOnScreenJoystick());
    if (on) {
        SoundEffectSystem::instance().stopLoopSounds();
        Steering::releaseMouse();
        return;
    }
    // Resuming during an interruption clears the flag but leaves the mouse free and the controls
    // as they are.
    if (isInterrupted())
        return;

    Steering::captureMouse();
    // Touches are not routed during a pause, so a finger lifted meanwhile would still count as
    // down without these resets.
    for (const Players::Creature& creature : players.all())
        creature->resetControls();
    if (Steering::byOnScreenJoystick()) {
        virtualJoystick.reset();
        virtualBoost.reset();
    }
}

// Pauses by a key or a gesture, and notes that the player knows it.
void GameWindow::pauseForPlayer()
{
    // The tip in notifyComingFromPauseWindow appears only while this count is zero. A pause key
    // raises it just as the gesture does.
    if (!isInterrupted())
        Options::instance().addNumThreeFingerTapPauses();
    setPauseTransition();
}

// A player who has no pause button, and has not found a key or the gesture yet, is told about them.
void GameWindow::notifyComingFromPauseWindow()
{
    const Options& options = Options::instance();
    if (getNumPlayers() != 1 || !options.isThreeFingerTapPauseOnlyMode() ||
        options.getNumThreeFingerTapPauses() > 0)
        return;

    tipWindow.setTipTitle("");
    tipWindow.setTipText(BGUI::localText("tipthreetouch"));
    tipWindow.setTipImage("tipthreetouch");
    tipWindow.setVisible(true);
    tipWindow.setAlwaysActive(true);
    tipVisible = true;
}

void GameWindow::activateTipWindow()
{
    startTransition(tipWindow, Transition::slideIn, 0.3, Transition::opacityIn);
    tipWindow.setAlwaysActive(true);
    tipVisible = true;
    Steering::releaseMouse();
}

void GameWindow::messageCallback(DEvent& event)
{
    if (GamePaused::isPauseKey(event))
        pauseForPlayer();
    else if (event.type == DEvent::touched && !paused && !tipVisible)
        routeTouch(event);
    Window::messageCallback(event);
}

void GameWindow::routeTouch(const DEvent& event)
{
    // The creatures hear the touch whether or not the button takes it; only the on-screen controls
    // are held back.
    const bool isTaken = pauseButton.takeTouch(event);
    for (const Players::Creature& creature : players.all())
        creature->touchEvent(event);

    // A finger that holds a control must be able to let go of it over the pause button.
    if (!isTaken || event.touchPhase == DEvent::touchEnded)
        touchOnScreenControls(event);
}

void GameWindow::touchOnScreenControls(const DEvent& event)
{
    if (!Steering::byOnScreenJoystick())
        return;
    virtualJoystick.touchEvent(event);
    virtualBoost.touchEvent(event);
}

void GameWindow::buttonReleased(BGUI::Button* button)
{
    if (button == &pauseButton)
        setPauseTransition();
}

// The window hears no events while it fades in, but thumbs are often put down early.
void GameWindow::transitionFinished(bool isIn)
{
    constexpr double oldestTouch = 0.5; // seconds

    if (!isIn) {
        openEnding();
        return;
    }
    // Replays the touches for the on-screen controls alone. A thumb put down 0.3 seconds ago still
    // takes hold, one from 0.6 seconds ago is ignored.
    for (const BGUI::RecentTouch& touch : Manager::instance().recentTouchEvents) {
        if (Timer::instance().getTotalTime() - touch.time < oldestTouch)
            touchOnScreenControls(touch.event);
    }
}

void GameWindow::checkPauseTriggers()
{
    // The gesture goes through pauseForPlayer and is counted, while the button and the gamepad
    // below leave the count alone.
    if (!paused && !tipVisible && threeFingerTap.update(cameras.size()))
        pauseForPlayer();
    if (pauseButton.wasTapped() || GamePaused::isPadPausePressed())
        setPauseTransition();
}

BGUI::Vector2d GameWindow::getJoystickPos() const
{
    return {virtualJoystick.getJoystickPosX(), virtualJoystick.getJoystickPosY()};
}

bool GameWindow::usingAutoBoostControl() const
{
    constexpr double recently = 10; // seconds

    // With mouse and keyboard, the boost is automatic only when neither keys nor gamepad were used
    // for over ten seconds: 11 and 12 give true, 11 and 4 give false. Both joystick methods answer
    // false and the remaining methods true, whatever the timers say.
    const int method = Options::instance().getEffectiveControlMethod();
    if (method == Options::mouseKeyboard)
        return timeSinceUsingKeyboard > recently && timeSinceUsingGamepad > recently;
    return method != Options::joystick && method != Options::physicalJoystick;
}

void GameWindow::addUsingMouseTime()
{
    run.usage.mouse += Timer::dt;
}

void GameWindow::addUsingKeyboardTime()
{
    run.usage.keyboard += Timer::dt;
    timeSinceUsingKeyboard = 0;
}

void GameWindow::addUsingGamepadTime()
{
    run.usage.gamepad += Timer::dt;
    timeSinceUsingGamepad = 0;
}
