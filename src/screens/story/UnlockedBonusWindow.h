#pragma once

#include "gui/widgets/Dialog.h"

// Tells the player, after the first credits, that the bonus levels are open. OK leads on to the
// victory window.
class UnlockedBonusWindow : public BGUI::Dialog {
public:
    UnlockedBonusWindow();

private:
    void okAction();
};
