#pragma once

#include "core/Singleton.h"
#include "profile/LevelKey.h"

#include <vector>

// The fastest time that the score server accepts for a level from older versions of the game.
struct HighScoreLimit {
    LevelKey level;
    int beforeGameVersion = 0;
    int limitTime = 0; // milliseconds
};

// The score server's last list of limits. It belongs to no profile, is fetched once in a run, and is
// saved when the service ends.
class HighScoreLimits : public BGUI::Singleton<HighScoreLimits> {
public:
    void resetLimits() { limits.clear(); }
    void addLimit(const HighScoreLimit& limit) { limits.push_back(limit); }

    bool shouldFetchNewLimits() const { return !fetched; }
    void doneFetching() { fetched = true; }

    // Raises each best time of the active profile that breaks a limit to that limit.
    void runLimiter() const;

private:
    friend class BGUI::Singleton<HighScoreLimits>;
    HighScoreLimits() { load(); }
    ~HighScoreLimits() { save(); }

    void load();
    void save() const;

    std::vector<HighScoreLimit> limits;
    bool fetched = false; // in this run
};
