#pragma once

#include "screens/profiles/ProfileDialog.h"

#include <string>

namespace BGUI {
class ToggleButtonGroup;
}

// Lists the profiles, and opens the windows that add, rename and delete one. OK makes the selected
// profile the active one and returns to the main menu.
class ChangePlayerWindow : public ProfileDialog {
public:
    ChangePlayerWindow();

    void loadPlayerButtons(); // the selection keeps its position in the list
    void setSelectedToActive();
    void setSelectedToEnd();

    void updateSelf() override;

private:
    void addPlayerButton(const std::string& name);
    void checkPlayerListSize();
    std::string getSelectedName() const;

    Window* open(const std::string& name);
    void askForName(const std::string& editingName);
    void askToDelete();
    void changePlayer();

    BGUI::ToggleButtonGroup* players; // each button's window name is its profile's name
    BGUI::TextButton* editButton;
    BGUI::TextButton* deleteButton;
    BGUI::TextButton* newButton;
    BGUI::TextButton* okButton;
};
