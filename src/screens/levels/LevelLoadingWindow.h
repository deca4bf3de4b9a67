#pragma once

#include "gui/Window.h"
#include "profile/LevelKey.h"

// The full-screen message that shows while a level loads. Its opener calls `setLevel` and fades it in;
// the level is loaded once, when the message has been drawn in full and the screen below has gone. If
// the level cannot be loaded, the window leads back to the level map.
class LevelLoadingWindow : public BGUI::Window {
public:
    enum class From { levelStartPanel = 0, pauseWindow = 1, failureWindow = 2 };

    LevelLoadingWindow();

    void setLevel(const LevelKey& newLevel, From newOrigin);

    void updateSelf() override;
    void draw() override;

private:
    bool restartFromPause();
    void returnToMap();

    LevelKey level;
    From origin = From::levelStartPanel;
    bool shown = false;
    bool started = false;
};
