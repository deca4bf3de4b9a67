#pragma once

#include "screens/profiles/ProfileDialog.h"

#include <string>

// Asks before it removes a profile with all its progress.
class DeletePlayerWindow : public ProfileDialog {
public:
    DeletePlayerWindow();

    void setPlayerName(const std::string& name);

private:
    void removeProfile();

    BGUI::TextButton* yesButton;
    BGUI::TextBox* message;
    std::string playerName;
};
