#pragma once

#include "gui/widgets/Dialog.h"
#include "online/scores/HighScoreChangeLevelWindow.h"
#include "online/scores/ScoreConnection.h"
#include "online/scores/ScoreReplies.h"

#include <array>
#include <string>
#include <vector>

struct HighScoreValue {
    int rank = 0;
    std::string playerName;
    int score = 0; // milliseconds
};

// The online scoreboard: one page of the best times of one level. It opens at the player's own rank.
class HighScoreWindow : public BGUI::Dialog {
public:
    static constexpr int rowsPerPage = 14;
    using Rows = std::array<HighScoreValue, rowsPerPage>;

    HighScoreWindow();

    // Returns the board, prepared for being opened; null if it is not among the screens.
    static HighScoreWindow* findAndInit();
    void initVars();

    // For the next opening. A level that has no scoreboard changes nothing.
    void setSelectedLevel(const LevelKey& level);
    const Rows& getRows() const { return rows; }

    void okAction();
    void changePlayerNameAction();
    void changeLevelAction();

    // These do nothing while a request runs or an error is shown.
    void goToTopAction() { turnTo(1); }
    void goUpAction() { turnTo(firstRank - rowsPerPage); }
    void goDownAction() { turnTo(firstRank + rowsPerPage); }

    void updateSelf() override;
    void draw() override;

private:
    void addArrow(const char* cell, int y, const std::string& tooltip,
                  void (HighScoreWindow::*action)());
    void startAgain();
    void updatePicker();
    void fetchRank();
    void turnTo(int rank);
    void fillRows(const std::vector<ScoreReplies::Place>& places);
    void drawRow(int index) const;

    BGUI::Label* difficultyLabel;
    BGUI::TextButton* levelButton;
    ScoreConnection connection;
    HighScoreChangeLevelWindow picker;

    Rows rows;
    int selectedLevel = 0; // an index of HighScoreLevels
    int firstRank = 1;
    bool needsRank = false; // the next update asks for it
};
