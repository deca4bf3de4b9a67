#pragma once

#include "gui/widgets/Dialog.h"

class GameWindow;

// Tells why a level was lost, and offers another try or the level map.
class FailureWindow : public BGUI::Dialog {
public:
    enum MessageType : int { eaten, timeOut, nothingSmaller };

    explicit FailureWindow(GameWindow& play);

    void setMessageType(int type); // an unknown type leaves the message as it is
    void setMessageCustom(const std::string& textKey);
    const std::string& getMessage() const;

    void retryGame();
    void goToLevelSelect();
    void goToMainMenu();

    void updateSelf() override;

private:
    GameWindow& play;
    BGUI::TextBox& messageBox;
};
