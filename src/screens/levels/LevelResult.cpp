/*
 * Fetches a level's stored result and medal times, then rates the best time. An uncompleted level
 * keeps `noMedal`, whatever its best time holds.
 */
#include "screens/levels/LevelResult.h"

#include "profile/LevelProgress.h"
#include "profile/Options.h"

LevelResult::LevelResult(const LevelKey& level)
{
    const int difficulty = Options::instance().getDifficulty();
    LevelProgress::instance().getProgressVars(difficulty, level, completed, bestTime);
    LevelDefinitions::instance().getMedalTimes(difficulty, level, goldTime, silverTime, bronzeTime);
    if (completed)
        medal = LevelDefinitions::getMedalType(bestTime, goldTime, silverTime, bronzeTime);
}
