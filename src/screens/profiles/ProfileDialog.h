#pragma once

#include "gui/widgets/Dialog.h"

#include <functional>
#include <string>

class ChangePlayerWindow;

// Base of the three profile windows. Their work writes and loads files, so it waits until the loading
// message has been drawn once. Buttons are ignored meanwhile.
class ProfileDialog : public BGUI::Dialog {
public:
    void updateSelf() override;
    void draw() override;
    void buttonReleased(BGUI::Button* button) override;

protected:
    using Dialog::Dialog;

    void afterLoadingMessage(std::function<void()> work) { pendingWork = std::move(work); }
    bool isWorkPending() const { return pendingWork != nullptr; }

    // Closes this window and reloads the list of players. Returns null if there is no list.
    ChangePlayerWindow* returnToPlayers();

    static void logFailure(const std::string& what, const std::string& name);

private:
    std::function<void()> pendingWork;
    bool isMessageDrawn = false;
};
