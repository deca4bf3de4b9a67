/*
 * Works out a level's medal times and time limit for each difficulty. All the setters end in the
 * setTimesDifficulty that takes Times, which adds the slack and stores the result, so slack is
 * added just once.
 */
#include "profile/LevelDefinition.h"

#include "core/math/Numbers.h"

#include <algorithm>

using BGUI::roundToInt;

static int slot(int difficulty)
{
    // -1 becomes 0 and 9 becomes 4, so the index always fits the array.
    return std::clamp(difficulty, 0, numDifficulties - 1);
}

void LevelDefinition::setTimes(int base)
{
    // A base of 20 gives 20, 25, 35 and 46, which are stored with slack as 24, 30, 41 and 54.
    setTimes({base, roundToInt(1.15 * base) + 2, roundToInt(1.5 * base) + 5,
              roundToInt(1.9 * base) + 8});
}

void LevelDefinition::setTimes(const Times& given)
{
    for (int difficulty = 0; difficulty < numDifficulties; ++difficulty)
        setTimesDifficulty(difficulty, given);
}

void LevelDefinition::setTimesDifficulty(int difficulty, int base)
{
    // A base of 40 gives 40, 46, 60 and 76, stored as 47, 54, 70 and 88.
    setTimesDifficulty(difficulty, {base, roundToInt(1.15 * base), roundToInt(1.5 * base),
                                    roundToInt(1.9 * base)});
}

void LevelDefinition::setTimesDifficulty(int difficulty, const Times& given)
{
    const auto withRoom = [](int time) { return roundToInt(1.15 * time) + 1; };
    times[slot(difficulty)] = {withRoom(given.gold), withRoom(given.silver), withRoom(given.bronze),
                               withRoom(given.limit)};
}

void LevelDefinition::setLevelLock(const Lock& needed)
{
    locked = true;
    lock = needed;
}

const LevelDefinition::Times& LevelDefinition::getTimes(int difficulty) const
{
    return times[slot(difficulty)];
}
