#pragma once

#include "datamaker/world/levels/Draft.h"

namespace datamaker {

// Where players can get to from the start. Only walls stop them: they swim round those or leap over
// them, and eat whatever else is in their way.
class Reach {
public:
    Reach(const Draft& draft, const BGUI::Vector2d& start);

    // Returns whether players can touch something that fills this box.
    bool touches(const WorldBox& box) const;

private:
    const WorldBox edges;
    const int columns, rows;
    std::vector<bool> reached; // by points of a grid over the whole level, row by row
};

}
