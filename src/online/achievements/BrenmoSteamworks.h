/*
 * Satisfies the Achievements interface with empty bodies, so code that reports progress can run
 * unchanged where there is nothing to report to. Calls through an Achievements reference reach the
 * methods marked override; the others need the concrete type. The class has no fields, so no call
 * influences a later one and their order is free.
 */
#pragma once

#include "profile/Achievements.h"

#include <string>
#include <vector>

// A forward declaration is enough while levels are only passed by reference. A body that reads one
// needs the full definition.
class LevelDefinition;

namespace BGUI {

// A level as the achievement checks name it.
struct BSHighScoreLevel {
    std::string levelName;
    bool flag = false;
    int firstValue = 0;
    int secondValue = 0;
};

// The platform's service for achievements, statistics and leaderboards. This platform has none, so
// every operation does nothing and gives a neutral answer.
class BrenmoSteamworks final : public Achievements {
public:
    using Name = const std::string&;
    using Levels = const std::vector<LevelDefinition>&;

    void init() {}
    void update() override {}
    void finish() {}
    void readXml() {}
    void writeXml() {}

    bool getOverlayActive() const override { return false; }
    void addTotalEaten(int count) override {}
    // Stays 0 whatever addTotalEaten was given, so it can't serve as a counter.
    int getTotalEaten() const override { return 0; }
    void calculateAndReportAll() override {}

    // Achievements.
    void calculateAndReportAchievements() {}
    void setAchievement(Name name, bool achieved) {}
    void checkRemoteAchievement(Name name) {}
    void setRemoteAchievementUnlocked(Name name, bool unlocked) {}
    bool getRemoteAchievementUnlocked(Name name) const { return false; }
    void fillRemoteAchievementMap() {}
    void setupAchievementLevels() {}
    void checkLevelAchievement(Name name, const std::vector<BSHighScoreLevel>& levels) {}
    void checkMainLevelsAchievement(Name name, int, Levels levels) {}
    int checkStarsAchievementHelper(int, Levels levels) { return 0; }
    void checkStarsAchievement(Name name, int) {}

    // Statistics.
    int setStat(Name name, int value) { return 0; }
    // Leaves `value` untouched, so a caller must initialise it before reading it.
    int getStat(Name name, int& value) const { return 0; }

    // Leaderboards.
    void calculateAndReportAllLeaderboards() {}
    void setReportObjectsEatenWhenFree() {}
    void reportLeaderboardObjectsEaten() {}
    void reportLeaderboardLevel(const LevelDefinition& level) {}
    void reportLeaderboardCategory(Name name, int) {}
};

}
