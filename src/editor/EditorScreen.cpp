#include "editor/EditorScreen.h"

#include "gui/HandOver.h"
#include "gui/ScreenNames.h"

EditorScreen::EditorScreen(const std::string& name)
{
    setName(name);
    setUseVirtCoordPos(true, true);
    setUseVirtCoordDim(true, true);
    setVirtSize(1, 1);
    setVisible(false);
}

void EditorScreen::showMainMenu()
{
    handOver(*this, ScreenName::mainMenu,
             {.out = BGUI::Transition::instantOut,
              .in = BGUI::Transition::instantIn,
              .isTogether = true,
              .seconds = 0});
}
