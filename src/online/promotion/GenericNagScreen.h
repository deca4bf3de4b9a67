#pragma once

#include "graphics/images/ChunkedImage.h"
#include "gui/Listener.h"
#include "gui/Window.h"
#include "gui/buttons/TextButton.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/FancyWindow.h"
#include "online/promotion/ScreenshotStrip.h"
#include "online/promotion/TalkingGoldfish.h"

#include <memory>
#include <optional>
#include <string>

// Recommends one of the maker's other games after a victory: the goldfish talks about it above a strip
// of screenshots. Its own pictures are in memory only while it is visible.
class GenericNagScreen : public BGUI::Window, public BGUI::Listener {
public:
    GenericNagScreen();

    // Both are set before the screen is shown. Without a game it goes straight on, and without a next
    // window the application ends.
    void setNagScreenType(int newType) { type = newType; } // see SiblingGame::find
    void setMaybeLaterWindow(BGUI::Window* window) { maybeLaterWindow = window; }

    // There is no order page: the query is only kept, and nothing is left to open at shutdown.
    void setVarString(const std::string& query) { varString = query; }
    static void launchOrderIfNeeded() {}

    void updateSelf() override;
    void draw() override;
    void drawBetweenWindowAndTransition() override;
    void messageBecomeVisible() override;
    void messageBecomeInvisible() override;
    void transitionFinished(bool isIn) override;
    void buttonReleased(BGUI::Button* button) override;

private:
    enum class Speech { waiting, fadingOut, fadingIn };

    void addButton(BGUI::TextButton& button, const char* key, const std::string& tooltip, int side);
    void addTextBox(BGUI::TextBox& box, double x, double y, double width, double height);
    void updateSpeech();
    void startSpeechPhase(Speech phase, double seconds);
    std::string getNextTalkingString();
    void leave();

    BGUI::TextButton getOtherGameButton{BGUI::TextButton::normal};
    BGUI::TextButton maybeLaterButton{BGUI::TextButton::normal};
    BGUI::TextBox titleBox{alignCentre, alignCentre};
    BGUI::TextBox speechBox{alignCentre, alignCentre};
    std::unique_ptr<BGUI::FancyWindow> outsideFrame; // around a screen smaller than the display
    std::optional<BGUI::ChunkedImage> background;
    ScreenshotStrip strip;
    TalkingGoldfish goldfish;

    int type = 0;
    const SiblingGame* game = nullptr; // of the type, while the screen is visible
    BGUI::Watch<BGUI::Window> maybeLaterWindow;
    bool exitWhenFadedOut = false;
    std::string varString;

    Speech speech = Speech::waiting;
    double speechTimeLeft = 0; // seconds of that phase
    int talkingLine = 0;       // from 1; 0 before the first
};
