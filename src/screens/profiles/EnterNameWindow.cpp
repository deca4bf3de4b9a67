/*
 * Takes a name from the player and either adds a profile or renames one, depending on whether
 * `editingName` is empty. `setEditingName` prepares the window for each use. Both the OK button
 * and the input's enter event lead to `okAction`, which rejects a taken name or queues the work
 * until the loading message is drawn.
 */
#include "screens/profiles/EnterNameWindow.h"

#include "gui/ScreenNames.h"
#include "gui/buttons/TextButton.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/TextInput.h"
#include "profile/Profiles.h"
#include "screens/profiles/ChangePlayerWindow.h"

using namespace BGUI;

EnterNameWindow::EnterNameWindow() : ProfileDialog(ScreenName::enterNameWindow, 450, 230)
{
    okButton = &addButton("ok", Placement::bottomLeft(26, 26), 200, [this] { okAction(); });
    addButton("cancel", Placement::bottomRight(26, 26), 194, [this] { returnToPlayers(); });
    addLabel(localText("enternamelabel"), Placement::top(30));

    nameInput = &add<TextInput>(Placement::top(56));
    nameInput->setPixSize(400, 30);
    nameInput->setLettersOrNumbersOnly(true);
    nameInput->setListener(this);

    takenLabel = &addLabel(localText("namealreadyexists"), Placement::top(86));
    takenLabel->setName("namealreadyexists");
    takenLabel->setVisible(false);
}

void EnterNameWindow::setEditingName(const std::string& name)
{
    editingName = name;
    nameInput->setText(name);
    nameInput->moveCursorToEnd();
    // Clears a warning left over from the last time the window was used.
    takenLabel->setVisible(false);
}

const std::string& EnterNameWindow::getPlayerName() const
{
    return nameInput->getText();
}

// An active input holds the on-screen keyboard, so it is active only while the window is.
void EnterNameWindow::updateSelf()
{
    okButton->setVisible(!getPlayerName().empty());
    ProfileDialog::updateSelf();
    // Passed on only when the two states differ, not at each update.
    if (nameInput->isAlwaysActive() != isAlwaysActive())
        nameInput->setAlwaysActive(isAlwaysActive());
}

void EnterNameWindow::textChanged(TextInput*)
{
    takenLabel->setVisible(false);
}

void EnterNameWindow::textEntered(TextInput*)
{
    // Enter does not pass through `buttonReleased`, so empty names and work already queued must be
    // stopped here.
    if (!getPlayerName().empty() && !isWorkPending())
        okAction();
}

void EnterNameWindow::okAction()
{
    // A copy, because the getter returns a reference to the input's text, which can change before
    // the queued work runs.
    const std::string name = getPlayerName();
    // A profile's own name counts as taken, so confirming "Player1" unchanged while renaming
    // "Player1" must skip this test.
    if (name != editingName && Profiles::instance().isNameTaken(name))
        takenLabel->setVisible(true);
    else if (editingName.empty())
        afterLoadingMessage([this, name] { addProfile(name); });
    else
        afterLoadingMessage([this, name] { changePlayerName(name); });
}

void EnterNameWindow::addProfile(const std::string& name)
{
    if (!Profiles::instance().addProfile(name))
        logFailure("add the player", name);
    // The new row exists only after `returnToPlayers` has reloaded the list, so it is selected
    // afterwards.
    if (ChangePlayerWindow* players = returnToPlayers())
        players->setSelectedToEnd();
}

void EnterNameWindow::changePlayerName(const std::string& name)
{
    if (!Profiles::instance().changeProfileName(editingName, name))
        logFailure("rename the player", editingName);
    returnToPlayers();
}
