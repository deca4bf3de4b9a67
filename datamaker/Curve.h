#pragma once

#include <vector>

namespace datamaker {

// A value that goes from point to point as time passes, and stays before the first and after the last.
class Curve {
public:
    struct Point {
        double seconds;
        double value;
    };

    Curve() = default;
    Curve(double constant) : points{{0, constant}} {}

    void add(Point point) { points.push_back(point); } // in the order of time
    bool isEmpty() const { return points.empty(); }
    double end() const { return points.empty() ? 0 : points.back().seconds; }

    double at(double seconds) const;          // along straight lines
    double frequencyAt(double seconds) const; // by equal intervals, as the ear hears it

private:
    struct Place {
        double from, to, way; // way: 0 to 1 between them
    };
    Place find(double seconds) const;

    std::vector<Point> points;
};

}
