#pragma once

#include "gui/widgets/Dialog.h"
#include "online/scores/ScoreConnection.h"

#include <string>

// Base of the two dialogs in which the player types an online name and sends it to the score server.
class OnlineNameDialog : public BGUI::Dialog {
public:
    bool okAvailable() const;

    // Both do nothing while the progress dialog is shown.
    void okAction();
    void cancelAction();

    void updateSelf() override;
    void messageBecomeVisible() override;
    void messageBecomeInvisible() override;
    void textChanged(BGUI::TextInput* input) override;
    void textEntered(BGUI::TextInput* input) override;

protected:
    OnlineNameDialog(const std::string& windowName, const std::string& prompt);

    void propose(const std::string& name); // prepares the dialog for being opened

    virtual ScoreRequest makeRequest(const std::string& name) const = 0;
    virtual void leave() = 0; // after Cancel

    // Stores the name and goes on to the next window. Returns false if the reply is no success.
    virtual bool accept(const std::string& name, const std::string& reply) = 0;

    ScoreConnection connection;

private:
    BGUI::TextButton* okButton;
    BGUI::TextInput* nameInput;
    BGUI::Label* alreadyUsedLabel;
};
