/*
 * Divides a level into square cells and finds the cheapest ways over them with one shared search.
 * The constructor runs spread() from all wall cells, which yields the room around each cell;
 * survey() runs it from one place, with prices made of that room, the hazards and the height.
 * costTo(), wayTo() and nearestSafePlace() read what the last survey() left behind, so they need
 * one first. y grows downwards, and the water's surface is at 0.
 */
#include "pilot/Chart.h"

#include "entities/ElementEntity.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/elements/ElementWall.h"
#include "world/physics/Units.h"

#include <box2d/box2d.h>

#include <numbers>
#include <queue>

namespace pilot {

namespace {

constexpr float unreached = HUGE_VALF;

}

void Chart::forEachCell(const WorldBox& box, const auto& action) const
{
    const int first = cellOf({box.left, box.top}), last = cellOf({box.right, box.bottom});
    for (int row = first / columns; row <= last / columns; ++row)
        for (int column = first % columns; column <= last % columns; ++column)
            action(row * columns + column);
}

// The cell itself is passed on too. spread() drops it there, because its value is not greater than
// its own.
void Chart::forEachNeighbour(int cell, const auto& action) const
{
    const int column = cell % columns, row = cell / columns;
    for (int y = std::max(row - 1, 0); y <= std::min(row + 1, rows - 1); ++y)
        for (int x = std::max(column - 1, 0); x <= std::min(column + 1, columns - 1); ++x)
            action(y * columns + x,
                   x != column && y != row ? cellSize * std::numbers::sqrt2 : cellSize);
}

// Dijkstra's algorithm, from all cells whose value is 0.
void Chart::spread(std::vector<float>& values, const auto& costOfPixel)
{
    using Entry = std::pair<float, int>;
    std::priority_queue<Entry, std::vector<Entry>, std::greater<>> open;
    cameFrom.assign(values.size(), -1);
    for (int cell = 0; cell < std::ssize(values); ++cell)
        if (values[cell] == 0)
            open.emplace(0, cell);

    while (!open.empty()) {
        const auto [value, cell] = open.top();
        open.pop();
        // A cell is queued again whenever a cheaper way to it is found; its older, dearer entries
        // are skipped here.
        if (value > values[cell])
            continue;
        forEachNeighbour(cell, [&, value = value, cell = cell](int next, double distance) {
            if (values[next] <= value)
                return;
            const auto sum = float(value + distance * costOfPixel(cell, next));
            // An infinite price gives an infinite sum, which is never less, so the search does not
            // enter such a cell from here.
            if (sum < values[next]) {
                values[next] = sum;
                cameFrom[next] = cell;
                open.emplace(sum, next);
            }
        });
    }
}

// The extra column and row take in the right and bottom edges: a width of 960 gives 40 + 1
// columns.
Chart::Chart(const Level& level, const ElementEntity& player)
    : edges(level.edges),
      columns(int((edges.right - edges.left) / cellSize) + 1),
      rows(int((edges.bottom - edges.top) / cellSize) + 1),
      room(columns * rows, unreached),
      hazard(columns * rows)
{
    ElementEngine::Elements elements;
    level.getElementEngine()->getAllElements(elements);
    for (const auto& element : elements) {
        const auto* wall = dynamic_cast<const ElementWall*>(element.get());
        if (!wall || !wall->getB2Body() || !wall->shouldCollideEntity(player))
            continue;
        const WorldBox box = {wall->getExtentX1(), wall->getExtentY1(), wall->getExtentX2(),
                              wall->getExtentY2()};
        for (b2Fixture* shape = wall->getB2Body()->GetFixtureList(); shape;
             shape = shape->GetNext())
            forEachCell(box, [&](int cell) {
                if (shape->TestPoint(units::toPhysics(centreOf(cell))))
                    room[cell] = 0;
            });
    }
    // At 1 a pixel the values are lengths over straight and diagonal steps: 24 beside a wall cell,
    // about 33.9 across its corner. Without any wall they stay infinite, and all is open.
    spread(room, [](int, int) { return 1; });
}

int Chart::cellOf(const Point& point) const
{
    const double column = std::clamp((point.x - edges.left) / cellSize, 0.0, columns - 1.0);
    const double row = std::clamp((point.y - edges.top) / cellSize, 0.0, rows - 1.0);
    return int(row) * columns + int(column);
}

Chart::Point Chart::centreOf(int cell) const
{
    return {edges.left + (cell % columns + 0.5) * cellSize,
            edges.top + (cell / columns + 0.5) * cellSize};
}

void Chart::clearHazards()
{
    std::ranges::fill(hazard, 0);
}

void Chart::addHazard(const WorldBox& box, double pixelCost)
{
    // cellOf() clamps, so without this test a box outside the level would mark cells along its
    // border.
    if (box.overlaps(edges))
        forEachCell(box, [&](int cell) { hazard[cell] += float(pixelCost); });
}

void Chart::survey(const Point& from, double halfHeight, double highest)
{
    constexpr double costInAir = 2;
    constexpr double costNearWall = 1;

    neededRoom = halfHeight;
    cost.assign(room.size(), unreached);
    cost[cellOf(from)] = 0;
    spread(cost, [&](int cell, int next) -> double {
        // A player who touches a wall may always move away from it.
        const double y = centreOf(next).y;
        // With a needed room of 30, a cell with 24 can't be entered from one with 48, but it can
        // from a wall cell with 0.
        if ((room[next] < neededRoom && room[next] <= room[cell]) || y < highest)
            return unreached;
        // Without hazards, a cell in the air and near a wall costs 1 + 2 + 1 = 4 a pixel, or 96
        // for a straight step.
        return 1 + hazard[next] + (y < 0) * costInAir +
               (room[next] < 2 * neededRoom) * costNearWall;
    });
}

int Chart::cheapestNear(const Point& point, double reach) const
{
    int best = cellOf(point);
    // Other cells are tried only if the point's own can't be reached. If none can, its own is
    // returned, with an infinite cost.
    if (cost[best] == unreached)
        forEachCell(WorldBox::around(point, reach), [&](int cell) {
            if (cost[cell] < cost[best])
                best = cell;
        });
    return best;
}

double Chart::costTo(const Point& point, double reach) const
{
    return cost[cheapestNear(point, reach)];
}

std::vector<Chart::Point> Chart::wayTo(const Point& point, double reach) const
{
    std::vector<Point> way;
    // The chain ends at the -1 of the start. An unreachable point has no predecessor either, so
    // its way is that one cell and not empty.
    for (int cell = cheapestNear(point, reach); cell >= 0; cell = cameFrom[cell])
        way.push_back(centreOf(cell));
    std::ranges::reverse(way);
    return way;
}

Chart::Point Chart::nearestSafePlace() const
{
    int best = 0;
    float least = unreached;
    // Unreachable cells never pass, as their cost is not below infinity. If no cell qualifies, the
    // result is the centre of cell 0, at the top left.
    for (int cell = 0; cell < std::ssize(cost); ++cell)
        if (hazard[cell] == 0 && cost[cell] < least && centreOf(cell).y > neededRoom) {
            least = cost[cell];
            best = cell;
        }
    return centreOf(best);
}

bool Chart::isOpen(const Point& point) const
{
    return room[cellOf(point)] >= std::max(neededRoom, 1.0);
}

// The ends may lie close to a wall.
bool Chart::isOpen(const Point& from, const Point& to) const
{
    const double length = (to - from).getR();
    // For 200 pixels and a needed room of 30 it tests at 30, 42 ... 162. If the ends are no
    // farther apart than twice that room, nothing is tested and the way counts as open.
    for (double way = neededRoom; way < length - neededRoom; way += cellSize / 2)
        if (!isOpen(from + (to - from) * (way / length)))
            return false;
    return true;
}

double Chart::hazardAlong(const Point& from, const Point& to) const
{
    const double length = (to - from).getR();
    double sum = 0;
    // Each sample stands for a whole cell, so 100 pixels take five samples and count as 120. Even
    // a very short line takes in the cell where it starts.
    for (double way = 0; way < length; way += cellSize)
        sum += cellSize * hazard[cellOf(from + (to - from) * (way / length))];
    return sum;
}

}
