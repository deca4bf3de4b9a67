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
    std::optional<BGUI::Vector2d> previous = BGUI::Vector2d(); // none: players go to the starts

    // Takes its own lines out of the sub-level's.
    static Plan takeFrom(std::vector<Line>& lines, Problems& problems);
};

// Counts the food of a sub-level against what the player needs to grow from rung to rung.
class Larder {
public:
    void setGoal(double startArea, double targetArea, double growthRate);

    // `worth` is the area that counts for growth, which is more for rich food.
    void add(double area, double worth);
    void addEmitter(double area, double worthPerSecond);

    // Returns the worth that takes a player who can just eat this area on to the next rung. It is 0
    // for an area that the player never eats.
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

    std::size_t stageOf(double area) const; // the first in which it is edible, or their number

    std::vector<Stage> stages;
};

}
