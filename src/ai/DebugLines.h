#pragma once

#include "core/math/Colour.h"
#include "core/math/Numbers.h"
#include "core/math/Vector2d.h"
#include "graphics/Shapes.h"
#include "profile/DeveloperSwitches.h"

// Shows developers where a controller aims. The points are in world coordinates.
inline void addDebugLine(const BGUI::Vector2d& from, const BGUI::Vector2d& to,
                         const BGUI::Colour& colour)
{
    BGUI::Shapes::instance().addDrawLine(true, from.x, from.y, to.x, to.y, colour.r, colour.g,
                                         colour.b, colour.a);
}

// Shows developers which point of a path a follower has found.
inline void markClosestOnPath(const BGUI::Vector2d& sample)
{
    if (developerSwitches.showPaths)
        BGUI::Shapes::instance().addDelayDrawCircleEdge(true, BGUI::roundToInt(sample.x),
                                                        BGUI::roundToInt(sample.y), 2, 0, 1, 0, 1);
}
