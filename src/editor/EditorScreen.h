#pragma once

#include "gui/Window.h"

// The base of the editors: a screen that fills the window, starts hidden and leads back to the main
// menu. app/Editors.cpp lists them.
class EditorScreen : public BGUI::Window {
public:
    // Called on the visible editor when the user closes the game's window. An editor with unsaved
    // work asks about it and returns true; it ends the game itself, with Manager::exit.
    virtual bool holdBackClose() = 0;

protected:
    explicit EditorScreen(const std::string& name);

    void showMainMenu(); // and hides the editor
};
