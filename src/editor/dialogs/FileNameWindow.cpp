/*
 * Prompts for a file name and hands it to the callback of the latest `ask`, which fills the input
 * and any list before it opens the form. Choosing a row copies its name into the input, and the Ok
 * action refuses an empty one.
 */
#include "editor/dialogs/FileNameWindow.h"

#include "editor/LevelFiles.h"

// The base is initialised before `folder` takes the string, so the height can still test
// `listedFolder`. The body has to test `folder` instead.
FileNameWindow::FileNameWindow(Window& parent, const std::string& name, const std::string& title,
                               const std::string& okCaption, std::string listedFolder)
    : Form(parent, name, title, 300, listedFolder.empty() ? 150 : 430),
      folder(std::move(listedFolder)),
      input(widgets.addInput("Filename", {20, 65}, 260))
{
    setAlwaysOnTop(true);
    widgets.addLabel("Filename", {20, 45});
    if (!folder.empty())
        list = &widgets.addList("files", {20, 100}, 260, 270, [this] {
            if (list->getSelected() < 0)
                return;
            input.setText(list->getSelectedString());
            input.moveCursorToEnd();
        });

    addOkCancel(
        [this] {
            if (input.getText().empty())
                return false;
            // The closure owns copies of the action and the name, so it still works if the action
            // calls `ask` again.
            closeAndRun([action = nameAction, name = input.getText()] { action(name); });
            return true;
        },
        okCaption);
}

void FileNameWindow::ask(const std::string& suggestion,
                         std::function<void(const std::string&)> onName)
{
    nameAction = std::move(onName);
    input.setText(suggestion);
    input.moveCursorToEnd();
    if (list) {
        list->clear();
        for (const std::string& name : levelFiles::list(folder))
            list->addItem(name);
        list->setSelected(suggestion);
    }
    open();
    input.setActive(true);
}
