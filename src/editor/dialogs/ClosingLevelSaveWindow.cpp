/*
 * Shows a prompt with three answers: "Save" and "Don't Save" close the form and run the action
 * given to ask, while "Cancel" and Escape just close it.
 */
#include "editor/dialogs/ClosingLevelSaveWindow.h"

ClosingLevelSaveWindow::ClosingLevelSaveWindow(Window& parent)
    : Form(parent, "closinglevelsave", "Unsaved Changes", 400, 160),
      message(widgets.addText(Place::top(45), 360, 65))
{
    setAlwaysOnTop(true);
    widgets.addButton("Save", Place::bottomLeft(20, 20), 100, [this] { closeAndRun(saveAction); });
    widgets.addButton("Don't Save", Place::bottomLeft(130, 20), 100,
                      [this] { closeAndRun(dontSaveAction); });
    escapeAction = [this] { close(); };
    widgets.addButton("Cancel", Place::bottomRight(20, 20), 100, escapeAction);
}

void ClosingLevelSaveWindow::ask(const std::string& text, Widgets::Action onSave,
                                 Widgets::Action onDontSave)
{
    // Both actions are replaced before the form opens, so an answer cannot run one left from an
    // earlier question.
    message.setText(text);
    saveAction = std::move(onSave);
    dontSaveAction = std::move(onDontSave);
    open();
}
