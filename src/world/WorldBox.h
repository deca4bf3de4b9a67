#pragma once

#include "core/math/Vector2d.h"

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
