/*
 * Keeps a convex outline in its owner's coordinates, with a bounding circle, and answers
 * collision, point and segment queries on a cached copy in world coordinates. Edits change the
 * local points and drop that copy; the next query rebuilds it through computeAbs. Queries compare
 * circles before they look at edges, so the circle must already hold every point. createNSided,
 * createRect and sweepPoly compute it themselves, while addPoint and setPoint leave that to the
 * caller.
 */
#include "core/math/ConvexPolygon.h"

#include "core/Canvas.h"
#include "core/files/XmlElement.h"
#include "core/math/Geometry.h"
#include "core/math/Numbers.h"
#include "core/math/Placed.h"
#include "core/time/Timer.h"

#include <algorithm>
#include <limits>

namespace BGUI {

namespace {

constexpr double largest = std::numeric_limits<double>::max();

// The minimum and maximum of one coordinate. They start at values beyond anything in a level.
struct Range {
    double least;
    double most;

    explicit Range(double limit) : least(limit), most(-limit) {}
    void include(double value)
    {
        least = std::min(least, value);
        most = std::max(most, value);
    }
};

// Coordinates must lie within these limits on both sides of zero: a range that starts at 10000
// can't report a least value of 12000. Without any points the range stays inside out, with least
// above most.
constexpr double localLimit = 10000;
constexpr double worldLimit = 1000000;

Range rangeOf(const Outline& points, double Vector2d::* coordinate, double limit)
{
    Range range(limit);
    for (const Vector2d& p : points)
        range.include(p.*coordinate);
    return range;
}

Range rangeAlong(const Vector2d& axis, const Outline& points)
{
    Range range(largest);
    for (const Vector2d& p : points)
        range.include(p.x * axis.x + p.y * axis.y);
    return range;
}

}

void ConvexPolygon::addPoint(const Vector2d& p)
{
    addConvexPoint(local, p);
    forceAbsRecompute();
}

void ConvexPolygon::setPoint(int i, const Vector2d& p)
{
    setConvexPoint(local, i, p);
    forceAbsRecompute();
}

void ConvexPolygon::removePoint(int i)
{
    if (i < 0 || i >= getNumPoints())
        return;
    local.erase(local.begin() + i);
    forceAbsRecompute();
}

Vector2d ConvexPolygon::getPoint(int i) const
{
    return i >= 0 && i < getNumPoints() ? local[i] : Vector2d();
}

void ConvexPolygon::createNSided(const Vector2d& centre, double radius, int sides)
{
    local.clear();
    for (int i = 0; i < sides; ++i) {
        // 360.0 keeps the fraction, so 7 sides are 51.43 degrees apart and not 51. With no sides
        // the outline ends up empty.
        Vector2d corner(radius, 0);
        corner.setTheta(360.0 / sides * i);
        addPoint(centre + corner);
    }
    forceAbsRecompute();
    computeLocalCenterPosAndRadius();
}

void ConvexPolygon::createRect(double x1, double y1, double x2, double y2)
{
    // Gives the rectangle a minimum width, because the intersection test cannot handle a line.
    const auto widen = [](double& low, double& high) {
        // Swapping comes first: with 5 and 3, the difference of -2 would otherwise pass for a
        // width under 0.01. Two equal values of 5 become 4.99 and 5.01.
        if (low > high)
            std::swap(low, high);
        if (high - low < 0.01) {
            low -= 0.01;
            high += 0.01;
        }
    };
    widen(x1, x2);
    widen(y1, y2);

    local = {{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}};
    // isPointInside and sweepPoly count on clockwise points.
    pointsToClockwise(local);
    forceAbsRecompute();
    computeLocalCenterPosAndRadius();
}

// Both outermost points appear moved and unmoved, so the outline gains two points. The square (0,
// 0), (2, 0), (2, 2), (0, 2) moved by (3, 0) has its top at (0, 0) and its bottom at (2, 2), and
// becomes (3, 0), (5, 0), (5, 2), (2, 2), (0, 2), (0, 0).
void ConvexPolygon::sweepPoly(const Vector2d& v)
{
    if (v.getR() <= 0.001 || !isPolygon(local))
        return;

    // The two outermost points across the direction of movement divide the outline: the front
    // moves, and the back stays.
    const auto across = [angle = v.getTheta()](Vector2d p) {
        // Turning the movement onto the x axis leaves y as the distance across it.
        p.rotatePoint(-angle);
        return p.y;
    };
    const auto isAbove = [&](const Vector2d& a, const Vector2d& b) {
        return across(a) < across(b);
    };
    const auto top = std::min_element(local.begin(), local.end(), isAbove);
    const auto bottom = std::max_element(local.begin(), local.end(), isAbove);

    const auto next = [&](auto i) { return ++i == local.end() ? local.begin() : i; };
    Outline swept;
    // Clockwise from top to bottom runs along the front, so the swept outline is clockwise too.
    for (auto i = top; i != bottom; i = next(i))
        swept.push_back(*i + v);
    swept.push_back(*bottom + v);
    for (auto i = bottom; i != top; i = next(i))
        swept.push_back(*i);
    swept.push_back(*top);

    local = std::move(swept);
    // Needs one pass over the points, where the exact circle may try every triple. It reads local,
    // so the new outline must be in place.
    computeQuickLocalCenterPosAndRadius();
    forceAbsRecompute();
}

void ConvexPolygon::computeLocalCenterPosAndRadius()
{
    if (!isPolygon(local))
        return;

    // If two points alone fix the smallest circle, they are the pair furthest apart and form its
    // diameter.
    localCentre = local[0];
    localRadius = 0;
    for (std::size_t i = 0; i < local.size(); ++i)
        for (std::size_t j = i + 1; j < local.size(); ++j) {
            const double radius = distanceBetweenPoints(local[i], local[j]) / 2;
            if (radius > localRadius) {
                localRadius = radius;
                localCentre = (local[i] + local[j]) / 2;
            }
        }
    if (allPointsInCircle(localCentre, localRadius, local))
        return;

    // Otherwise three points on the rim fix it. In a triangle with sides of 2, a pair gives radius
    // 1, but the third corner is 1.73 from its centre; the circle through all three has radius
    // 1.15.
    localCentre = {};
    localRadius = largest;
    for (std::size_t i = 0; i < local.size(); ++i)
        for (std::size_t j = i + 1; j < local.size(); ++j)
            for (std::size_t k = j + 1; k < local.size(); ++k) {
                Vector2d centre;
                double radius;
                circumscribeTriangle(local[i], local[j], local[k], centre, radius);
                if (radius < localRadius && allPointsInCircle(centre, radius, local)) {
                    localCentre = centre;
                    localRadius = radius;
                }
            }
}

// The diagonal of the box is the diameter, so a box of 6 by 8 gives radius 5, even where a smaller
// circle would do.
void ConvexPolygon::computeQuickLocalCenterPosAndRadius()
{
    const Range x = rangeOf(local, &Vector2d::x, localLimit);
    const Range y = rangeOf(local, &Vector2d::y, localLimit);
    localCentre = {(x.least + x.most) / 2, (y.least + y.most) / 2};
    localRadius = distanceBetweenPoints(x.least, y.least, x.most, y.most) / 2;
}

void ConvexPolygon::setFlip(bool x, bool y)
{
    flipX = x;
    flipY = y;
}

void ConvexPolygon::computeAbs()
{
    const std::uint64_t now = Timer::instance().getLastValue();
    // A shared polygon can change owner within a frame, so the clock alone can't tell whether its
    // cached values still hold.
    if (computedAt == now && !multipleUsers)
        return;

    computedAt = now;
    scale = 1;
    // Without an owner, the values from setWorldPos and setAngle stay in use.
    if (element) {
        worldPos = element->getPos();
        angle = element->getAngle();
    }
    computeAbs(localCentre, worldCentre);
    worldRadius = localRadius * scale;
    world.resize(local.size());
    for (std::size_t i = 0; i < local.size(); ++i)
        computeAbs(local[i], world[i]);
}

// The move comes last, or the rotation would swing the point round the origin of the world. With
// flipX, scale 1, angle 0 and the owner at (10, 10), the point (2, 1) lands on (8, 11).
void ConvexPolygon::computeAbs(const Vector2d& localPoint, Vector2d& worldPoint) const
{
    Vector2d p(flipX ? -localPoint.x : localPoint.x, flipY ? -localPoint.y : localPoint.y);
    p *= scale;
    p.rotatePoint(angle);
    worldPoint = p + worldPos;
}

double ConvexPolygon::getLocalMinExtentX() const
{
    return local.empty() ? 0 : rangeOf(local, &Vector2d::x, localLimit).least;
}

double ConvexPolygon::getLocalMaxExtentX() const
{
    return local.empty() ? 0 : rangeOf(local, &Vector2d::x, localLimit).most;
}

double ConvexPolygon::getLocalMinExtentY() const
{
    return local.empty() ? 0 : rangeOf(local, &Vector2d::y, localLimit).least;
}

double ConvexPolygon::getLocalMaxExtentY() const
{
    return local.empty() ? 0 : rangeOf(local, &Vector2d::y, localLimit).most;
}

void ConvexPolygon::getExtents(double& minX, double& maxX, double& minY, double& maxY)
{
    computeAbs();
    const Range x = rangeOf(world, &Vector2d::x, worldLimit);
    const Range y = rangeOf(world, &Vector2d::y, worldLimit);
    minX = x.least;
    maxX = x.most;
    minY = y.least;
    maxY = y.most;
}

namespace {

// Returns how far the first range must move to leave the second; negative means backwards.
double stepOut(const Range& a, const Range& b)
{
    // If one range holds the other, the shorter exit is taken: 0..10 around 2..3 moves on by 3,
    // not back by 8. In a partial overlap the lower range goes back: 0..5 against 3..9 moves by
    // -2.
    const double back = a.most - b.least;
    const double on = b.most - a.least;
    const bool holdsOther = a.most > b.most && a.least < b.least;
    const bool liesInOther = b.most > a.most && b.least <= a.least;

    bool goesBack = a.least < b.least;
    if (holdsOther)
        goesBack = back < on;
    else if (liesInOther)
        goesBack = back <= on;
    return goesBack ? -std::max(back, 0.000001) : std::max(on, 0.000001);
}

}

// The separating axis test: only the normals of the edges can separate two convex polygons. If none
// does, the push is along the normal with the least overlap.
bool ConvexPolygon::intersect(ConvexPolygon* other, Vector2d& push)
{
    computeAbs();
    other->computeAbs();
    if (distanceBetweenPoints(worldCentre, other->worldCentre) >= worldRadius + other->worldRadius)
        return false;

    double leastOverlap = largest;
    Vector2d wayOut;
    for (const Outline* edges : {&world, &other->world})
        for (std::size_t i = 0; i < edges->size(); ++i) {
            const Vector2d edge = (*edges)[i] - (*edges)[(i + 1) % edges->size()];
            // Unit length makes the overlaps of different edges comparable and gives the push its
            // true length in the world.
            Vector2d axis(edge.y, -edge.x);
            axis.normalize();
            // Two equal neighbouring points form an edge without a normal.
            if (axis == Vector2d())
                continue;

            const Range a = rangeAlong(axis, world);
            const Range b = rangeAlong(axis, other->world);
            // A single gap proves that they are apart. An empty polygon also ends here, as its
            // range is inside out.
            if (b.most <= a.least || a.most <= b.least)
                return false;

            const double overlap = std::min(a.most, b.most) - std::max(a.least, b.least);
            if (overlap < leastOverlap) {
                leastOverlap = overlap;
                wayOut = axis * stepOut(a, b);
            }
        }
    // No edge gave an axis, as when both polygons have a single point.
    if (leastOverlap == largest)
        return false;
    push = wayOut;
    return true;
}

bool ConvexPolygon::isPointInside(const Vector2d& p)
{
    computeAbs();
    if (world.empty() || distanceBetweenPoints(p, worldCentre) >= worldRadius)
        return false;

    for (std::size_t i = 0; i < world.size(); ++i) {
        const Vector2d edge = world[(i + 1) % world.size()] - world[i];
        const Vector2d toPoint = p - world[i];
        // The sign tells on which side of the clockwise edge the point lies. For the edge from (0,
        // 0) to (2, 0), the point (1, 1) gives -2 and is within; (1, 0) gives 0, so the border
        // counts as outside.
        if (toPoint.x * edge.y - toPoint.y * edge.x >= 0)
            return false;
    }
    return true;
}

bool ConvexPolygon::intersectLineSegment(double x1, double y1, double x2, double y2)
{
    computeAbs();
    const Vector2d start(x1, y1);
    const Vector2d end(x2, y2);
    const double halfLength = distanceBetweenPoints(start, end) / 2;
    if (distanceBetweenPoints((start + end) / 2, worldCentre) >= halfLength + worldRadius)
        return false;

    for (std::size_t i = 0; i < world.size(); ++i) {
        const Vector2d& a = world[i];
        const Vector2d& b = world[(i + 1) % world.size()];
        if (lineSegmentIntersect(x1, y1, x2, y2, a.x, a.y, b.x, b.y))
            return true;
    }
    // Without a crossing, the segment can still lie wholly within the polygon.
    return isPointInside(start) && isPointInside(end);
}

// Appends to the points already held, without the convexity check of addPoint, so the element must
// list a convex outline clockwise. The circle is read as well, not computed.
void ConvexPolygon::readXML(XmlElement& element)
{
    localCentre = {};
    element.queryDoubleAttribute("circleradius", localRadius);
    element.queryDoubleAttribute("circlex", localCentre.x);
    element.queryDoubleAttribute("circley", localCentre.y);

    element.resetIterateChildren();
    while (const XmlElement child = element.iterateChildren("point")) {
        Vector2d& point = local.emplace_back();
        child.queryDoubleAttribute("x", point.x);
        child.queryDoubleAttribute("y", point.y);
    }
    forceAbsRecompute();
}

void ConvexPolygon::writeXML(XmlElement& element) const
{
    if (!isConvex(local))
        return;

    element.setDoubleAttribute("circleradius", localRadius);
    element.setDoubleAttribute("circlex", localCentre.x);
    element.setDoubleAttribute("circley", localCentre.y);
    for (const Vector2d& p : local) {
        XmlElement child("point");
        child.setDoubleAttribute("x", p.x);
        child.setDoubleAttribute("y", p.y);
        element.insertEndChild(child);
    }
}

void ConvexPolygon::draw(Canvas& canvas, bool filled, const Colour& colour)
{
    computeAbs();
    if (filled) {
        const Colour faint(colour.r, colour.g, colour.b, colour.a * 0.33f);
        // A fan from point 0 covers a convex outline: 5 points give 3 triangles.
        for (std::size_t i = 1; i + 1 < world.size(); ++i)
            canvas.drawFillTriangle(canvas.toScreen(world[0]), canvas.toScreen(world[i]),
                                    canvas.toScreen(world[i + 1]), faint);
    }

    const auto corner = [&](std::size_t i) {
        const Vector2d& p = world[i % world.size()];
        return canvas.toScreen(Vector2d(roundToInt(p.x), roundToInt(p.y)));
    };
    if (world.size() >= 2)
        for (std::size_t i = 0; i < world.size(); ++i)
            canvas.drawLine(corner(i), corner(i + 1), colour);

    const Colour inverse(1 - colour.r, 1 - colour.g, 1 - colour.b, 1);
    for (const Vector2d& p : world)
        canvas.plotPixel(canvas.toScreen(p), inverse);
}

}
