#pragma once

#include "gui/widgets/Dialog.h"

class GameWindow;

// The pause menu above the play window, which opens it with setPauseTransition.
class GamePaused : public BGUI::Dialog {
public:
    explicit GamePaused(GameWindow& play);

    // The same keys and pad buttons pause and resume.
    static bool isPauseKey(const BGUI::DEvent& event);
    static bool isPadPausePressed();

    void resumeGame();
    void retryGame();

    void updateSelf() override;
    void messageCallback(BGUI::DEvent& event) override;

private:
    void openOptions();
    void openLevelSelect();
    void leavePlayFor(const std::string& screenName);

    GameWindow& play;
};
