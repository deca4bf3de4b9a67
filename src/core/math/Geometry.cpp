/*
 * Offers stateless helpers for points, segments, rectangles and triangles. Rotation and distance
 * go through Vector2d, so the sense of angles and the length formula are defined in one place.
 */
#include "core/math/Geometry.h"

#include "core/math/RandomNumbers.h"

#include <algorithm>

namespace BGUI {

void rotatePoint(double& x, double& y, double a)
{
    Vector2d point(x, y);
    point.rotatePoint(a);
    point.getCartesian(x, y);
}

void scalePoint(double& x, double& y, double f)
{
    x *= f;
    y *= f;
}

void rotateScalePoint(double& x, double& y, double a, double f)
{
    rotatePoint(x, y, a);
    scalePoint(x, y, f);
}

double distanceBetweenPoints(double x1, double y1, double x2, double y2)
{
    return distanceBetweenPoints(Vector2d(x1, y1), Vector2d(x2, y2));
}

double distanceBetweenPoints(const Vector2d& p, const Vector2d& q)
{
    return (p - q).getR();
}

// Projects p onto the line with a dot product: from (0, 0) to (10, 0), the point (3, 4) gives 30 /
// 100 = 0.3. Points beyond an end are clamped to that end.
double getClosetPointOnLine(const Vector2d& a, const Vector2d& b, const Vector2d& p)
{
    const Vector2d line = b - a;
    const Vector2d toPoint = p - a;
    const float squaredLength = static_cast<float>(line.x * line.x + line.y * line.y);
    const float along = static_cast<float>(toPoint.x * line.x + toPoint.y * line.y);

    // Both ends coincide, so there is no length to divide by.
    if (squaredLength == 0)
        return 1;
    return std::clamp(along / squaredLength, 0.0f, 1.0f);
}

bool lineSegmentIntersect(double x1, double y1, double x2, double y2, double x3, double y3,
                          double x4, double y4)
{
    double x, y;
    return lineSegmentIntersectPoint(x1, y1, x2, y2, x3, y3, x4, y4, x, y);
}

bool lineSegmentIntersectPoint(double x1, double y1, double x2, double y2, double x3, double y3,
                               double x4, double y4, double& x, double& y)
{
    const double cross = (x2 - x1) * (y4 - y3) - (y2 - y1) * (x4 - x3);
    if (std::abs(cross) <= 0.001)
        return false;

    // For (0, 0)-(4, 4) against (0, 4)-(4, 0), cross is -32 and both fractions are 0.5, so they
    // meet at (2, 2).
    const double alongFirst = ((y1 - y3) * (x4 - x3) - (x1 - x3) * (y4 - y3)) / cross;
    const double alongSecond = ((x2 - x1) * (y1 - y3) - (y2 - y1) * (x1 - x3)) / cross;
    // The negated form also rejects a fraction that is not a number. On this path x and y stay
    // unset.
    if (!(alongFirst >= 0 && alongFirst <= 1 && alongSecond >= 0 && alongSecond <= 1))
        return false;

    x = x1 + alongFirst * (x2 - x1);
    y = y1 + alongFirst * (y2 - y1);
    return true;
}

// The first corner of each rectangle must hold the lower coordinates.
bool rectIntersect(int x1, int y1, int x2, int y2, int x3, int y3, int x4, int y4)
{
    return x4 >= x1 && x2 >= x3 && y4 >= y1 && y2 >= y3;
}

bool rectIntersect(double x1, double y1, double x2, double y2, double x3, double y3, double x4,
                   double y4)
{
    return x4 >= x1 && x2 >= x3 && y4 >= y1 && y2 >= y3;
}

double getTriangleArea(const Vector2d& a, const Vector2d& b, const Vector2d& c)
{
    // Half the cross product of two sides; abs makes the order of the corners irrelevant.
    return std::abs((a.x - c.x) * (b.y - a.y) - (a.x - b.x) * (c.y - a.y)) / 2;
}

Vector2d getRandomPointInTriangle(const Vector2d& a, const Vector2d& b, const Vector2d& c)
{
    double alongB = randomDouble0to1();
    double alongC = randomDouble0to1();
    if (alongB + alongC > 1) { // in the other half of the parallelogram
        // Mirroring turns 0.7 and 0.6 into 0.3 and 0.4. It keeps the spread even and uses exactly
        // two random numbers, where drawing again could take more.
        alongB = 1 - alongB;
        alongC = 1 - alongC;
    }
    return a + (b - a) * alongB + (c - a) * alongC;
}

}
