/*
 * Evaluates cubic and quadratic Bezier curves at a parameter t, which is not limited to 0 to 1.
 */
#include "core/math/Spline.h"

namespace BGUI {

void Spline::getPoint(Vector2d& out, double x0, double y0, double x3, double y3, double x1,
                      double y1, double x2, double y2, double t)
{
    const double s = 1 - t;
    // The four weights add up to 1. At t = 0.5 they are 0.125, 0.375, 0.375 and 0.125.
    const double start = s * s * s;
    const double first = 3 * s * s * t;
    const double second = 3 * s * t * t;
    const double end = t * t * t;
    out = {start * x0 + first * x1 + second * x2 + end * x3,
           start * y0 + first * y1 + second * y2 + end * y3};
}

void Spline::getPointFromCtrlPoint(SplineSegPoint* out, const SplineSegPoint& a,
                                   const SplineSegPoint& b, const SplineSegPoint& c, double t)
{
    // A null out is ignored. At t = 0 only c counts, at t = 1 only a.
    if (out)
        out->pos = a.pos * (t * t) + b.pos * (2 * t * (1 - t)) + c.pos * ((1 - t) * (1 - t));
}

}
