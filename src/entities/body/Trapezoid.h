#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"

#include <array>

// A convex quadrilateral with a bounding circle that rejects most points quickly.
class Trapezoid {
public:
    explicit Trapezoid(const std::array<BGUI::Vector2d, 4>& corners); // clockwise on the screen

    bool contains(const BGUI::Vector2d& point) const; // false on an edge
    void draw(const BGUI::Colour& colour) const;      // queues the edges

    // Returns more than 0 when q lies to the right of the line from a to b, as seen on the screen.
    static double pointSideOfLine(const BGUI::Vector2d& a, const BGUI::Vector2d& b,
                                  const BGUI::Vector2d& q);

private:
    void setBroadPhase();

    std::array<BGUI::Vector2d, 4> corners;
    BGUI::Vector2d centre;
    double radiusSquared = 0;
};
