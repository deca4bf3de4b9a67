#pragma once

#include "core/math/Vector2d.h"

#include <algorithm>

// Small pieces of arithmetic that the controllers share.
namespace steering {

// To move in a direction, a controller steers to a point this far away.
inline constexpr double farAway = 1000;

inline BGUI::Vector2d polar(double length, double degrees)
{
    BGUI::Vector2d v;
    v.setPolar(length, degrees);
    return v;
}

inline BGUI::Vector2d rotated(BGUI::Vector2d v, double degrees)
{
    v.rotatePoint(degrees);
    return v;
}

inline BGUI::Vector2d normalized(BGUI::Vector2d v)
{
    v.normalize();
    return v;
}

inline double squaredLength(const BGUI::Vector2d& v)
{
    return v.x * v.x + v.y * v.y;
}

inline BGUI::Vector2d cutToLength(const BGUI::Vector2d& v, double limit)
{
    const double length = v.getR();
    return length > limit ? v * (limit / length) : v;
}

// Rises from 0 at `from` to 1 at `to`, and is constant outside. `to` may be the lower end.
inline double ramp(double x, double from, double to)
{
    return std::clamp((x - from) / (to - from), 0.0, 1.0);
}

}
