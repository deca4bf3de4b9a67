#pragma once

#include "editor/forms/Form.h"

// The editors' yes-or-no question, and their message box. It dims the screen, and closes itself
// before it runs the answer's action, so that action may ask again.
class ConfirmWindow : public Form {
public:
    explicit ConfirmWindow(BGUI::Window& parent);

    void ask(const std::string& question, Widgets::Action onYes, Widgets::Action onNo = {});
    void tell(const std::string& text); // with "Ok" as the only button

    void setLabelText(const std::string& text);
    const std::string& getLabelText() const;

    void draw() override;

private:
    void show(const std::string& text, bool isQuestion);

    BGUI::TextBox& message;
    BGUI::MenuButton& yesButton;
    BGUI::MenuButton& noButton;
    BGUI::MenuButton& okButton;
    Widgets::Action yesAction;
    Widgets::Action noAction;
};
