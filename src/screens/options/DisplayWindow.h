#pragma once

#include "profile/DisplayModes.h"
#include "screens/options/OptionsSubWindow.h"

#include <vector>

namespace BGUI {
class ListBox;
}

// Sets resolution, colour depth, full screen, detail, cursor and split screen. The options menu keeps
// its button hidden on this platform. High detail and the cursor apply at once; for most of the rest
// the window tells the player to restart the game or the level.
class DisplayWindow : public OptionsSubWindow {
public:
    DisplayWindow();

    bool listBoxResolutionIsOurResolution() const; // whether the selected size is the window's
    void setFullScreenCheckBox();                  // by the window as it is, not as it is saved

    void updateSelf() override;
    void messageBecomeVisible() override;
    void itemSelected(Window* widget, int index) override;

private:
    void okAction() override;
    void fullScreenChanged();
    void setDisplayOptions(); // stores the choices and writes the settings file
    void repopulateDisplayModeListBox(bool windowed);
    void setCorrectColour32State();
    const BrenmoDisplayMode* selectedMode() const; // null without a selection

    BGUI::ListBox* resolutions;
    std::vector<BrenmoDisplayMode> modes; // one for each row
    BGUI::CheckBox* colour32;
    BGUI::CheckBox* highDetail;
    BGUI::CheckBox* customCursor;
    BGUI::CheckBox* fullScreen;
    BGUI::CheckBox* splitScreen;
    BGUI::CheckBox* horizontalSplit;
    bool needsGameRestart = false;
    bool needsLevelRestart = false;
};
