#pragma once

#include "gui/widgets/Dialog.h"

// Asks over the main menu whether to leave the game. After a yes the game ends when both have faded.
class ConfirmExitWindow : public BGUI::Dialog {
public:
    ConfirmExitWindow();

    void transitionFinished(bool isIn) override;

private:
    void yesAction();
    void noAction();

    bool exiting = false;
};
