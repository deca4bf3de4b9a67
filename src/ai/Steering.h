#pragma once

#include "core/math/Vectors.h"

#include <algorithm>

// Small pieces of arithmetic that the controllers share.
namespace steering {

using BGUI::cutToLength, BGUI::normalized, BGUI::polar, BGUI::rotated, BGUI::squaredLength;

// To move in a direction, a controller steers to a point this far away.
inline constexpr double farAway = 1000;

// Rises from 0 at `from` to 1 at `to`, and is constant outside. `to` may be the lower end.
inline double ramp(double x, double from, double to)
{
    return std::clamp((x - from) / (to - from), 0.0, 1.0);
}

}
