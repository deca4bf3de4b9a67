/*
 * Sets up a hidden screen of full size and guards the way out of it: an open dialog or unsaved
 * work holds the game open.
 */
#include "editor/EditorScreen.h"

#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"

EditorScreen::EditorScreen(const std::string& name)
{
    setName(name);
    setUseVirtCoordPos(true, true);
    setUseVirtCoordDim(true, true);
    setVirtSize(1, 1);
    setVisible(false);
}

bool EditorScreen::insistOnDialog()
{
    if (!anySubwindowsOpen())
        return false;
    if (!confirmWindow.isVisible()) // or its question would be lost
        confirmWindow.tell("Answer the open dialog first.");
    return true;
}

bool EditorScreen::holdBackClose()
{
    // The order matters: while a dialog is open, askBeforeClosing() is not called, so its question
    // can't come on top of the unanswered one.
    if (!insistOnDialog() && !askBeforeClosing())
        return false;
    BGUI::Manager::instance().setConsolePromptOpen(false); // it would take the keys
    return true;
}

void EditorScreen::showMainMenu()
{
    handOver(*this, ScreenName::mainMenu,
             {.out = BGUI::Transition::instantOut,
              .in = BGUI::Transition::instantIn,
              .isTogether = true,
              .seconds = 0});
}
