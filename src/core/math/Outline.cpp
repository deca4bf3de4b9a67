/*
 * Builds and tests convex outlines, and finds the circle through three points. A new point goes
 * into a copy, which is sorted by angle around its mean and replaces the outline if isConvex
 * accepts it. A moved point is tried in place and put back on failure. isConvex checks the turns
 * at the corners before it asks isSimplePolygon for crossing edges.
 */
#include "core/math/Outline.h"

#include "core/math/Geometry.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace BGUI {

void pointsToClockwise(Outline& points)
{
    // Without points the mean would be a division by zero.
    if (points.empty())
        return;
    const Vector2d centre = std::accumulate(points.begin(), points.end(), Vector2d()) /
                            static_cast<double>(points.size());
    std::sort(points.begin(), points.end(),
              [&](const Vector2d& a, const Vector2d& b) { return angleVectorCmp(a, b, centre); });
}

bool isPolygon(const Outline& points)
{
    return points.size() >= 3;
}

bool isSimplePolygon(const Outline& points)
{
    if (!isPolygon(points))
        return false;

    const std::size_t count = points.size();
    // Edges that share a corner always touch, so j starts two edges after i, and the pair of first
    // and last edge is skipped. With four corners this leaves edges 0 and 2, and 1 and 3.
    for (std::size_t i = 0; i + 2 < count; ++i)
        for (std::size_t j = i + 2; j < count; ++j) {
            const bool areNeighbours = i == 0 && j == count - 1;
            const Vector2d& a = points[i];
            const Vector2d& b = points[i + 1];
            const Vector2d& c = points[j];
            const Vector2d& d = points[(j + 1) % count];
            if (!areNeighbours && lineSegmentIntersect(a.x, a.y, b.x, b.y, c.x, c.y, d.x, d.y))
                return false;
        }
    return true;
}

bool isConvex(const Outline& points)
{
    constexpr double leastTurn =
        1e-9; // degrees; less is a rounding error, and could turn either way

    bool turnsLeft = false;
    bool turnsRight = false; // a straight or non-finite corner counts as turning both ways
    const std::size_t count = points.size();
    for (std::size_t i = 0; i < count; ++i) {
        const Vector2d in = points[(i + 1) % count] - points[i];
        const Vector2d out = points[(i + 2) % count] - points[(i + 1) % count];
        const double turn = angleDifference(out.getTheta(), in.getTheta());
        turnsLeft |= !(turn < -leastTurn);
        turnsRight |= !(turn > leastTurn);
    }
    // A five-pointed star turns the same way at each corner although its edges cross, so the turns
    // alone are not enough. An empty outline leaves both flags false and fails here.
    return turnsLeft != turnsRight && isSimplePolygon(points); // which takes far longer
}

bool addConvexPoint(Outline& points, const Vector2d& p)
{
    // A NaN angle would break the strict ordering that std::sort relies on.
    if (!std::isfinite(p.x) || !std::isfinite(p.y) || std::ranges::count(points, p) > 0)
        return false;

    Outline extended = points;
    extended.push_back(p);
    pointsToClockwise(extended);
    // One or two points are accepted untested, so that an outline can be built up from nothing.
    if (isPolygon(extended) && !isConvex(extended))
        return false;
    points = std::move(extended);
    return true;
}

bool setConvexPoint(Outline& points, int i, const Vector2d& p)
{
    if (i < 0 || i >= static_cast<int>(points.size()) || std::ranges::count(points, p) > 0)
        return false;

    // There is no sorting here, so the caller's indices stay valid.
    const Vector2d old = std::exchange(points[i], p);
    if (isConvex(points))
        return true;
    points[i] = old;
    return false;
}

bool allPointsInCircle(const Vector2d& centre, double radius, const Outline& points)
{
    return std::all_of(points.begin(), points.end(), [&](const Vector2d& p) {
        return distanceBetweenPoints(centre, p) <= radius + 0.0001;
    });
}

void circumscribeTriangle(const Vector2d& a, const Vector2d& b, const Vector2d& c, Vector2d& centre,
                          double& radius)
{
    // These values stand if the function returns early.
    centre = {};
    radius = 500000;

    const auto areParallel = [](const Vector2d& first, const Vector2d& second) {
        const double turn = std::abs(angleDifference(first.getTheta(), second.getTheta()));
        return turn <= 1 || turn >= 179;
    };
    // A long triangle with a short base has one nearly parallel pair of sides, so three pairs are
    // required.
    const bool isLine =
        areParallel(b - a, c - b) && areParallel(c - b, a - c) && areParallel(a - c, b - a);
    if (isLine || a.roughlyEqual(b, 0.001) || b.roughlyEqual(c, 0.001) || c.roughlyEqual(a, 0.001))
        return;

    const double sa = sqVecHelper(a);
    const double sb = sqVecHelper(b);
    const double sc = sqVecHelper(c);
    // The sign depends on the winding, but cancels in the divisions below. For (0, 0), (4, 0) and
    // (0, 2) this is 8, and the centre is (32 / 16, 16 / 16) = (2, 1).
    const double twiceArea = determinant(a.x, a.y, 1, b.x, b.y, 1, c.x, c.y, 1);
    centre = {determinant(sa, a.y, 1, sb, b.y, 1, sc, c.y, 1) / (2 * twiceArea),
              determinant(a.x, sa, 1, b.x, sb, 1, c.x, sc, 1) / (2 * twiceArea)};
    radius = distanceBetweenPoints(centre, a);
}

bool angleVectorCmp(const Vector2d& a, const Vector2d& b, const Vector2d& centre)
{
    return (a - centre).getTheta() > (b - centre).getTheta();
}

double determinant(double a, double b, double c, double d, double e, double f, double g, double h,
                   double i)
{
    return a * (e * i - f * h) - b * (d * i - f * g) + c * (d * h - e * g);
}

double sqVecHelper(const Vector2d& v)
{
    return v.x * v.x + v.y * v.y;
}

}
