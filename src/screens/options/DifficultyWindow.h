#pragma once

#include "screens/options/FromWindow.h"
#include "screens/options/OptionsSubWindow.h"

// Chooses one of the five difficulties. A level in play keeps the difficulty that it was loaded with,
// and the player is told so.
class DifficultyWindow : public OptionsSubWindow {
public:
    DifficultyWindow();

    void setFromWindow(FromWindow window) { fromWindow = window; }

    void messageBecomeVisible() override;

private:
    void okAction() override;

    BGUI::ToggleButtonGroup* difficulties; // a button's index is its difficulty
    FromWindow fromWindow = FromWindow::mainMenu;
};
