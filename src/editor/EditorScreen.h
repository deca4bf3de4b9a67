#pragma once

#include "editor/dialogs/ConfirmWindow.h"

// The base of the editors: a screen that fills the window, starts hidden and leads back to the main
// menu. app/Editors.cpp lists them.
//
// An open dialog holds edits that only its own buttons keep or drop, so the user must answer it before
// doing anything else but looking around.
class EditorScreen : public BGUI::Window {
public:
    bool anySubwindowsOpen() const { return Form::topmostDialog(*this); }
    bool insistOnDialog(); // returns whether a dialog is open, and tells the user to answer it
    void tell(const std::string& text) { confirmWindow.tell(text); }

    // Called on the visible editor when the user closes the game's window. Returns whether the game must
    // go on, for a dialog or for unsaved work.
    bool holdBackClose();

protected:
    explicit EditorScreen(const std::string& name);

    // Asks about unsaved work and returns true, or returns false without any. The answer may end the game
    // with Manager::exit.
    virtual bool askBeforeClosing() = 0;

    void showMainMenu(); // and hides the editor

    ConfirmWindow confirmWindow{*this};
};
