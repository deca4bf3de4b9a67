#pragma once

#include "core/math/Vector2d.h"

#include <variant>
#include <vector>

namespace BGUI {

// A shape that waits in the queue of Shapes for the drawing pass.
struct DelayShapeStyle {
    bool world; // its coordinates go through the mapping that it is drawn with
    double r, g, b, a;
};

struct DelayShapeLine {
    DelayShapeStyle style;
    double x1, y1, x2, y2;
};

struct DelayShapeCircle {
    DelayShapeStyle style;
    Vector2d centre;
    double radius;
    bool filled;
};

struct DelayShapePoly {
    DelayShapeStyle style;
    std::vector<Vector2d> points;
    bool filled;
};

using DelayShape = std::variant<DelayShapeLine, DelayShapeCircle, DelayShapePoly>;

}
