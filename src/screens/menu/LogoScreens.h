#pragma once

#include "gui/Window.h"
#include "screens/menu/LogoScreen.h"

#include <array>
#include <cstddef>

// Plays the logos whenever it becomes visible, and then hands over to the main menu. A tap, a key or a
// game pad skips one logo. Start-up does not show it.
class LogoScreens : public BGUI::Window {
public:
    LogoScreens();

    void transitionToGameWindow();

    void updateSelf() override;
    void draw() override;
    void messageBecomeVisible() override;
    void messageBecomeInvisible() override { logos[current].stop(); }
    void messageMouseReleased(int x, int y, int button) override;
    void messageCallback(BGUI::DEvent& event) override;

private:
    void moveOn();
    void transitionToMainMenu();
    void transitionTo(const std::string& screenName);

    std::array<LogoScreen, 2> logos;
    std::size_t current = 0;
    bool isSkipRequested = false;
};
