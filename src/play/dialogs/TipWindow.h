#pragma once

#include "gui/widgets/Dialog.h"

#include <string>

namespace BGUI {
class ChunkedImageWindow;
}
class GameWindow;

// Interrupts play with a text and an optional picture. Scripts fill it in, and the play window,
// whose child it is, brings it up. It lays itself out when it becomes active.
class TipWindow : public BGUI::Dialog {
public:
    explicit TipWindow(GameWindow& play);

    void setTipTitle(const std::string& title) { tipTitle = title; } // kept, but never shown
    void setTipText(const std::string& text) { tipText = text; }
    void setTipImage(const std::string& name) { tipImage = name; } // of the graphics folder
    const std::string& getTipTitle() const { return tipTitle; }
    const std::string& getTipText() const { return tipText; }
    const std::string& getTipImage() const { return tipImage; }
    void clearTipVars();

    void setupWindows();
    void resumeGame();
    void dismiss(); // closes it at once and clears its texts

    void updateSelf() override;
    void messageActivate() override { setupWindows(); }
    void messageBecomeInvisible() override;
    void messageCallback(BGUI::DEvent& event) override;

private:
    void loadTipImage();
    void standBelowPlayer();

    GameWindow& play;
    BGUI::TextBox& textBox;
    BGUI::ChunkedImageWindow& imageWindow;
    BGUI::TextButton& continueButton;
    std::string tipTitle;
    std::string tipText;
    std::string tipImage;
};
