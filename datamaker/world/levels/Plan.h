#pragma once

#include "core/math/Vector2d.h"
#include "datamaker/Lines.h"

#include <optional>
#include <string>
#include <vector>

namespace datamaker {

// The sizes of creatures that sub-levels are built around, and how far each may differ from its rung.
inline constexpr double rungs[] = {750, 1400, 2550, 4700, 8700, 16000};
inline constexpr double rungScatter = 0.1;

// How a sub-level ends and how it joins the one before. The game keeps this in the file of the level.
struct Plan {
    double targetArea = 12500;
    int targetSpecials = -1;

    // Where the origin of the sub-level before lies in this one. Without it the players arrive at the
    // starts.
    std::optional<BGUI::Vector2d> previous = BGUI::Vector2d();

    // Removes the lines that belong to the plan from those of the sub-level, and reads them.
    static Plan takeFrom(std::vector<Line>& lines, Problems& problems);
};

// Counts the food of a sub-level against what the player needs to grow from rung to rung.
class Larder {
public:
    void setGoal(double startArea, double targetArea, double growthRate);

    // `worth` is the area that counts for growth; for rich food it is more than the creature's own.
    void add(double area, double worth);
    void addEmitter(double area, double worthPerSecond);

    // Returns the worth that a player who can only just eat this area needs to reach the next rung. It
    // is 0 for an area that the player can never eat.
    double neededOf(double area) const;

    std::string report() const;

private:
    struct Stage {
        double from, to; // the player's area
        double needed;
        int count = 0;
        double offered = 0;
        double emittedPerSecond = 0;
    };

    // Returns the index of the first stage in which the area is edible, or the number of stages.
    std::size_t stageOf(double area) const;

    std::vector<Stage> stages;
};

}
