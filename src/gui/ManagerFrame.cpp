/*
 * Runs one update and one draw of the whole game. An update refreshes services, time and input,
 * starts the queued transitions, sends the pointer's messages, updates the window tree, and
 * finally stores what the next update compares with. A draw goes from back to front: fill, tree,
 * particles, tooltip, cursor, preview and console. The two are linked by the fill colour, which is
 * requested during an update and used by the draws after it. Beside this, the code keeps the
 * screen awake and locks its orientation according to the controls and the state of play.
 */
#include "core/time/EggTimers.h"
#include "core/time/Timer.h"
#include "graphics/Shapes.h"
#include "gui/GameServices.h"
#include "gui/Manager.h"
#include "gui/ManagerWidgets.h"
#include "gui/Transition.h"
#include "gui/Window.h"
#include "gui/WindowKeeper.h"
#include "gui/input/Input.h"
#include "gui/input/MultiTouchTracker.h"
#include "gui/input/TextInputSwitch.h"
#include "platform/IOSGameController.h"
#include "platform/KSysAndroid.h"
#include "platform/KWindow.h"
#include "profile/Achievements.h"
#include "profile/Options.h"

namespace BGUI {

// The whole game relies on the order of these steps.
void Manager::update()
{
    const WindowKeeper keeper;
    const GameServices& services = gameServices;
    // Read once, so that refreshing the input and sending pointer messages are either both done or
    // both skipped.
    const bool hasFocus = getWindow()->hasFocus();

    // Collects notifyGameWasUpdated() during this update. As it is copied only near the end,
    // wasGameUpdatedLast() still speaks of the previous update until then.
    gameWasUpdated = false;
    if (Achievements::service)
        Achievements::service->update();
    if (services.frame)
        services.frame->updateAds();
    // Before the idle timer, which adds up Timer::dt.
    Timer::instance().update();
    updateIdleTimerDisabled();
    if (services.frame)
        services.frame->updateCheats();
    if (hasFocus)
        Input::instance().update();
    Options::instance().incrementTotalPlayTime();
    updateFramerateTimer.countFrame();
    updateFramerateTimer.update();
    drawFramerateTimer.update();

    // Back to the defaults before any window can act: a window that wants a filled background or
    // another cursor has to ask again in each update.
    fillBack = false;
    mouseCursor.setCursorType(MouseCursor::arrow);
    mouseCursor.setOpacity(1);
    EggTimers::instance().update();
    // Before root->update(), so that windows already have their new transitions when the tree is
    // updated.
    attachTransitions();
    if (services.frame)
        services.frame->updateProgress();
    widgets->updateTooltip();
    if (services.particles)
        services.particles->update();
    // Without focus the pointer keeps its old value, so no press or movement is seen until focus
    // returns.
    if (hasFocus)
        sendPointerMessages();
    widgets->updateTexts(updateFramerateTimer.getFramerate(), drawFramerateTimer.getFramerate());

    root->update();
    // An open console renews its request in each update, and has to do so before
    // TextInputSwitch::update().
    if (getConsolePromptOpen())
        TextInputSwitch::request();
    TextInputSwitch::update();
    if (services.console)
        services.console->update();
    if (services.frame)
        services.frame->updateMusic();

    // Only after the tree's update, or getMouseDeltaX() and getMouseDeltaY() would be 0 for every
    // window that asks.
    previousPointer = pointer;
    Input::instance().resetUpdatedThisFrame();
    const int controlMethod = Options::instance().getEffectiveControlMethod();
    // Neither way of steering touches the screen, so the device could otherwise dim it in the
    // middle of play.
    setIdleTimerDisabled(controlMethod == Options::accelerometer ||
                         controlMethod == Options::physicalJoystick);
    updateOrientationLock(controlMethod);
    MultiTouchTracker::instance().updateAndClearOld();
    gameWasUpdatedLast = gameWasUpdated;
    IOSGameController::instance().updateLast();
}

// Starts all queued transitions, including those that are queued while this runs.
void Manager::attachTransitions()
{
    while (!queuedTransitions.empty()) {
        QueuedTransition next = takeQueuedTransition();
        // For a deleted window the Watch gives null, and the transition is destroyed unused at the
        // end of this pass.
        if (Window* window = next.window.get())
            window->setTransition(std::move(next.transition));
    }
}

void Manager::setIdleTimerDisabled(bool disabled)
{
    // update() calls this every time, so without the early return idleTime would start again at 0
    // in each update and never reach its limit.
    if (disabled == keepScreenAwake)
        return;

    keepScreenAwake = disabled;
    idleTime = 0;
    // Switching on reaches the platform at once; switching off is left to
    // updateIdleTimerDisabled(). keepScreenAwake is the wish and idleTimerDisabled what the
    // platform was last told, so a wish that comes back within the minute needs no call.
    if (disabled && !idleTimerDisabled) {
        idleTimerDisabled = true;
        getWindow()->setIdleTimerDisabled(true);
    }
}

void Manager::updateIdleTimerDisabled()
{
    constexpr double stayOnFor = 60; // seconds after the last need

    idleTime += Timer::dt;
    // The time counts from the end of the need, where idleTime was set to 0. At 59.9 seconds the
    // screen is still kept on; a step of 0.2 makes it 60.1 and releases it.
    if (!keepScreenAwake && idleTime > stayOnFor && idleTimerDisabled) {
        idleTimerDisabled = false;
        getWindow()->setIdleTimerDisabled(false);
    }
}

// Locks the orientation when two players share the device or one steers by tilting it.
void Manager::updateOrientationLock(int controlMethod)
{
    // Without a play service the game counts as not paused. A pause ends the lock for tilting,
    // unless the options are in sight, but not the one for two players.
    const bool paused = gameServices.play && gameServices.play->isPlayPaused();
    const bool playing = gameWindow && gameWindow->isVisible() && !paused;
    const bool calibrating = optionsWindow && optionsWindow->isVisible();
    const bool tilting = controlMethod == Options::accelerometer && (playing || calibrating);
    if (!inTwoPlayerScreen && !tilting) {
        KSysAndroid::setLockOrientationLandscape();
        return;
    }

    const int orientation = KSysAndroid::getViewControllerOrientation();
    // Only 3 is kept as it is; any other reading locks to 1.
    KSysAndroid::setLockOrientation(orientation == 3 ? 3 : 1);
}

void Manager::draw()
{
    const WindowKeeper keeper;

    // The request is cleared by update() and not here, so several draws after one update all get
    // the fill.
    if (fillBack)
        fill(fillColour[0], fillColour[1], fillColour[2]);
    root->draw();
    if (gameServices.particles)
        gameServices.particles->draw();
    widgets->drawTooltip();
    mouseCursor.draw();
    drawScreenPreview();
    if (gameServices.console)
        gameServices.console->draw();
}

void Manager::fill(double r, double g, double b)
{
    Shapes::instance().drawFillRect(nullptr, 0, 0, getWidth(), getHeight(), r, g, b, 1);
}

void Manager::setFillBack(double r, double g, double b)
{
    fillBack = true;
    fillColour[0] = r;
    fillColour[1] = g;
    fillColour[2] = b;
}

// Shows the screen of another device: what lies outside of it is darkened.
void Manager::drawScreenPreview()
{
    struct Preview {
        int width;
        int height;
        double alpha;
    };
    static constexpr Preview previews[] = {
        {800, 600, 0.75},  {800, 600, 1},  {1024, 768, 0.75}, {1024, 768, 1},
        {1136, 640, 0.75}, {1136, 640, 1}, {960, 640, 0.75},  {960, 640, 1},
    };

    const int mode = gameServices.frame ? gameServices.frame->getScreenPreview() : 0;
    if (mode == 0)
        return;

    // Modes count from 1: mode 3 is the entry 1024 by 768 with alpha 0.75. A mode beyond 8 or
    // below 0 falls back to the first entry.
    const Preview& preview = previews[mode >= 1 && mode <= 8 ? mode - 1 : 0];
    // Centres the preview. On a screen of 1280 by 720, 800 by 600 gives left 240 and top 60, so
    // the clear part runs from 240, 60 to 1040, 660.
    const int left = (getWidth() - preview.width) / 2;
    const int top = (getHeight() - preview.height) / 2;
    Shapes::instance().drawRectCutOut(nullptr, 0, 0, getWidth(), getHeight(), left, top,
                                      getWidth() - left, getHeight() - top, 0, 0, 0, preview.alpha);
}

}
