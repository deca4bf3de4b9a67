/*
 * Takes a name from the player and sends it in a request that the derived class builds. The reply
 * "alreadyexists" keeps the dialog open with a label; any other goes to `accept`, whose refusal
 * becomes a connection error. `propose` must run before each opening, as it clears what the last
 * one left, and `updateSelf` delivers the reply.
 */
#include "online/scores/OnlineNameDialog.h"

#include "gui/buttons/TextButton.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/TextInput.h"

using namespace BGUI;

OnlineNameDialog::OnlineNameDialog(const std::string& windowName, const std::string& prompt)
    : Dialog(windowName, 600, 280, undimmed)
{
    constexpr int characterLimit = 12;

    okButton = &addButton("ok", Placement::bottomLeft(96, 24), 200, [this] { okAction(); });
    // Hidden until `updateSelf` finds a name in the input.
    okButton->setVisible(false);
    addButton("cancel", Placement::bottomRight(96, 24), 200, [this] { cancelAction(); });
    addText(prompt, Placement::top(16), 530, 100).setTextAlign(alignLeft, alignCentre);

    nameInput = &add<TextInput>(Placement::top(114));
    nameInput->setPixSize(350, 30);
    nameInput->setLettersOrNumbersOnly(true);
    nameInput->setCharacterLimit(characterLimit);
    nameInput->setListener(this);

    alreadyUsedLabel = &addLabel(localText("alreadyusedprofilelabel"), Placement::top(144));
    alreadyUsedLabel->setName("alreadyusedprofilelabel");
    alreadyUsedLabel->setVisible(false);

    // Attached last, so that the progress dialog covers the input and the buttons.
    connection.attachTo(*this);
}

void OnlineNameDialog::propose(const std::string& name)
{
    connection.reset();
    alreadyUsedLabel->setVisible(false);
    nameInput->setText(name);
    nameInput->moveCursorToEnd();
}

bool OnlineNameDialog::okAvailable() const
{
    return !nameInput->getText().empty();
}

void OnlineNameDialog::okAction()
{
    // Entering the text also leads here, without the button, so the conditions are checked again.
    if (!connection.isIdle() || !okAvailable())
        return;

    // The name that was sent counts, whatever is typed while the request runs.
    const std::string name = nameInput->getText();
    const auto onReply = [this, name](const std::string& reply) {
        if (reply == "alreadyexists")
            alreadyUsedLabel->setVisible(true);
        else if (!accept(name, reply))
            connection.setConnectionError(ConnectionError::unnumbered);
    };
    connection.send(makeRequest(name), ConnectionError::unnumbered, onReply);
}

void OnlineNameDialog::cancelAction()
{
    if (connection.isIdle())
        leave();
}

void OnlineNameDialog::updateSelf()
{
    okButton->setVisible(okAvailable());
    connection.update();
    Dialog::updateSelf();
}

// An active input holds the on-screen keyboard, so it is active only while the dialog is shown.
void OnlineNameDialog::messageBecomeVisible()
{
    nameInput->setAlwaysActive(true);
}

void OnlineNameDialog::messageBecomeInvisible()
{
    nameInput->setAlwaysActive(false);
}

void OnlineNameDialog::textChanged(TextInput*)
{
    // The label speaks of the name that was sent, so it goes as soon as the text differs.
    alreadyUsedLabel->setVisible(false);
}

void OnlineNameDialog::textEntered(TextInput*)
{
    okAction();
}
