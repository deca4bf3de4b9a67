#pragma once

#include "editor/forms/Form.h"

// Asks what to do about unsaved changes. It closes itself before it runs the answer's action.
class ClosingLevelSaveWindow : public Form {
public:
    explicit ClosingLevelSaveWindow(BGUI::Window& parent);

    void ask(const std::string& text, Widgets::Action onSave, Widgets::Action onDontSave);

private:
    BGUI::TextBox& message;
    Widgets::Action saveAction;
    Widgets::Action dontSaveAction;
};
