/*
 * Samples Draft::isSolid once on a regular grid and then answers whether a box or a straight way
 * is open by looking up the nearest grid points. Walls added later do not show, so the chart has
 * to be made after them.
 */
#include "datamaker/world/levels/Chart.h"

#include <cmath>

namespace datamaker {

using BGUI::Vector2d;

namespace {

constexpr double apart = 40; // walls are thicker

}

Chart::Chart(const Draft& draft)
{
    const WorldBox& edges = draft.level.edges;
    constexpr double beyond = Draft::wallThickness;
    bounds = {edges.left - beyond, edges.top - beyond, edges.right + beyond, edges.bottom + beyond};
    columns = int((bounds.right - bounds.left) / apart) + 1;
    for (double y = bounds.top; y <= bounds.bottom; y += apart)
        for (int column = 0; column < columns; ++column)
            solid.push_back(draft.isSolid({bounds.left + column * apart, y}));
}

bool Chart::isOpenAt(double x, double y) const
{
    // The nearest point answers for the place: with the left bound at -200, x 30 gives 5.75 and so
    // column 6.
    const int column = int(std::lround((x - bounds.left) / apart));
    const int row = int(std::lround((y - bounds.top) / apart));
    const std::size_t point = std::size_t(row) * columns + column;
    return column < 0 || column >= columns || row < 0 || point >= solid.size() || !solid[point];
}

bool Chart::isOpen(const WorldBox& box) const
{
    // The loops run one step too far and are cut back, so that the far edges are tested too: a
    // width of 100 is tested at 0, 40, 80 and 100.
    for (double y = box.top; y < box.bottom + apart; y += apart)
        for (double x = box.left; x < box.right + apart; x += apart)
            if (!isOpenAt(std::min(x, box.right), std::min(y, box.bottom)))
                return false;
    return true;
}

bool Chart::isOpen(const Vector2d& from, const Vector2d& to) const
{
    const int steps = int(std::ceil((to - from).getR() / apart));
    for (int i = 0; i <= steps; ++i) {
        // If both ends are equal there are no steps, and the maximum avoids a division by zero.
        const Vector2d at = from + (to - from) * (double(i) / std::max(steps, 1));
        if (!isOpenAt(at.x, at.y))
            return false;
    }
    return true;
}

}
