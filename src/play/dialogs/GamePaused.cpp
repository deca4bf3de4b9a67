/*
 * Runs the pause menu, whose rows return to play, start the level again or leave for another
 * screen. Resuming hands this menu over to the play window and ends the pause. On the way to
 * another screen it is the play window that is handed over, while the menu gets a transition of
 * its own and gives up its always-active state.
 */
#include "play/dialogs/GamePaused.h"

#include "audio/NewMusicSystem.h"
#include "gui/HandOver.h"
#include "gui/ScreenNames.h"
#include "gui/input/Input.h"
#include "platform/IOSGameController.h"
#include "platform/KInput.h"
#include "play/GameWindow.h"
#include "play/PlayFlow.h"
#include "play/dialogs/Restart.h"
#include "profile/Options.h"

using BGUI::Placement;
using BGUI::Transition;

GamePaused::GamePaused(GameWindow& play) : Dialog(ScreenName::gamePaused, 300, 560, 0.5), play(play)
{
    int top = 80;
    // The rows are 90 pixels apart, at 80, 170, 260, 350 and 440. top is captured by reference, so
    // each call moves the next row down.
    const auto addRow = [&](const char* key, const char* tooltipKey, std::function<void()> action) {
        addButton(key, Placement::top(top), 250, std::move(action), tooltipKey);
        top += 90;
    };

    setTitle(BGUI::localText("gamepausedtitle"));
    addRow("resume", "resumetip", [this] { resumeGame(); });
    addRow("restart", "restarttip", [this] { retryGame(); });
    addRow("options", "", [this] { openOptions(); });
    addRow("pauselevelselect", "pauselevelselecttip", [this] { openLevelSelect(); });
    addRow("mainmenu", "mainmenutip", [this] { leavePlayFor(ScreenName::mainMenu); });
}

bool GamePaused::isPauseKey(const BGUI::DEvent& event)
{
    // Relies on the letter keys being numbered in alphabetical order without gaps: P is keyA + 15.
    constexpr int keyP = keyA + ('p' - 'a');

    return event.type == BGUI::DEvent::keyPressed && (event.key == keyEscape || event.key == keyP);
}

bool GamePaused::isPadPausePressed()
{
    const BGUI::Input& input = BGUI::Input::instance();
    return IOSGameController::instance().getPauseButtonPushed() || input.joyStartJustPressed(0) ||
           input.joyStartJustPressed(1);
}

void GamePaused::resumeGame()
{
    handOver(*this, play, HandOver::closing(0.3));
    play.setPaused(false);
    play.notifyComingFromPauseWindow();
}

void GamePaused::retryGame()
{
    // Here the play window is the one that leaves, not this menu, so the menu only has to stop
    // being active.
    if (restartThroughLoadingWindow(play, play, PlayFlow::From::pauseWindow))
        setAlwaysActive(false);
    else if (restartInPlace(play))
        handOver(*this, play, HandOver::closing(0.3));
    else
        openLevelSelect();
}

void GamePaused::openOptions()
{
    // If the options cannot be brought up, the menu stays open and active.
    if (!handOver(play, ScreenName::optionsWindow, {.out = Transition::waitOut}))
        return;
    play.getFlow().prepareOptions();
    startTransition(*this, Transition::colourOut, 0.25);
    setAlwaysActive(false); // or it would take the presses that are meant for the options
}

void GamePaused::openLevelSelect()
{
    play.getFlow().prepareLevelSelect(PlayFlow::From::pauseWindow);
    leavePlayFor(ScreenName::levelSelect);
}

void GamePaused::leavePlayFor(const std::string& screenName)
{
    // If the hand-over fails, the menu stays as it is and the music does not change.
    if (!handOver(play, screenName, {.seconds = 0.3, .onTop = HandOver::next}))
        return;

    startTransition(*this, Transition::slideOut, 0.25, Transition::opacityOut);
    setAlwaysActive(false);
    NewMusicSystem::instance().playSong(NewMusicSystem::menuSong);
}

void GamePaused::updateSelf()
{
    Dialog::updateSelf();
    // The same buttons open the menu, so a press is ignored while a transition runs; otherwise the
    // press that opened it could close it again.
    if (isPadPausePressed() && isVisible() && !getTransition())
        resumeGame();
}

void GamePaused::messageCallback(BGUI::DEvent& event)
{
    if (isPauseKey(event)) {
        // Whoever uses the key needs no tip about it.
        Options::instance().addNumThreeFingerTapPauses();
        resumeGame();
    }
    Dialog::messageCallback(event);
}
