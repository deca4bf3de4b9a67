#pragma once

#include "gui/Listener.h"
#include "gui/Window.h"
#include "screens/Promotions.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// Shows the downloaded splash ad, fitted to the screen, with an invisible button on each of its
// areas. It ignores the player for a moment at first, so that a touch meant for the menu does nothing.
class SplashAdWindow : public BGUI::Window, public BGUI::Listener, public Promotions {
public:
    SplashAdWindow();
    ~SplashAdWindow() override;

    bool hasSplashToShow() const override;
    void beginSplash() override;

    void init();   // lays the window out for the ad that is ready
    void finish(); // frees the ad's picture

    bool canExitWindow() const; // the next two do nothing unless this holds
    void dismissWindow();
    void urlButtonAction(const std::string& address);

    // With an address set, the game ends when the ad is dismissed, and shutdown opens the address.
    static void setLaunchURLOnExit(const std::string& address) { launchAddress = address; }
    static void launchURLIfNeeded();

    void updateSelf() override;
    void draw() override;
    void messageCallback(BGUI::DEvent& event) override;
    void transitionFinished(bool isIn) override;
    void buttonReleased(BGUI::Button* button) override;

private:
    void returnToMenu();
    void drawPicture() const;
    void drawButtonStatusOverlay() const;

    static inline std::optional<std::string> launchAddress;

    std::vector<std::unique_ptr<BGUI::Button>> buttons; // in the order of the ad's areas
    float pictureLeft = 0;                              // screen pixels, from the window's corner
    float pictureTop = 0;
    float scale = 1;     // screen pixels for each pixel of the picture
    double timeOpen = 0; // seconds since the in transition ended
};
