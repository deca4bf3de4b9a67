/*
 * Floods a grid of points from the start, passing from point to point wherever the draft does not
 * stop players, and then tells whether a box lies next to a flooded point. The flood runs once, in
 * the constructor, so walls added to the draft later are not seen.
 */
#include "datamaker/world/levels/Reach.h"

namespace datamaker {

namespace {

constexpr double apart =
    40; // points of the grid: walls are thicker, and ways for players are wider

}

Reach::Reach(const Draft& draft, const BGUI::Vector2d& start)
    : edges(draft.level.edges),
      columns(int((edges.right - edges.left) / apart) + 1),
      rows(int((edges.bottom - edges.top) / apart) + 1),
      reached(std::size_t(columns) * rows)
{
    const int x = int((start.x - edges.left) / apart), y = int((start.y - edges.top) / apart);
    // The start usually lies between points, so the four around it all begin the flood.
    std::vector<std::pair<int, int>> next = {{x, y}, {x + 1, y}, {x, y + 1}, {x + 1, y + 1}};
    while (!next.empty()) {
        const auto [column, row] = next.back();
        next.pop_back();
        if (column < 0 || column >= columns || row < 0 || row >= rows)
            continue;
        auto point = reached[std::size_t(row) * columns + column];
        if (point || draft.stopsPlayers({edges.left + column * apart, edges.top + row * apart}))
            continue;
        // Marked before its neighbours are listed, so the flood ends. The point is a proxy of the
        // vector's element, not a copy.
        point = true;
        next.insert(next.end(),
                    {{column - 1, row}, {column + 1, row}, {column, row - 1}, {column, row + 1}});
    }
}

bool Reach::touches(const WorldBox& box) const
{
    const int left = std::max(0, int((box.left - edges.left) / apart));
    const int top = std::max(0, int((box.top - edges.top) / apart));
    // Includes the points just outside the box, so a small one between points is found too: from
    // 50 to 60 it checks the points at 40 and 80.
    const int right = std::min(columns - 1, int((box.right - edges.left) / apart) + 1);
    const int bottom = std::min(rows - 1, int((box.bottom - edges.top) / apart) + 1);
    for (int row = top; row <= bottom; ++row)
        for (int column = left; column <= right; ++column)
            if (reached[std::size_t(row) * columns + column])
                return true;
    return false;
}

}
