/*
 * Checks how levels are found by their key, which times earn which medal, and how levels are
 * named. The first test builds a definition of its own; the others use the shared definitions or
 * static functions. A definition holds its times in seconds, while getMedalTimes hands them out in
 * milliseconds, the unit in which played times are judged.
 */
#include "profile/LevelDefinitions.h"

#include "support/GameFolders.h"
#include "support/Texts.h"

#include <gtest/gtest.h>

#include <set>
#include <utility>

TEST(LevelDefinitionsTest, ADifficultyMayHaveMedalTimesOfItsOwn)
{
    constexpr int easy = 0, hard = 3, beyondTheHardest = 99;
    LevelDefinition level({"reef", 1}, 0, 0);
    level.setTimes(100);
    const int usual = level.getGoldTime(easy);
    EXPECT_GE(usual, 100) << "nobody could win gold";

    // Only difficulty 3 gets a time of its own. Its neighbours 2 and 4, and even 99, fall back to
    // the general one, so a number beyond the hardest is no error.
    level.setTimesDifficulty(hard, 50);
    EXPECT_LT(level.getGoldTime(hard), usual);
    EXPECT_EQ(level.getGoldTime(hard - 1), usual);
    EXPECT_EQ(level.getGoldTime(hard + 1), usual);
    EXPECT_EQ(level.getGoldTime(beyondTheHardest), usual);
}

// A key has the level's name, the number of players, and whether a single bite is deadly.
TEST(LevelDefinitionsTest, LevelsAreFoundByTheirWholeKey)
{
    const LevelDefinitions& levels = LevelDefinitions::instance();
    // Deadliness is part of the key: this level is found only with the flag, and the next but one
    // only without it. Upper and lower case count as well.
    EXPECT_TRUE(levels.getLevelDefinition({"junk1", 1, true}));
    EXPECT_FALSE(levels.getLevelDefinition({"junk1", 1, false}));
    EXPECT_FALSE(levels.getLevelDefinition({"sink1part1", 1, true}));
    EXPECT_FALSE(levels.getLevelDefinition({"Sink1part1", 1}));
    // Pointers are compared, so each number of players needs a definition of its own.
    EXPECT_NE(levels.getLevelDefinition({"sink1part1", 2}),
              levels.getLevelDefinition({"sink1part1", 1}));
}

// Definitions have them in seconds.
TEST(LevelDefinitionsTest, MedalTimesComeInMilliseconds)
{
    const LevelDefinitions& levels = LevelDefinitions::instance();
    int gold = 0, silver = 0, bronze = 0;
    levels.getMedalTimes(0, {"jump1", 1}, gold, silver, bronze);
    EXPECT_EQ(gold, levels.getLevelDefinition({"jump1", 1})->getGoldTime(0) * 1000);
}

// A safeguard: the game asks only for the times of levels on its map.
TEST(LevelDefinitionsTest, AnUnknownLevelChangesNoMedalTimes)
{
    int gold = 1, silver = 2, bronze = 3;
    LevelDefinitions::instance().getMedalTimes(0, {"nowhere", 1}, gold, silver, bronze);
    EXPECT_EQ(gold, 1);
    EXPECT_EQ(silver, 2);
    EXPECT_EQ(bronze, 3);
}

// Times are compared in hundredths of a second, as players see them.
TEST(LevelDefinitionsTest, ATimeEqualToALimitEarnsItsMedal)
{
    const LevelKey level = {"sink1part1", 1};
    int gold = 0;
    int silver = 0;
    int bronze = 0;
    LevelDefinitions::instance().getMedalTimes(0, level, gold, silver, bronze);

    // With gold at 60,000, a time of 60,004 still rounds to 60.00 seconds and earns gold, but
    // 60,005 rounds to 60.01 and gets silver. Ten more than bronze is a full hundredth too slow.
    const std::pair<int, int> cases[] = {
        {gold, LevelDefinitions::gold},       {gold + 4, LevelDefinitions::gold},
        {gold + 5, LevelDefinitions::silver}, {silver, LevelDefinitions::silver},
        {bronze, LevelDefinitions::bronze},   {bronze + 10, LevelDefinitions::noMedal},
    };
    for (const auto& [time, medal] : cases) {
        // Both overloads have to agree: one is given the limits, the other finds them by the key.
        EXPECT_EQ(LevelDefinitions::getMedalType(time, gold, silver, bronze), medal) << time;
        EXPECT_EQ(LevelDefinitions::instance().getMedalType(0, level, time), medal) << time;
    }
}

