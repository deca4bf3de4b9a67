#pragma once

#include "core/math/Vector2d.h"

#include <optional>

// Notices that a creature makes no headway in front of an obstacle, and times its retreat.
// All times are seconds of game time.
class StuckWatch {
public:
    struct Limits {
        double distance; // a creature that moves further than this is not stuck
        double seconds;  // how long it must stay within that distance
    };

    // Reports a look that found an obstacle. Starts the retreat when the creature is stuck.
    void blocked(const BGUI::Vector2d& pos, double now, const Limits& limits)
    {
        if (!start || (pos - start->pos).getR() > limits.distance)
            start = {pos, now};
        else if (now - start->time > limits.seconds)
            retreatStart = now;
    }
    void wayIsFree() { start.reset(); }

    bool isRetreating() const { return retreatStart.has_value(); }
    void endRetreat() { retreatStart.reset(); }
    void endRetreatAfter(double seconds, double now)
    {
        if (retreatStart && now - *retreatStart > seconds)
            endRetreat();
    }

private:
    struct Sighting {
        BGUI::Vector2d pos;
        double time;
    };

    std::optional<Sighting> start;
    std::optional<double> retreatStart;
};
