#pragma once

#include "gui/widgets/CellImage.h"
#include "gui/widgets/Dialog.h"
#include "profile/LevelDefinitions.h"

#include <array>

// The panel that opens over the level map when the player picks a level: it shows the level's name,
// medal and times, and starts, continues or restarts it. A press beside the panel reaches the map.
class PlayLevelWindow : public BGUI::Dialog {
public:
    explicit PlayLevelWindow(BGUI::Window& underWindow); // the screen that leaves when play starts

    void setLevel(const LevelKey& newLevel);
    void fadeOut();

    // Loads the level and hands over to its opening comic or to the play window. If the level can't be
    // loaded, this returns false and the old screen stays.
    static bool transitionToLevel(BGUI::Window& oldScreen, const LevelKey& level);

    void updateSelf() override;
    void drawBetweenWindowAndTransition() override;

private:
    void updateMedalTimeDisplay();
    void playAction();
    void restartAction();
    void drawMedalTable();

    int getTableLeft() const; // pixels from the panel's edges
    int getRowTop(int row) const;

    BGUI::Window& underWindow;
    LevelKey level;
    int medal = LevelDefinitions::noMedal;

    BGUI::TextButton* playButton;
    BGUI::TextButton* restartButton;
    BGUI::TextButton* continueButton;
    BGUI::Label* bestTimeLabel;
    std::array<BGUI::Label*, 3> medalTimeLabels; // gold, silver, bronze
    BGUI::CellImage star{"startiny"};
};
