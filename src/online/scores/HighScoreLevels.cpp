/*
 * Builds the fixed table of scoreboards from the built-in level definitions and finds entries in
 * it. Entries are added only in the constructor, so an index stays valid as long as the table
 * exists.
 */
#include "online/scores/HighScoreLevels.h"

#include "profile/LevelDefinitions.h"

#include <algorithm>
#include <cassert>

BoardName HighScoreLevel::getBoardName() const
{
    return {level.name, ScoreRequests::levelType(level), difficultyToString(difficulty)};
}

HighScoreLevels::HighScoreLevels()
{
    const LevelDefinitions& all = LevelDefinitions::instance();
    // Pointers spare copying the lists, which therefore have to be references to lasting objects.
    const auto lists = {&all.getMainLevels(1), &all.getBonusLevels(1), &all.getMainLevels(2),
                        &all.getBonusLevels(2)};
    // Difficulty is the outer loop, so each one fills a block of equal length. With 40 built-in
    // levels, the level at place 3 has index 3 at difficulty 0 and 83 at difficulty 2.
    for (int difficulty = 0; difficulty < numDifficulties; ++difficulty) {
        for (const auto* list : lists) {
            for (const LevelDefinition& definition : *list)
                addLevel(definition.key, difficulty);
        }
    }
}

void HighScoreLevels::addLevel(const LevelKey& level, int difficulty)
{
    levels.push_back(
        {LevelDefinitions::getLevelDisplayName(level, false, true), level, difficulty});
}

const HighScoreLevel& HighScoreLevels::getLevel(int index) const
{
    // The check is absent from builds with NDEBUG, so the -1 of `findLevelIndex` has to be caught
    // by the caller.
    assert(index >= 0 && index < getNumLevels());
    return levels[static_cast<std::size_t>(index)];
}

int HighScoreLevels::findLevelIndex(const LevelKey& level, int difficulty) const
{
    const auto found = std::ranges::find_if(levels, [&](const HighScoreLevel& entry) {
        return entry.difficulty == difficulty && entry.level == level;
    });
    return found == levels.end() ? -1 : static_cast<int>(found - levels.begin());
}
