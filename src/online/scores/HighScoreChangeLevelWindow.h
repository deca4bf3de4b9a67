#pragma once

#include "gui/widgets/Dialog.h"

#include <vector>

namespace BGUI {
class ListBox;
}

// Lets the player pick one of the scoreboards of the current difficulty. Its owner shows it, polls
// the two flags and hides it. Levels are indices of HighScoreLevels.
class HighScoreChangeLevelWindow : public BGUI::Dialog {
public:
    HighScoreChangeLevelWindow();

    void initVars(int selectedLevel); // fills the list and clears the flags
    int getSelectedLevelIndex() const;

    void okAction() { okClicked = true; }
    void cancelAction() { cancelClicked = true; }
    bool getOkClicked() const { return okClicked; }
    bool getCancelClicked() const { return cancelClicked; }

    void updateSelf() override;

private:
    BGUI::ListBox* list;
    std::vector<int> levelOfRow;
    bool okClicked = false;
    bool cancelClicked = false;
};
