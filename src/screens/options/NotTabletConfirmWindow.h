#pragma once

#include "gui/widgets/Dialog.h"

// Asks whether the player uses a pen or a mouse. Its owner shows it, waits for an answer and hides
// it. The first answer after the window became visible counts.
class NotTabletConfirmWindow : public BGUI::Dialog {
public:
    NotTabletConfirmWindow();

    bool isTabletPressed() const { return tabletPressed; }
    bool isMousePressed() const { return mousePressed; }

    void messageBecomeVisible() override { tabletPressed = mousePressed = false; }

private:
    bool tabletPressed = false;
    bool mousePressed = false;
};
