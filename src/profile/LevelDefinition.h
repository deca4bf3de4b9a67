#pragma once

#include "profile/Difficulty.h"
#include "profile/LevelKey.h"

#include <array>

// A level as the menus offer it, with its medal times for each difficulty.
class LevelDefinition {
public:
    struct Times { // whole seconds
        int gold = 50;
        int silver = 70;
        int bronze = 90;
        int limit = 120;
    };

    LevelDefinition(const LevelKey& key, int x, int y) : key(key), x(x), y(y) {}

    const LevelKey key;
    const int x; // of its button
    const int y;

    int getGoldTime(int difficulty) const { return getTimes(difficulty).gold; }
    int getSilverTime(int difficulty) const { return getTimes(difficulty).silver; }
    int getBronzeTime(int difficulty) const { return getTimes(difficulty).bronze; }
    int getTimeLimit(int difficulty) const { return getTimes(difficulty).limit; }

    // These set the medal times from one base time, or from a time for each medal. All add some
    // slack.
    void setTimes(int base);
    void setTimes(const Times& times);
    void setTimesDifficulty(int difficulty, int base); // stricter than setTimes with the same base
    void setTimesDifficulty(int difficulty, const Times& times);

    // How many finished levels, and how many of each medal, are needed to unlock this level.
    struct Lock {
        int timed = 0;
        int bronze = 0;
        int silver = 0;
        int gold = 0;
    };
    bool isLocked() const { return locked; }
    const Lock& getLock() const { return lock; }
    void setLevelLock(const Lock& needed);

private:
    const Times& getTimes(int difficulty) const;

    std::array<Times, numDifficulties> times;
    bool locked = false;
    Lock lock;
};
