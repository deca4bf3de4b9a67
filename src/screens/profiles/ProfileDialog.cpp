/*
 * Delays slow work by a frame: `draw` shows the message and sets a flag, and the next `updateSelf`
 * runs the work.
 */
#include "screens/profiles/ProfileDialog.h"

#include "gui/HandOver.h"
#include "gui/ScreenNames.h"
#include "host/Log.h"
#include "screens/profiles/ChangePlayerWindow.h"
#include "screens/profiles/LoadingDisplay.h"

void ProfileDialog::updateSelf()
{
    Dialog::updateSelf();
    // Flag and work are both cleared before the call, so the work itself may queue more.
    if (std::exchange(isMessageDrawn, false))
        std::exchange(pendingWork, nullptr)();
}

void ProfileDialog::draw()
{
    Dialog::draw();
    if (isWorkPending()) {
        LoadingDisplay::drawLoadingMessage();
        isMessageDrawn = true;
    }
}

void ProfileDialog::buttonReleased(BGUI::Button* button)
{
    // Dropping releases here keeps a second press from replacing the queued work.
    if (!isWorkPending())
        Dialog::buttonReleased(button);
}

ChangePlayerWindow* ProfileDialog::returnToPlayers()
{
    auto* players = dynamic_cast<ChangePlayerWindow*>(
        handOver(*this, ScreenName::changePlayerWindow, HandOver::closing(0.3)));
    if (players)
        players->loadPlayerButtons();
    return players;
}

void ProfileDialog::logFailure(const std::string& what, const std::string& name)
{
    host::log(host::LogPriority::error, "screens", "could not " + what + " \"" + name + "\"");
}
