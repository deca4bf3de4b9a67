#pragma once

#include "core/Singleton.h"
#include "profile/LevelDefinition.h"

#include <string>
#include <vector>

// The levels that the menus offer, in their order. The list is built in.
class LevelDefinitions : public BGUI::Singleton<LevelDefinitions> {
public:
    enum Medal { gold, silver, bronze, noMedal };

    // These return the levels for one player, or for two.
    const std::vector<LevelDefinition>& getMainLevels(int numPlayers) const;
    const std::vector<LevelDefinition>& getBonusLevels(int numPlayers) const;

    const LevelDefinition* getLevelDefinition(const LevelKey& level) const; // null when unknown

    // In milliseconds. An unknown level leaves the arguments as they are.
    void getMedalTimes(int difficulty, const LevelKey& level, int& gold, int& silver,
                       int& bronze) const;
    void getTimeLimitMS(int difficulty, const LevelKey& level, int& limit) const;

    // Times in milliseconds, compared in hundredths of a second. A time equal to a limit earns it.
    static int getMedalType(int time, int gold, int silver, int bronze);
    int getMedalType(int difficulty, const LevelKey& level, int time) const;

    static std::string getLevelDisplayName(const LevelKey& level, bool useDeadlyText = false,
                                           bool useTwoPlayerText = false);

    // Ways to lay out level buttons: on an arc in degrees, on a wave, and in rows.
    static void getButtonPos(double centreX, double centreY, double radius, double startAngle,
                             double endAngle, int count, int index, int& x, int& y);
    static void getButtonPosSine(int index, int& x, int& y);
    static void updateBonusCoordinates(int& x, int& y);

private:
    friend class BGUI::Singleton<LevelDefinitions>;
    LevelDefinitions();
    ~LevelDefinitions() = default;

    std::vector<LevelDefinition> mainOnePlayer;
    std::vector<LevelDefinition> bonusOnePlayer;
    std::vector<LevelDefinition> mainTwoPlayers;
    std::vector<LevelDefinition> bonusTwoPlayers;
};
