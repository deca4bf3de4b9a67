#pragma once

#include "gui/widgets/Dialog.h"
#include "screens/options/FromWindow.h"

#include <string>

namespace BGUI {
class CheckBox;
}

// The options menu: each button opens a sub-window. Sub-windows change the settings in memory; the
// OK button of this window writes them to disk.
class OptionsWindow : public BGUI::Dialog {
public:
    OptionsWindow();

    void setFromWindow(FromWindow window) { fromWindow = window; }
    void transitionOptionsToPrevious();
    void saveOptions();

    static std::string getVersionText();

    void updateSelf() override;
    void drawBetweenWindowAndTransition() override;
    void messageBecomeVisible() override;

private:
    void openDifficulty();
    void openHighScores();

    BGUI::TextButton* difficultyButton;
    BGUI::TextButton* gameCenterButton;
    BGUI::CheckBox* gamePadCheckBox;
    FromWindow fromWindow = FromWindow::mainMenu;
};

// Writes the settings to disk, and logs a failure. Screens go on either way.
void saveSettings();
