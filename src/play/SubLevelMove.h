#pragma once

#include "play/Players.h"

#include <optional>
#include <vector>

class Level;
class MultiLevel;
class PlayCameras;

// Carries play into the next sub-level: the players are rebuilt there at its scale, and large
// creatures, paths, areas and the cameras follow them. While both sub-levels are shown, the old
// creatures mirror the new ones.
class SubLevelMove {
public:
    struct Settings {
        double minTransferArea = 0; // smaller creatures stay behind
        bool direct = false;        // a jump that the player does not see, as to a saved position
        std::optional<BGUI::Vector2d> position; // for the players, wherever they were
    };

    // The multi-level must have a next sub-level.
    void begin(MultiLevel& levels, Players& players, PlayCameras& cameras,
               const Settings& settings);
    void updateOldGooUpdaters(const MultiLevel& levels, const Players& players); // once a frame
    // In a leap in scale the players grow from their old size to the new one before all eyes, and part on
    // the way to their own starts.
    void growInLeap(const MultiLevel& levels, const Players& players,
                    PlayCameras& cameras); // after their update
    void clear();

private:
    void placeOldLevel(Level& level, const BGUI::Vector2d& offset);
    void putBackEntryOffset();

    std::vector<Players::Creature> oldZodiDeds;
    std::vector<Players::Creature> transferredEatenEntities; // still in the old mouths
    std::vector<BGUI::Vector2d> waysToStarts;                // of the players in a leap in scale
    double leapProgress = 1;                                 // of their growth; 1 when it is over

    // When players go to a start, the sub-level that they leave is shown around them there. It gets its
    // own entry offset back when it is no longer shown.
    Level* displacedLevel = nullptr;
    BGUI::Vector2d entryOffset; // of the displaced level
};
