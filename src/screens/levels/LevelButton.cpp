/*
 * Works out, when a map page is built, what a button has to know of its level: the result at the
 * current difficulty, and whether a completion at this or a higher one exists. The lock test reads
 * the progress totals afresh at each call.
 */
#include "screens/levels/LevelButton.h"

#include "profile/LevelProgress.h"
#include "profile/Options.h"
#include "screens/levels/LevelResult.h"

LevelButton::LevelButton(const LevelDefinition& definition, int numPlayers, double pathPosition)
    : definition(definition),
      level{definition.key.name, numPlayers, definition.key.deadly},
      pathPosition(pathPosition)
{
    const LevelResult result(level);
    completed = result.completed;
    medal = result.medal;

    for (int harder = Options::instance().getDifficulty(); harder < numDifficulties; ++harder)
        for (const int players : {1, 2})
            completedHarder |= LevelProgress::instance().getLevelComplete(
                harder, {level.name, players, level.deadly});
}

bool LevelButton::lockedButtonUnlocked() const
{
    const LevelProgress& progress = LevelProgress::instance();
    const LevelDefinition::Lock& needed = definition.getLock();
    // One total that falls short keeps the level locked, however high the others are.
    const auto suffices = [&](int timed, int bronze, int silver, int gold) {
        return timed >= needed.timed && bronze >= needed.bronze && silver >= needed.silver &&
               gold >= needed.gold;
    };

    // Goes by the number of players in the definition, not by the one in `level`, to choose which
    // set of totals counts.
    if (definition.key.numPlayers == 1)
        return suffices(progress.getNumSingleTimedCompleted(), progress.getNumSingleBronzeTimed(),
                        progress.getNumSingleSilverTimed(), progress.getNumSingleGoldTimed());
    return suffices(progress.getNumTwoTimedCompleted(), progress.getNumTwoBronzeTimed(),
                    progress.getNumTwoSilverTimed(), progress.getNumTwoGoldTimed());
}
