/*
 * Models a walkable surface as a smooth curve through points and derives heights, places at a
 * distance, straight outlines and visible parts from it. Nearly everything rests on heightAt,
 * which needs at least one point and points sorted by x. The other methods sample it at small
 * distances, so details narrower than their steps can escape them.
 */
#include "datamaker/world/levels/Ground.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

namespace datamaker {

using BGUI::Vector2d;

namespace {

constexpr double step = 20; // between the points at which the surface is examined

}

double Ground::heightAt(double x) const
{
    // Finds the first point to the right of x. Beyond either end the surface continues level.
    const auto next = std::ranges::upper_bound(points, x, {}, &Vector2d::x);
    if (next == points.begin() || next == points.end())
        return next == points.begin() ? points.front().y : points.back().y;

    const Vector2d& last = next[-1];
    const double way = (x - last.x) / (next->x - last.x);
    // The curve is level at each point, so that slopes join without a bend. Between (0, 0) and
    // (100, 80), x 25 gives 0.0625 * 2.5 = 0.15625 of the way and a height of 12.5, where a
    // straight line would give 20.
    return last.y + (next->y - last.y) * way * way * (3 - 2 * way);
}

double Ground::slopeAt(double x) const
{
    return Vector2d(2 * step, heightAt(x + step) - heightAt(x - step)).getTheta();
}

double Ground::lowestBetween(double from, double to) const
{
    // The loop stops short of the end, so the end is taken first. The lowest place has the largest
    // y.
    double lowest = heightAt(to);
    for (double x = from; x < to; x += step)
        lowest = std::max(lowest, heightAt(x));
    return lowest;
}

double Ground::sideAt(double y, double x, double most) const
{
    // Moves in steps of 10 and stops at the first place that is at y or below. If there is none,
    // the result lies at the limit or less than a step beyond it.
    double way = 0;
    while (way < std::abs(most) && heightAt(x + std::copysign(way, most)) < y)
        way += step / 2;
    return x + std::copysign(way, most);
}

Vector2d Ground::along(const Vector2d& from, double distance) const
{
    // Halves the range 16 times. The far end is always far enough, since a straight line is never
    // shorter than its horizontal part.
    double near = from.x, far = from.x + distance;
    for (int round = 0; round < 16; ++round) {
        const double x = std::midpoint(near, far);
        (Vector2d(x - from.x, heightAt(x) - from.y).getR() < distance ? near : far) = x;
    }
    return {far, heightAt(far)};
}

BGUI::Outline Ground::outline(double unit) const
{
    // How far the surface may stray from a straight piece. A longer one may stray further, because its
    // bends are as slight, but others stand on it.
    constexpr double mostGap = 3, mostGapInLength = 0.013;

    const auto fits = [&](const Vector2d& from, const Vector2d& to) {
        // A piece 100 long may stray by 1.3. From a length of about 231 the limit stays at 3.
        const double most = std::min(mostGap, mostGapInLength * (to - from).getR());
        return std::ranges::all_of(std::array{0.25, 0.5, 0.75}, [&](double way) {
            const double height = heightAt(std::lerp(from.x, to.x, way));
            return std::abs(height - std::lerp(from.y, to.y, way)) < most;
        });
    };

    BGUI::Outline corners = {start()};
    while (corners.back().x < right()) {
        const Vector2d from = corners.back();
        // A piece of one unit is accepted untested, which ensures progress. It then grows by whole
        // units as long as it fits.
        Vector2d to = along(from, unit);
        for (double length = 2 * unit; to.x < right(); length += unit) {
            const Vector2d next = along(from, length);
            if (!fits(from, next))
                break;
            to = next;
        }
        // The last piece is cut at the right end, which also ends the outer loop.
        corners.push_back(to.x < right() ? to : Vector2d(right(), heightAt(right())));
    }
    return corners;
}

std::vector<Ground> Ground::partsOutside(const std::vector<Ground>& others) const
{
    constexpr double apart = 5;   // between the points of a part
    constexpr double inside = 20; // how much higher the other ground is at a part's end

    const auto isHidden = [&](double x) {
        return std::ranges::any_of(others, [&](const Ground& other) {
            return x >= other.left() && x <= other.right() &&
                   other.heightAt(x) < heightAt(x) - inside;
        });
    };

    std::vector<Ground> parts;
    bool wasHidden = true;
    const int steps = int(std::ceil((right() - left()) / apart));
    for (int i = 0; i <= steps; ++i) {
        const double x = std::min(left() + i * apart, right());
        const bool hidden = isHidden(x);
        if (!hidden && wasHidden)
            parts.emplace_back();
        // The first hidden point after an open stretch is still added, so that the part ends
        // inside the other ground.
        if (!hidden || !wasHidden)
            parts.back().points.emplace_back(x, heightAt(x));
        wasHidden = hidden;
    }
    return parts;
}

void Ground::raise(const BGUI::Outline& corners)
{
    if (empty())
        return;

    std::vector<Vector2d> raised;
    for (double x = left(); x <= right(); x += step)
        raised.emplace_back(x, heightAt(x));

    for (std::size_t i = 0; i < corners.size(); ++i) {
        Vector2d a = corners[i], b = corners[(i + 1) % corners.size()];
        // Edges are taken from left to right. An upright edge then covers no x at all, which also
        // rules out a division by zero.
        if (a.x > b.x)
            std::swap(a, b);
        for (Vector2d& point : raised)
            if (point.x >= a.x && point.x < b.x)
                point.y = std::min(point.y, std::lerp(a.y, b.y, (point.x - a.x) / (b.x - a.x)));
    }
    points = std::move(raised);
}

}
