#pragma once

#include "editor/forms/Form.h"

// Asks for the name of a level or a multi-level: the dialogs that load, save and add one. With a
// folder it lists the names that are there.
class FileNameWindow : public Form {
public:
    FileNameWindow(BGUI::Window& parent, const std::string& name, const std::string& title,
                   const std::string& okCaption, std::string listedFolder = {});

    // The dialog stays open until there is a name.
    void ask(const std::string& suggestion, std::function<void(const std::string&)> onName);
    std::string getTypedName() const { return input.getText(); }

private:
    std::string folder;
    BGUI::TextInput& input;
    BGUI::ListBox* list = nullptr;
    std::function<void(const std::string&)> nameAction;
};
