#pragma once

#include "core/math/Vector2d.h"

#include <algorithm>
#include <array>

// Smooths the movement of a mouse or a finger over the last six frames. Newer frames weigh more.
class RecentMovement {
public:
    void add(const BGUI::Vector2d& movement)
    {
        std::shift_right(samples.begin(), samples.end(), 1);
        samples.front() = movement;
    }

    BGUI::Vector2d getAverage() const
    {
        BGUI::Vector2d sum;
        double weight = 0.4;
        for (const BGUI::Vector2d& sample : samples) {
            sum += sample * weight;
            weight *= 0.625;
        }
        return sum;
    }

private:
    std::array<BGUI::Vector2d, 6> samples; // newest first
};
