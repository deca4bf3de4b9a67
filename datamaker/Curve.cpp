/*
 * Evaluates a curve by finding the two points around a time and blending their values, either
 * linearly or by ratio.
 */
#include "datamaker/Curve.h"

#include <algorithm>
#include <cmath>

namespace datamaker {

Curve::Place Curve::find(double seconds) const
{
    if (points.empty())
        return {0, 0, 0};

    // Finds the first point strictly later than `seconds`. Of several points at one time the last
    // therefore counts, and the division below never meets a zero interval.
    const auto next = std::ranges::upper_bound(points, seconds, {}, &Point::seconds);
    if (next == points.begin())
        return {next->value, next->value, 0};

    const Point& last = next[-1];
    if (next == points.end())
        return {last.value, last.value, 0};
    return {last.value, next->value, (seconds - last.seconds) / (next->seconds - last.seconds)};
}

double Curve::at(double seconds) const
{
    const auto [from, to, way] = find(seconds);
    return from + (to - from) * way;
}

double Curve::frequencyAt(double seconds) const
{
    const auto [from, to, way] = find(seconds);
    // Equal times give equal ratios: halfway from 100 to 400 is 200, where at() gives 250.
    return way == 0 ? from : from * std::pow(to / from, way);
}

}
