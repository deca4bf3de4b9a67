#pragma once

#include "gui/widgets/Dialog.h"

#include <string>

// A message with an OK button. Its owner shows it, waits for `isOkPressed` and hides it.
class NotifyOkWindow : public BGUI::Dialog {
public:
    NotifyOkWindow();

    void setLabelText(const std::string& text);
    bool isOkPressed() const { return okPressed; } // since the window last became visible

    void messageBecomeVisible() override { okPressed = false; }

private:
    BGUI::TextBox* message;
    bool okPressed = false;
};
