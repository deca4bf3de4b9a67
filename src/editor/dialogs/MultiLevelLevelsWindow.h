#pragma once

#include "editor/dialogs/ConfirmWindow.h"
#include "editor/dialogs/FileNameWindow.h"

class Level;
class LevelEditor;

// The table of a multi-level's sub-levels. It adds, removes, orders and switches between them, and
// edits how each leads into the next. All of that takes effect at once and can't be undone.
class MultiLevelLevelsWindow : public Form {
public:
    explicit MultiLevelLevelsWindow(LevelEditor& editor);

    void setVars(); // opens the dialog on the editor's multi-level
    void updateSelf() override;

private:
    void rebuild();
    void addRow(int index, int y);
    void apply();
    void askToAdd();
    void askToRemove();
    void moveCurrent(int step);

    LevelEditor& editor;
    BGUI::ToggleButtonGroup& levelButtons;
    FileNameWindow addLevelWindow;
    ConfirmWindow confirmWindow;
};
