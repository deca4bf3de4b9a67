#pragma once

#include "graphics/text/TextBlock.h"
#include "gui/Listener.h"
#include "gui/Window.h"
#include "gui/buttons/TextButton.h"

// Scrolls the credits up the screen after the last level. They lead to the notice of the bonus levels
// the first time on an installation, and to the victory window after that.
class CreditsWindow : public BGUI::Window, public BGUI::Listener {
public:
    CreditsWindow();

    // Returns whether the notice of the bonus levels is still due, and records it as shown.
    static bool showUnlockedBonus();

    void updateSelf() override;
    void draw() override;
    void messageActivate() override;
    void buttonReleased(BGUI::Button* button) override { setTransitionOut(); }

private:
    void setTransitionOut();

    BGUI::TextButton skipButton{BGUI::TextButton::normal};
    TextBlock credits;
    double scrollY = 0; // the top of the text, in pixels below the top of the window
    bool ending = false;
};
