#pragma once

#include "screens/profiles/ProfileDialog.h"

#include <string>

// Asks for the name of a new profile, or for the new name of one that exists.
class EnterNameWindow : public ProfileDialog {
public:
    EnterNameWindow();

    void setEditingName(const std::string& name); // empty for a new profile
    const std::string& getPlayerName() const;

    void updateSelf() override;
    void textChanged(BGUI::TextInput* input) override;
    void textEntered(BGUI::TextInput* input) override;

private:
    void okAction();
    void addProfile(const std::string& name);
    void changePlayerName(const std::string& name);

    BGUI::TextButton* okButton;
    BGUI::TextInput* nameInput;
    BGUI::Label* takenLabel;
    std::string editingName;
};
