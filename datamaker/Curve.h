#pragma once

#include <vector>

namespace datamaker {

// A value that changes over time by moving from point to point. It is constant before the first
// point and after the last.
class Curve {
public:
    struct Point {
        double seconds;
        double value;
    };

    Curve() = default;
    Curve(double constant) : points{{0, constant}} {}

    void add(Point point) { points.push_back(point); } // points come in the order of time
    bool isEmpty() const { return points.empty(); }
    double end() const { return points.empty() ? 0 : points.back().seconds; }

    double at(double seconds) const;          // along straight lines
    double frequencyAt(double seconds) const; // interpolates on a logarithmic scale

private:
    struct Place {
        double from, to, way; // way is the position between them, 0 to 1
    };
    Place find(double seconds) const;

    std::vector<Point> points;
};

}
