#pragma once

#include "gui/widgets/Dialog.h"

#include <string>

// The dialog that says that the score server is being contacted, or what went wrong. It has one
// button; the owner polls it and decides what it means.
class ConnectHighScoreWindow : public BGUI::Dialog {
public:
    ConnectHighScoreWindow();

    void initVars(); // for a new exchange: the animated text and "Cancel"
    void setConnectingToServerAnim();
    void setProgressLabel(const std::string& text); // stops the animation
    void setButtonText(const std::string& text);
    bool getButtonPressed() const { return buttonWasReleased; } // since `initVars`

    void updateSelf() override;

private:
    void showAnimationStep();

    BGUI::TextBox* message;
    BGUI::TextButton* button;
    bool buttonWasReleased = false;
    bool animating = true;
    int animationStep = 0;
    double stepTime = 0; // seconds
};
