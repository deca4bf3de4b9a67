#pragma once

#include "core/math/Vector2d.h"

#include <vector>

namespace BGUI {

// The corners of a polygon in order. Convex ones run clockwise on the screen, which is the winding
// that the physics library expects.
using Outline = std::vector<Vector2d>;

void pointsToClockwise(Outline& points);     // sorts around their mean, starting on the left
bool isPolygon(const Outline& points);       // three points at least
bool isSimplePolygon(const Outline& points); // no two edges cross

// Either winding. False with a straight corner, or one so nearly straight that rounding could make it
// concave.
bool isConvex(const Outline& points);

// Adds a point and sorts the outline. Does nothing if the point is a corner already, or if the result
// would not be convex.
bool addConvexPoint(Outline& points, const Vector2d& p);

// Replaces a point and keeps the order. Does nothing in the same cases, or with fewer than three points.
bool setConvexPoint(Outline& points, int i, const Vector2d& p);

bool allPointsInCircle(const Vector2d& centre, double radius, const Outline& points);

// The circle through three points; (0, 0) and 500000 when they lie on a line.
void circumscribeTriangle(const Vector2d& a, const Vector2d& b, const Vector2d& c, Vector2d& centre,
                          double& radius);

// Whether a comes before b in clockwise order around a centre.
bool angleVectorCmp(const Vector2d& a, const Vector2d& b, const Vector2d& centre);

double determinant(double a, double b, double c, double d, double e, double f, double g, double h,
                   double i);          // of three rows
double sqVecHelper(const Vector2d& v); // the squared length

}
