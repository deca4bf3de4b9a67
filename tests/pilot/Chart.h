#pragma once

#include "core/math/Vector2d.h"
#include "world/WorldBox.h"

#include <vector>

class ElementEntity;
class Level;

namespace pilot {

// A sub-level as a grid: where the walls are, where it is dangerous, and the cheapest way from one
// place to all others. Costs are pixels of open water.
class Chart {
public:
    using Point = BGUI::Vector2d;

    Chart(const Level& level, const ElementEntity& player);

    // What is to be avoided changes all the time: clear it, add it, and then survey.
    void clearHazards();
    void addHazard(const WorldBox& box, double cost); // for each pixel of the way through it
    void survey(const Point& from, double halfHeight, double highest);

    // Of the cheapest place within reach of the point. The cost is infinite if there is no way.
    double costTo(const Point& point, double reach) const;
    std::vector<Point> wayTo(const Point& point, double reach) const;
    Point nearestSafePlace() const;

    bool isOpen(const Point& point) const; // wide enough for the player
    bool isOpen(const Point& from, const Point& to) const;
    double hazardAlong(const Point& from, const Point& to) const;

private:
    static constexpr double cellSize = 24;

    int cellOf(const Point& point) const; // the nearest one, for a point outside
    Point centreOf(int cell) const;
    int cheapestNear(const Point& point, double reach) const;
    void forEachCell(const WorldBox& box, const auto& action) const;
    void forEachNeighbour(int cell, const auto& action) const;
    void spread(std::vector<float>& values, const auto& costOfPixel);

    WorldBox edges;
    int columns, rows;
    std::vector<float> room; // the distance to the nearest wall
    std::vector<float> hazard;
    std::vector<float> cost;
    std::vector<int> cameFrom;
    double neededRoom = 0;
};

}
