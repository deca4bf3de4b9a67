#pragma once

#include "core/math/Outline.h"

#include <vector>

namespace datamaker {

// The surface that things stand on: points from left to right, from one to the next of which it rolls.
// Downwards is +y, as everywhere in a level.
class Ground {
public:
    Ground() = default;
    explicit Ground(std::vector<BGUI::Vector2d> points) : points(std::move(points)) {}

    bool empty() const { return points.empty(); }
    double left() const { return points.front().x; }
    double right() const { return points.back().x; }
    const BGUI::Vector2d& start() const { return points.front(); }

    double heightAt(double x) const; // a y
    double slopeAt(double x) const;  // degrees, upwards to the right
    double lowestBetween(double from, double to) const;
    BGUI::Vector2d along(const BGUI::Vector2d& from, double distance) const; // to the right

    // Lifts it to the upper side of something that lies on it.
    void raise(const BGUI::Outline& corners);

private:
    std::vector<BGUI::Vector2d> points;
};

}
