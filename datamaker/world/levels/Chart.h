#pragma once

#include "datamaker/world/levels/Draft.h"

namespace datamaker {

// The walls as a grid of points, which answers questions about thousands of places quickly. It knows
// only the walls that stop everything, as they stood when it was made.
class Chart {
public:
    explicit Chart(const Draft& draft);

    bool isOpen(const WorldBox& box) const;
    bool isOpen(const BGUI::Vector2d& from, const BGUI::Vector2d& to) const; // the straight way

private:
    bool isOpenAt(double x, double y) const; // true outside the grid

    WorldBox bounds;
    int columns;
    std::vector<bool> solid; // row by row
};

}
