#pragma once

#include "core/math/Vector2d.h"

namespace BGUI {

struct SplineSegPoint {
    Vector2d pos;
};

// The curve formulas behind Path.
class Spline {
public:
    // The cubic Bezier curve from (x0, y0) to (x3, y3) with the handles (x1, y1) and (x2, y2). The end
    // comes before the handles.
    static void getPoint(Vector2d& out, double x0, double y0, double x3, double y3, double x1,
                         double y1, double x2, double y2, double t);

    // The quadratic Bezier curve, run backwards: a is the point at t = 1.
    static void getPointFromCtrlPoint(SplineSegPoint* out, const SplineSegPoint& a,
                                      const SplineSegPoint& b, const SplineSegPoint& c, double t);
};

}
