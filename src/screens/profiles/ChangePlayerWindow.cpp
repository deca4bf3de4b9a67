/*
 * Shows one row per profile and leads to the windows that add, rename or delete one. Those windows
 * come back through `returnToPlayers`, which calls `loadPlayerButtons` to rebuild the rows from
 * `Profiles`. The selected row supplies the name for renaming, deleting and OK, so the buttons for
 * these are visible only while there are rows. OK activates that profile, saves the list and goes
 * to the main menu, after the loading message has been drawn.
 */
#include "screens/profiles/ChangePlayerWindow.h"

#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/buttons/MenuButton.h"
#include "gui/buttons/TextButton.h"
#include "gui/buttons/ToggleButtonGroup.h"
#include "profile/Profiles.h"
#include "screens/profiles/DeletePlayerWindow.h"
#include "screens/profiles/EnterNameWindow.h"

using namespace BGUI;

ChangePlayerWindow::ChangePlayerWindow()
    : ProfileDialog(ScreenName::changePlayerWindow, 500, 500, undimmed)
{
    constexpr int width = 220;

    setTitle(localText("changeplayertitle"));
    players = &add<ToggleButtonGroup>({});
    players->setPixSize(getPixWidth(), getPixHeight());

    editButton = &addButton(
        "editname", Placement::bottomLeft(26, 116), width,
        [this] { askForName(getSelectedName()); }, "editnametip");
    deleteButton = &addButton(
        "deleteplayer", Placement::bottomRight(26, 116), width, [this] { askToDelete(); },
        "deleteplayertip");
    newButton = &addButton(
        "newplayer", Placement::bottomLeft(26, 26), width, [this] { askForName(""); },
        "newplayertip");
    // The selected name is read when the delayed work runs, not when the button is pressed.
    okButton = &addButton(
        "ok", Placement::bottomRight(26, 26), width,
        [this] { afterLoadingMessage([this] { changePlayer(); }); }, "mainmenutip");
    // There are no rows yet, so this hides the three buttons that need a selection until
    // `loadPlayerButtons` has added some.
    checkPlayerListSize();
}

void ChangePlayerWindow::loadPlayerButtons()
{
    // Remembered before `clear` removes the rows. With rows A, B and C and B selected, deleting B
    // leaves index 1, which is now C.
    const int selected = players->getSelectedIndex();
    players->clear();
    for (const std::string& name : Profiles::instance().getNames())
        addPlayerButton(name);
    players->setSelectedIndex(selected);
    checkPlayerListSize();
}

void ChangePlayerWindow::addPlayerButton(const std::string& name)
{
    auto button = std::make_unique<MenuButton>();
    button->setName(name);
    button->setAutoSize(false);
    button->setLeftAlign(false);
    button->setText(name);
    button->setPixSize(300, 30);
    // The count is taken before the row is added, so rows start at 65 and follow every 30 pixels:
    // the third is at 65 + 30 * 2 = 125.
    Placement::top(65 + 30 * players->getNumButtons()).apply(*button);

    // An idle row shows only black text, since its background and edge have alpha 0. The pointer
    // adds a dark blue edge, and the down state a white background too.
    button->setUpTextColour(0, 0, 0, 1);
    button->setUpBackColour(0, 0, 0, 0);
    button->setUpEdgeColour(0, 0, 0, 0);
    button->setOverTextColour(0, 0, 0, 1);
    button->setOverBackColour(0, 0, 0, 0);
    button->setOverEdgeColour(0, 0, 0.3f, 1);
    button->setDownTextColour(0, 0, 0, 1);
    button->setDownBackColour(1, 1, 1, 1);
    button->setDownEdgeColour(0, 0, 0.3f, 1);
    players->addButton(std::move(button));
}

void ChangePlayerWindow::checkPlayerListSize()
{
    const auto count = static_cast<std::size_t>(players->getNumButtons());
    for (TextButton* button : {editButton, deleteButton, okButton})
        button->setVisible(count > 0);
    // At the maximum number of profiles the button disappears, which keeps the player from
    // starting to add another.
    newButton->setVisible(count < Profiles::getMaxProfiles());
}

void ChangePlayerWindow::setSelectedToActive()
{
    players->setSelectedButton(
        static_cast<Button*>(players->getChild(Profiles::instance().getActiveName())));
}

void ChangePlayerWindow::setSelectedToEnd()
{
    // Indexes start at 0, so the last of three rows is 2. The rows must be reloaded first, or this
    // counts the old list.
    players->setSelectedIndex(players->getNumButtons() - 1);
}

// The buttons that call this are hidden while the list is empty.
std::string ChangePlayerWindow::getSelectedName() const
{
    return players->getSelectedButton()->getName();
}

Window* ChangePlayerWindow::open(const std::string& name)
{
    return handOver(*this, name, HandOver::opening(0.3));
}

void ChangePlayerWindow::askForName(const std::string& editingName)
{
    // An empty name tells the window to create a profile; any other name is the one to be renamed.
    if (auto* window = dynamic_cast<EnterNameWindow*>(open(ScreenName::enterNameWindow)))
        window->setEditingName(editingName);
}

void ChangePlayerWindow::askToDelete()
{
    if (auto* window = dynamic_cast<DeletePlayerWindow*>(open(ScreenName::deletePlayerWindow)))
        window->setPlayerName(getSelectedName());
}

void ChangePlayerWindow::changePlayer()
{
    Profiles& profiles = Profiles::instance();
    // A failure is only logged. The next call then sees to it that some profile is active before
    // the list is saved and the main menu opens.
    if (!profiles.setActiveProfile(getSelectedName()))
        logFailure("change to the player", getSelectedName());
    profiles.makeSureAProfileIsActive();
    if (!profiles.writeXML())
        logFailure("save the list of players with", profiles.getActiveName());

    handOver(*this, ScreenName::mainMenu,
             {.out = Transition::slideOut,
              .secondOut = Transition::colourOut,
              .seconds = 0.3,
              .onTop = HandOver::next});
}

void ChangePlayerWindow::updateSelf()
{
    Manager::instance().setFillBack();
    ProfileDialog::updateSelf();
}
