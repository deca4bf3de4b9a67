#pragma once

#include "gui/widgets/Dialog.h"
#include "profile/LevelKey.h"

// Asks whether to restart a level or to continue it from its saved position. Its owner shows it, waits
// for an answer and hides it. The first answer after the window became visible counts.
class LevelSelectContinueWindow : public BGUI::Dialog {
public:
    LevelSelectContinueWindow();

    void setLevel(const LevelKey& level);
    bool isRestartPressed() const { return restartPressed; }
    bool isContinuePressed() const { return continuePressed; }

    void updateSelf() override;
    void messageBecomeVisible() override { restartPressed = continuePressed = false; }

private:
    BGUI::TextBox* question;
    bool restartPressed = false;
    bool continuePressed = false;
};
