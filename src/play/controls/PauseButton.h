#pragma once

#include "gui/buttons/GraphicButton.h"

// The pause button in the top right corner. As a button it hears only the first finger, which may be
// busy steering, so it also watches the touches for a short tap by any other finger.
class PauseButton : public BGUI::GraphicButton {
public:
    PauseButton();

    bool takeTouch(const BGUI::DEvent& event); // returns whether it began or ended on the button
    void advanceTap();                         // once an update
    bool wasTapped() const { return tapped; }
    void forgetTap() { pressed = tapped = false; }

private:
    bool pressed = false;
    bool tapped = false;
    double pressTime = 0; // seconds
};
