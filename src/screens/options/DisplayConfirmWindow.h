#pragma once

#include "gui/widgets/Dialog.h"

// Tells the player that display changes need a restart. Its OK button also closes the options menu.
class DisplayConfirmWindow : public BGUI::Dialog {
public:
    DisplayConfirmWindow();

    void setShadeBack(bool on) { setDimming(on ? shade : undimmed); }

private:
    static constexpr double shade = 0.5;

    void okAction();
};