// The last two arguments ask for the words "deadly" and "for two", which only levels of that kind get.
TEST(LevelDefinitionsTest, TheNameOfALevelCanSayThatItIsDeadlyOrForTwo)
{
    const support::GameFolders folders;
    // %1% is the place of the word for deadly, %2% of the one for two players. A word that isn't
    // asked for or doesn't apply leaves its place empty.
    const support::Texts texts{
        {"junk1_level", "Junk%1%%2%"}, {"deadlyname", ", deadly"}, {"twoplayername", ", for two"}};
    const auto nameOf = &LevelDefinitions::getLevelDisplayName;
    EXPECT_EQ(nameOf({"junk1", 2, true}, false, false), "Junk");
    EXPECT_EQ(nameOf({"junk1", 2, true}, false, true), "Junk, for two");
    EXPECT_EQ(nameOf({"junk1", 2, true}, true, true), "Junk, deadly, for two");
    EXPECT_EQ(nameOf({"junk1", 1, false}, true, true), "Junk");
    EXPECT_EQ(nameOf({"nowhere", 1}, false, false), "#####");
}

TEST(LevelDefinitionsTest, EveryLevelOfTheMenusIsOpenAndHasEasierMedalsForSlowerTimes)
{
    const LevelDefinitions& levels = LevelDefinitions::instance();
    for (const int players : {1, 2}) {
        for (const auto* list : {&levels.getMainLevels(players), &levels.getBonusLevels(players)}) {
            EXPECT_FALSE(list->empty());
            for (const LevelDefinition& level : *list) {
                SCOPED_TRACE(level.key.name);
                // The lookup has to return this very object, so a second definition with the same
                // key would be noticed.
                EXPECT_EQ(levels.getLevelDefinition(level.key), &level);
                EXPECT_FALSE(level.isLocked()) << "it waits for medals that the game doesn't count";
                for (int difficulty = 0; difficulty < numDifficulties; ++difficulty) {
                    // The limits must differ, because no time could lie between equal ones and the
                    // easier medal could not be won.
                    EXPECT_LT(level.getGoldTime(difficulty), level.getSilverTime(difficulty));
                    EXPECT_LT(level.getSilverTime(difficulty), level.getBronzeTime(difficulty));
                    EXPECT_LT(level.getBronzeTime(difficulty), level.getTimeLimit(difficulty));
                }
            }
        }
    }
}

TEST(LevelDefinitionsTest, TimesDependOnTheLevelThePlayersAndTheDifficulty)
{
    std::set<int> ofLevels;
    bool dependOnPlayers = false, dependOnDifficulty = false;
    const LevelDefinitions& levels = LevelDefinitions::instance();
    for (const LevelDefinition& level : levels.getMainLevels(1)) {
        // Null if the level doesn't exist for two, in which case it is passed over below.
        const LevelDefinition* const forTwo = levels.getLevelDefinition({level.key.name, 2});
        ofLevels.insert(level.getGoldTime(0));
        dependOnPlayers |= forTwo && forTwo->getGoldTime(0) != level.getGoldTime(0);
        // Stays true once set, so a single level that differs is enough.
        dependOnDifficulty |= level.getGoldTime(numDifficulties - 1) != level.getGoldTime(0);
    }
    EXPECT_GT(ofLevels.size(), 1u);
    EXPECT_TRUE(dependOnPlayers);
    EXPECT_TRUE(dependOnDifficulty);
}
