#pragma once

#include "online/scores/OnlineNameDialog.h"

// Renames the player's profile on the score server. It is opened from the scoreboard and leads back.
class HighScoreChangeProfileWindow : public OnlineNameDialog {
public:
    HighScoreChangeProfileWindow();

    void initVars(); // proposes the present name

private:
    ScoreRequest makeRequest(const std::string& name) const override;
    bool accept(const std::string& name, const std::string& reply) override;
    void leave() override;
};
