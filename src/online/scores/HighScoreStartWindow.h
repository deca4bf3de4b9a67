#pragma once

#include "gui/Window.h"
#include "online/scores/ScoreConnection.h"
#include "screens/ScoreEntry.h"

#include <optional>
#include <string>

// Signs the player in before a scoreboard is shown: checks the online name, fetches the limits once
// in a run, and uploads the best times that the server lacks. It shows only the progress dialog.
class HighScoreStartWindow : public BGUI::Window, public ScoreEntry {
public:
    enum class Step { checkProfile = 0, fetchProfileScores = 4 }; // where a sign-in can begin

    HighScoreStartWindow();

    void enterFrom(BGUI::Window& screen) override;
    void initVars(Step first); // the step runs once the window is shown

    void updateSelf() override;

private:
    // In the order in which they run.
    void checkProfile();
    void fetchLimits();
    void fetchProfileScores();
    void sendScores(const ScoreUpload& upload);

    void goToHighScoreProfile(const std::string& suggestedName);
    void goToHighScoreWindow();

    ScoreConnection connection;
    std::optional<Step> firstStep; // until it has run
};
