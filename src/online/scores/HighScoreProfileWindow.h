#pragma once

#include "online/scores/OnlineNameDialog.h"

// Creates the player's profile on the score server, and then lets the sign-in go on.
class HighScoreProfileWindow : public OnlineNameDialog {
public:
    HighScoreProfileWindow();

    void initVars(const std::string& suggestedName) { propose(suggestedName); }

private:
    ScoreRequest makeRequest(const std::string& name) const override;
    bool accept(const std::string& name, const std::string& reply) override;
    void leave() override;
};
