#pragma once

#include "core/math/Vector2d.h"

#include <array>
#include <span>

class EntitySearcher;

// The rays that look ahead of a searcher's entity, which must have a body. They run along its
// heading, from its centre and from the two outermost points of its outline, and all end level with
// each other.
struct LookAhead {
    struct Ray {
        BGUI::Vector2d from;
        BGUI::Vector2d to;
    };

    // As far as the entity gets in about that time, but at least the minimum and one unit.
    LookAhead(const EntitySearcher& searcher, double seconds, double minimum);

    double distanceTo(const BGUI::Vector2d& point) const; // from the centre, along the heading

    std::span<const Ray> getSideRays() const { return std::span(rays).subspan(1); }

    // While the collision overlay is on, these queue a ray, or a hit with its normal, for drawing.
    static void show(const Ray& ray);
    static void showHit(const BGUI::Vector2d& point, const BGUI::Vector2d& normal);

    double heading; // degrees
    std::array<Ray, 3> rays;
};
