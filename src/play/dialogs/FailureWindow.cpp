/*
 * Shows why a level was lost and leads on to a new try, the level map or the main menu. A retry,
 * from the button or the pad, first tries the loading window, then loads the level in place, and
 * ends at the level map if neither works. Each way out gives this dialog its own transitions.
 */
#include "play/dialogs/FailureWindow.h"

#include "audio/NewMusicSystem.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/input/GamePad.h"
#include "gui/scrolling/TextBox.h"
#include "play/GameWindow.h"
#include "play/dialogs/Restart.h"

using BGUI::Manager;
using BGUI::Placement;
using BGUI::Transition;

FailureWindow::FailureWindow(GameWindow& play)
    : Dialog(ScreenName::failureWindow, 560, 300, undimmed),
      play(play),
      messageBox(addText("", Placement::top(60), 500, 124))
{
    constexpr int width = 242;

    setTitle(BGUI::localText("failurewindowtitle"));
    setFullScreenContains(false);
    messageBox.setVerticalSpacing(8);
    addButton("retry", Placement::bottomRight(30, 30), width, [this] { retryGame(); }, "retrytip");
    addButton(
        "retrylevelselect", Placement::bottomLeft(30, 30), width, [this] { goToLevelSelect(); },
        "retrylevelselecttip");
}

void FailureWindow::setMessageType(int type)
{
    // In the order of MessageType, whose value is the index: timeOut is 1 and picks
    // "failuretimeout".
    constexpr const char* keys[] = {"failureeaten", "failuretimeout", "failurenothingsmaller"};

    if (type >= 0 && type < std::ssize(keys))
        setMessageCustom(keys[type]);
}

void FailureWindow::setMessageCustom(const std::string& textKey)
{
    messageBox.setText(BGUI::localText(textKey));
}

const std::string& FailureWindow::getMessage() const
{
    return messageBox.getText();
}

void FailureWindow::retryGame()
{
    // On success the loading window has already been given this dialog's place, so no second
    // hand-over may follow.
    if (restartThroughLoadingWindow(play, *this, PlayFlow::From::failureWindow))
        return;
    // A level that does not load must not be shown, so the player gets the level map instead.
    if (!restartInPlace(play)) {
        goToLevelSelect();
        return;
    }
    handOver(*this, play, {.out = Transition::slideOut, .isTogether = true, .seconds = 0.5});
    NewMusicSystem::instance().playRandomSong();
}

void FailureWindow::goToLevelSelect()
{
    constexpr HandOver effects = {.out = Transition::slideOut,
                                  .secondOut = Transition::colourOut,
                                  .seconds = 0.3,
                                  .onTop = HandOver::next};

    // The flow learns where the player comes from before the map is brought up.
    play.getFlow().prepareLevelSelect(PlayFlow::From::failureWindow);
    handOver(*this, ScreenName::levelSelect, effects);
}

void FailureWindow::goToMainMenu()
{
    constexpr HandOver effects = {.out = Transition::slideOut,
                                  .secondOut = Transition::opacityOut,
                                  .isTogether = true,
                                  .seconds = 0.3,
                                  .inSeconds = 0.5,
                                  .onTop = HandOver::next};

    // The dialog is lifted only after a successful hand-over, so a failed one leaves the order of
    // the windows as it was.
    if (handOver(*this, ScreenName::mainMenu, effects))
        Manager::instance().moveChildToTopMes(this);
}

void FailureWindow::updateSelf()
{
    Manager::instance().setFillBack();
    Dialog::updateSelf();
    if (isPadPressedOn(*this))
        retryGame();
}
