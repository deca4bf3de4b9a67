#pragma once

#include "core/Singleton.h"
#include "online/scores/ScoreRequests.h"
#include "profile/LevelKey.h"

#include <string>
#include <vector>

// One scoreboard: a level at one difficulty.
struct HighScoreLevel {
    std::string displayName;
    LevelKey level;
    int difficulty = 0;

    BoardName getBoardName() const;
};

// Every scoreboard: the built-in levels at the first difficulty, then at the second, and so on.
// Others refer to an entry by its index.
class HighScoreLevels : public BGUI::Singleton<HighScoreLevels> {
public:
    int getNumLevels() const { return static_cast<int>(levels.size()); }
    const HighScoreLevel& getLevel(int index) const;                 // the index must be valid
    int findLevelIndex(const LevelKey& level, int difficulty) const; // -1 if there is none

private:
    friend class BGUI::Singleton<HighScoreLevels>;
    HighScoreLevels();
    ~HighScoreLevels() = default;

    void addLevel(const LevelKey& level, int difficulty);

    std::vector<HighScoreLevel> levels;
};
