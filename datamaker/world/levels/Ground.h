#pragma once

#include "core/math/Outline.h"

#include <vector>

namespace datamaker {

// The surface that things stand on. It is given by points from left to right and runs through them in
// smooth slopes. As everywhere in a level, y grows downwards.
class Ground {
public:
    Ground() = default;
    explicit Ground(std::vector<BGUI::Vector2d> points) : points(std::move(points)) {}

    bool empty() const { return points.empty(); }
    double left() const { return points.front().x; }
    double right() const { return points.back().x; }
    const BGUI::Vector2d& start() const { return points.front(); }

    double heightAt(double x) const; // returns a y, so a smaller value is higher
    double slopeAt(double x) const;  // degrees; positive if the ground rises to the right
    double lowestBetween(double from, double to) const;
    // Looks from x to one side for the place where the surface comes down to `y`, and returns its x. `most`
    // is how far to look; it is negative to the left.
    double sideAt(double y, double x, double most) const;
    // Returns the point of the surface that lies this far to the right of `from`, in a straight line.
    BGUI::Vector2d along(const BGUI::Vector2d& from, double distance) const;
    // Returns the surface as straight pieces, which are so short that no bend between two shows. All but
    // the last are a multiple of `unit` long.
    BGUI::Outline outline(double unit) const;

    // Returns the parts that no other ground hides. They begin a little inside it, so that none ends in
    // the open.
    std::vector<Ground> partsOutside(const std::vector<Ground>& others) const;

    // Lifts the surface to the upper side of an object that lies on it.
    void raise(const BGUI::Outline& corners);

private:
    std::vector<BGUI::Vector2d> points;
};

}
