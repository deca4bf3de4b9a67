#pragma once

#include "core/math/Vector2d.h"

#include <array>

class EntitySearcher;

// The way ahead of a searcher's entity, which has a body: lines along its heading from its centre and
// from the two points of its outline that stick out most to the sides. All end on one line across.
struct LookAhead {
    struct Ray {
        BGUI::Vector2d from;
        BGUI::Vector2d to;
    };

    // As far as the entity gets in about that time, but at least the minimum and one unit.
    LookAhead(const EntitySearcher& searcher, double seconds, double minimum);

    double distanceTo(const BGUI::Vector2d& point) const; // from the centre, along the heading

    double heading; // degrees
    std::array<Ray, 3> rays;
};
