#pragma once

#include "core/math/Vector2d.h"

#include <algorithm>

// A rectangle of the world in sprite units, y downward.
struct WorldBox {
    double left = 0;
    double top = 0;
    double right = 0;
    double bottom = 0;

    static WorldBox around(const BGUI::Vector2d& centre, double reach)
    {
        return {centre.x - reach, centre.y - reach, centre.x + reach, centre.y + reach};
    }

    BGUI::Vector2d getCentre() const { return {(left + right) / 2, (top + bottom) / 2}; }
    BGUI::Vector2d getSize() const { return {right - left, bottom - top}; }

    // Returns the smallest box around both.
    WorldBox joinedWith(const WorldBox& other) const
    {
        return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
                std::max(bottom, other.bottom)};
    }

    // Edges that only touch don't count.
    bool overlaps(const WorldBox& other) const
    {
        return left < other.right && right > other.left && top < other.bottom && bottom > other.top;
    }
    bool holds(const BGUI::Vector2d& p) const
    {
        return p.x > left && p.x < right && p.y > top && p.y < bottom;
    }
};
