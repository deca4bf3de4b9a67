/*
 * Asks for confirmation and removes the profile named by `setPlayerName`, which must be called
 * each time the window is opened. Yes removes it once the loading message has been drawn; both
 * answers lead back to the reloaded list.
 */
#include "screens/profiles/DeletePlayerWindow.h"

#include "gui/ScreenNames.h"
#include "gui/buttons/TextButton.h"
#include "gui/scrolling/TextBox.h"
#include "profile/Profiles.h"

using namespace BGUI;

DeletePlayerWindow::DeletePlayerWindow() : ProfileDialog(ScreenName::deletePlayerWindow, 680, 260)
{
    setTitle(localText("deleteplayer"));
    message = &addText("", Placement::top(60), 640, 100);
    message->setNeverContains(true);
    yesButton = &addButton("yes", Placement::bottomLeft(96, 26), 240,
                           [this] { afterLoadingMessage([this] { removeProfile(); }); });
    addButton(
        "no", Placement::bottomRight(96, 26), 240, [this] { returnToPlayers(); },
        "deleteplayernotip");
}

void DeletePlayerWindow::setPlayerName(const std::string& name)
{
    // Kept as a copy, because the removal runs later, in an update after the press.
    playerName = name;
    message->setText(localText("deleteplayerlabel", name));
    yesButton->setTooltip(true, localText("deleteplayeryestip", name));
}

void DeletePlayerWindow::removeProfile()
{
    // After a failure the list is reloaded all the same, and shows the profiles that `Profiles`
    // still holds.
    if (!Profiles::instance().removeProfile(playerName))
        logFailure("remove the player", playerName);
    returnToPlayers();
}
