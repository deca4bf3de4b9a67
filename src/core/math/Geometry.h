#pragma once

#include "core/math/Vector2d.h"

namespace BGUI {

void rotatePoint(double& x, double& y, double a); // counter-clockwise on the screen
void scalePoint(double& x, double& y, double f);
void rotateScalePoint(double& x, double& y, double a, double f);

double distanceBetweenPoints(double x1, double y1, double x2, double y2);
double distanceBetweenPoints(const Vector2d& p, const Vector2d& q);

// How far along the segment from a to b lies the point nearest to p, 0 at a and 1 at b.
double getClosetPointOnLine(const Vector2d& a, const Vector2d& b, const Vector2d& p);

// Segment 1-2 against segment 3-4, ends included. Parallel segments never meet, even on one line.
bool lineSegmentIntersect(double x1, double y1, double x2, double y2, double x3, double y3,
                          double x4, double y4);
bool lineSegmentIntersectPoint(double x1, double y1, double x2, double y2, double x3, double y3,
                               double x4, double y4, double& x, double& y);

// Corners (x1, y1)-(x2, y2) against (x3, y3)-(x4, y4). Rectangles that only touch overlap.
bool rectIntersect(int x1, int y1, int x2, int y2, int x3, int y3, int x4, int y4);
bool rectIntersect(double x1, double y1, double x2, double y2, double x3, double y3, double x4,
                   double y4);

double getTriangleArea(const Vector2d& a, const Vector2d& b, const Vector2d& c);
Vector2d getRandomPointInTriangle(const Vector2d& a, const Vector2d& b, const Vector2d& c);

}
