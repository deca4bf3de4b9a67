#pragma once

#include "core/Singleton.h"
#include "profile/LevelKey.h"
#include "profile/ProfileStore.h"

#include <string>
#include <vector>

struct LevelProgressItem {
    static constexpr int noTime = 7'200'000; // two hours

    LevelKey level;
    int difficulty = 0;
    int gameVersion = 0; // that made the best time
    bool completed = false;
    int bestTime = noTime; // ms
};

struct LevelProgressProfile {
    int highScoreProfileID = -1; // on the score server; -1 without one
    std::string highScoreName;
    std::string lastPlayedLevel;
    std::vector<LevelProgressItem> items;
};

// The active profile's results: which levels are won, and the best times.
class LevelProgress : public BGUI::Singleton<LevelProgress>, public ProfileStore {
public:
    // Records a result. True when it is a new one or a better time.
    bool setProgressVars(int difficulty, const LevelKey& level, bool completed, int time);

    // Returns null if there is no result. The pointer is valid until the next result is recorded.
    LevelProgressItem* getLevelProgressItem(int difficulty, const LevelKey& level);
    LevelProgressItem* getProgressVars(int difficulty, const LevelKey& level, bool& completed,
                                       int& time); // false and 0 when there is none
    bool getLevelComplete(int difficulty, const LevelKey& level);
    bool getCompletedMainGame(int difficulty, int numPlayers);
    bool getCompletedMainGameAnyDifficulty();
    bool getAnyCompletedBonusGame(int difficulty, int numPlayers);

    const std::string& getLastPlayedLevel() const { return profile.lastPlayedLevel; }
    void setLastPlayedLevel(const std::string& name) { profile.lastPlayedLevel = name; }
    LevelProgressProfile* getLevelProgressProfile() { return &profile; }

    // Victories until the other games are shown again.
    int getVictoriesUntilNag() const { return victoriesUntilNag; }
    void setVictoriesUntilNag(int victories) { victoriesUntilNag = victories; }
    void deductVictoriesUntilNag() { --victoriesUntilNag; }
    void setVictoriesUntilNagCompleted() { victoriesUntilNag = 7; }
    void setVictoriesUntilNagUncompleted() { victoriesUntilNag = 12; }

    // Does nothing: no level of this game is locked behind medals.
    void calcLevelCompletionStats() {}
    int getNumSingleTimedCompleted() const { return 0; }
    int getNumSingleBronzeTimed() const { return 0; }
    int getNumSingleSilverTimed() const { return 0; }
    int getNumSingleGoldTimed() const { return 0; }
    int getNumSingleUntimed() const { return 0; }
    int getNumTwoTimedCompleted() const { return 0; }
    int getNumTwoBronzeTimed() const { return 0; }
    int getNumTwoSilverTimed() const { return 0; }
    int getNumTwoGoldTimed() const { return 0; }
    int getNumTwoUntimed() const { return 0; }

    void update() {}

    // The score server's words for a kind of level: "one" or "two", with or without "_deadly".
    static void HSTypeToInGame(const std::string& type, int& numPlayers, bool& deadly);

    // A checksum that is stored with each time, so that an edited time is noticed.
    static int intCheck(int bestTime, const std::string& levelName);

private:
    friend class BGUI::Singleton<LevelProgress>;
    LevelProgress();
    ~LevelProgress() override;

    void clear() override;
    bool read(BGUI::XmlElement& root) override;
    BGUI::XmlElement write() const override;

    static constexpr int gameVersion = 1; // of the times that this game records

    LevelProgressProfile profile;
    int victoriesUntilNag = 10; // kept when the profile changes
};
