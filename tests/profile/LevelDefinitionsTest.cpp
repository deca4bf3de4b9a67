#include "profile/LevelDefinitions.h"

#include "support/GameFolders.h"
#include "support/Texts.h"

#include <gtest/gtest.h>

#include <utility>

TEST(LevelDefinitionsTest, MedalTimesFollowTheDifficulty)
{
    struct Case {
        LevelKey level;
        int difficulty;
        int gold, silver, bronze, limit;
    };
    const Case cases[] = {
        {{"sink1part1", 1}, 4, 95, 111, 148, 190}, {{"lobster1", 1}, 2, 53, 63, 85, 109},
        {{"lobster1", 1}, 3, 55, 63, 83, 103},     {{"lobster1", 1}, 4, 57, 65, 86, 108},
        {{"manatee1", 2}, 0, 13, 17, 24, 32},      {{"crab1", 1}, 0, 127, 148, 196, 251},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.level.name);
        const LevelDefinition* level = LevelDefinitions::instance().getLevelDefinition(c.level);
        ASSERT_TRUE(level);
        EXPECT_EQ(level->getGoldTime(c.difficulty), c.gold);
        EXPECT_EQ(level->getSilverTime(c.difficulty), c.silver);
        EXPECT_EQ(level->getBronzeTime(c.difficulty), c.bronze);
        EXPECT_EQ(level->getTimeLimit(c.difficulty), c.limit);
    }
}

TEST(LevelDefinitionsTest, LevelsAreFoundByTheirWholeKey)
{
    const LevelDefinitions& levels = LevelDefinitions::instance();
    EXPECT_TRUE(levels.getLevelDefinition({"junk1", 1, true}));
    EXPECT_FALSE(levels.getLevelDefinition({"junk1", 1, false}));
    EXPECT_FALSE(levels.getLevelDefinition({"sink1part1", 1, true}));
    EXPECT_FALSE(levels.getLevelDefinition({"Sink1part1", 1}));
    EXPECT_EQ(levels.getLevelDefinition({"sink1part1", 2})->getGoldTime(0), 86);

    int gold = 1;
    int silver = 2;
    int bronze = 3;
    levels.getMedalTimes(0, {"nowhere", 1}, gold, silver, bronze);
    EXPECT_EQ(gold + silver + bronze, 6);
    levels.getMedalTimes(0, {"jump1", 1}, gold, silver, bronze);
    EXPECT_EQ(gold, 24'000);
}

TEST(LevelDefinitionsTest, ATimeEqualToALimitEarnsItsMedal)
{
    const std::pair<int, int> cases[] = {
        {95'000, LevelDefinitions::gold},    {95'004, LevelDefinitions::gold},
        {95'005, LevelDefinitions::silver},  {111'000, LevelDefinitions::silver},
        {148'000, LevelDefinitions::bronze}, {148'010, LevelDefinitions::noMedal}};
    for (const auto& [time, medal] : cases) {
        EXPECT_EQ(LevelDefinitions::getMedalType(time, 95'000, 111'000, 148'000), medal) << time;
        EXPECT_EQ(LevelDefinitions::instance().getMedalType(0, {"sink1part1", 1}, time), medal);
    }
}

TEST(LevelDefinitionsTest, NamesSayWhatIsAskedFor)
{
    const support::GameFolders folders;
    const support::Texts texts{
        {"junk1_level", "Junk%1%%2%"}, {"deadlyname", ", deadly"}, {"twoplayername", ", for two"}};
    const auto nameOf = &LevelDefinitions::getLevelDisplayName;
    EXPECT_EQ(nameOf({"junk1", 2, true}, false, false), "Junk");
    EXPECT_EQ(nameOf({"junk1", 2, true}, false, true), "Junk, for two");
    EXPECT_EQ(nameOf({"junk1", 2, true}, true, true), "Junk, deadly, for two");
    EXPECT_EQ(nameOf({"junk1", 1, false}, true, true), "Junk");
    EXPECT_EQ(nameOf({"nowhere", 1}, false, false), "#####");
}

TEST(LevelDefinitionsTest, EveryLevelIsInTheList)
{
    const LevelDefinitions& levels = LevelDefinitions::instance();
    for (const int players : {1, 2}) {
        EXPECT_EQ(levels.getMainLevels(players).size(), 56u);
        EXPECT_EQ(levels.getBonusLevels(players).size(), 15u);
        for (const auto* list : {&levels.getMainLevels(players), &levels.getBonusLevels(players)}) {
            for (const LevelDefinition& level : *list) {
                EXPECT_EQ(levels.getLevelDefinition(level.key), &level) << level.key.name;
                EXPECT_LT(level.getGoldTime(0), level.getSilverTime(0)) << level.key.name;
                EXPECT_FALSE(level.isLocked());
            }
        }
    }
}
