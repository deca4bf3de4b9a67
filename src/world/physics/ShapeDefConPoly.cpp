/*
 * Keeps a convex polygon as a list of corners and answers questions about its extent, area, random
 * points, physics outline and picture from that list. Corners from a file or an editor pass
 * through addPoint, which leaves the test for convexity to addConvexPoint; the rest of the code
 * relies on that convexity. Area and random points share one division into triangles around the
 * mean of the corners. An empty list is allowed, so whatever divides by the number of corners is
 * guarded first.
 */
#include "world/physics/ShapeDefConPoly.h"

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "core/math/Geometry.h"
#include "core/math/RandomNumbers.h"
#include "graphics/Shapes.h"
#include "world/physics/Units.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <ranges>

using BGUI::Outline;
using BGUI::Vector2d;

namespace {

bool isLeftOf(const Vector2d& a, const Vector2d& b)
{
    return a.x < b.x;
}

// On the screen y grows downwards, so the smaller y is the higher point.
bool isAbove(const Vector2d& a, const Vector2d& b)
{
    return a.y < b.y;
}

// Returns the least point under `order`, the first one on ties. An empty polygon gives (0, 0), so
// its extents are all 0.
template <class Order>
Vector2d first(const Outline& points, Order order)
{
    return points.empty() ? Vector2d() : *std::min_element(points.begin(), points.end(), order);
}

// Returns the greatest point under `order`; the first one on ties.
template <class Order>
Vector2d last(const Outline& points, Order order)
{
    return points.empty() ? Vector2d() : *std::max_element(points.begin(), points.end(), order);
}

// Divides by the number of points, so callers must rule out an empty list first.
Vector2d meanOf(const Outline& points)
{
    return std::accumulate(points.begin(), points.end(), Vector2d()) /
           static_cast<double>(points.size());
}

// Returns a view of the areas of the triangles between the centre and each edge.
auto sliceAreas(const Outline& points)
{
    // The view computes each area when it is read and refers to `points`, so the list must outlive
    // it. The centre is worked out just once, when the view is made, which is why the list must
    // not be empty.
    return std::views::iota(0, static_cast<int>(points.size())) |
           std::views::transform([&points, centre = meanOf(points)](int i) {
               // The remainder joins the last corner to the first. The mean of a convex polygon's
               // corners lies inside it, so the slices cover it without overlap: a square from (0,
               // 0) to (2, 2) has the centre (1, 1) and four slices of area 1.
               return BGUI::getTriangleArea(centre, points[i], points[(i + 1) % points.size()]);
           });
}

}

void ShapeDefConPoly::addPoint(const Vector2d& point, bool limit)
{
    // With the limit on, the points that come first win: once the list is full, a later one is
    // dropped even if it lies farther out.
    if (!limit || getNumPoints() < mostFixtureCorners)
        BGUI::addConvexPoint(points, point);
}

// Ignores an index outside the list. A convex polygon stays convex without one of its corners, so
// nothing else needs checking.
void ShapeDefConPoly::removePoint(int i)
{
    if (i >= 0 && i < getNumPoints())
        points.erase(points.begin() + i);
}

Vector2d ShapeDefConPoly::getPoint(int i) const
{
    return i >= 0 && i < getNumPoints() ? points[i] : Vector2d();
}

Vector2d ShapeDefConPoly::getPolyCenter() const
{
    return points.empty() ? Vector2d() : meanOf(points);
}

// Takes away one corner at a time, the one with the widest angle between its two edges, because
// losing it changes the outline least. `most` must not be negative, or the loop would never end on
// an empty list.
void ShapeDefConPoly::removeFlattestCorners(int most)
{
    // The angles are measured afresh in each round, since a removal changes those of both
    // neighbours.
    while (getNumPoints() > most) {
        const int count = getNumPoints();
        int flattest = 0;
        double widest = -1;
        for (int i = 0; i < count; ++i) {
            const int corner = (i + 1) % count;
            // Both edges point away from the corner, so a straight line gives 180 degrees and a
            // square corner 90. If a square has a fifth corner in the middle of one side, that one
            // goes first.
            const Vector2d in = points[i] - points[corner];
            const Vector2d out = points[(i + 2) % count] - points[corner];
            const double angle = std::abs(BGUI::angleDifference(out.getTheta(), in.getTheta()));
            if (angle > widest) {
                widest = angle;
                flattest = corner;
            }
        }
        removePoint(flattest);
    }
}

void ShapeDefConPoly::readXML(BGUI::XmlElement& element, bool limit)
{
    element.resetIterateChildren();
    while (const BGUI::XmlElement child = element.iterateChildren("p")) {
        Vector2d point;
        child.queryDoubleAttribute("x", point.x);
        child.queryDoubleAttribute("y", point.y);
        addPoint(point, limit);
    }
}

void ShapeDefConPoly::writeXML(BGUI::XmlElement& element) const
{
    for (const Vector2d& point : points) {
        BGUI::XmlElement child("p");
        child.setDoubleAttribute("x", point.x);
        child.setDoubleAttribute("y", point.y);
        element.insertEndChild(child);
    }
}

// Appends to the corners that are there. The order of the fields has to match writeBinary.
void ShapeDefConPoly::readBinary(BGUI::BinaryFile& file, bool limit)
{
    const int count = file.readCount(2 * sizeof(double));
    for (int i = 0; i < count; ++i) {
        Vector2d point;
        // Both numbers are read even if addPoint then drops the point, so that the file stands at
        // the right place for what follows.
        point.x = file.readDouble();
        point.y = file.readDouble();
        addPoint(point, limit);
    }
}

void ShapeDefConPoly::writeBinary(BGUI::BinaryFile& file) const
{
    file.writeInt(getNumPoints());
    for (const Vector2d& point : points) {
        file.writeDouble(point.x);
        file.writeDouble(point.y);
    }
}

void ShapeDefConPoly::writeFlashXML(BGUI::XmlElement& element) const
{
    if (points.empty())
        return;

    // Works on a copy, because the reduction to four corners is only for this format.
    Outline corners = points;
    // Drops the first corner of the shortest edge until four are left, which joins corners that
    // lie close together and keeps the long sides.
    while (corners.size() > 4) {
        const auto edgeLength = [&](std::size_t i) {
            return BGUI::distanceBetweenPoints(corners[i], corners[(i + 1) % corners.size()]);
        };
        std::size_t shortest = 0;
        for (std::size_t i = 1; i < corners.size(); ++i)
            if (edgeLength(i) < edgeLength(shortest))
                shortest = i;
        corners.erase(corners.begin() + shortest);
    }
    // Repeats the last corner if there are fewer than four, since the code below reads corners 0
    // to 3. The extra edge has length 0: a triangle (0, 0), (4, 0), (0, 3) gets the width (4 + 0)
    // / 2 = 2 and the height (5 + 3) / 2 = 4.
    corners.resize(4, Vector2d(corners.back()));

    const Vector2d centre = meanOf(corners);
    const auto side = [&](int a, int b) {
        return BGUI::distanceBetweenPoints(corners[a], corners[b]);
    };
    const auto normal = [&](int a, int b) {
        const Vector2d out = (corners[a] + corners[b]) / 2 - centre;
        return BGUI::wrapAngle(out.getTheta() + 90);
    };

    BGUI::XmlElement child("rotrect");
    child.setDoubleAttribute("posx", centre.x);
    child.setDoubleAttribute("posy", centre.y);
    // Opposite sides of the four corners may differ in length, so each pair is averaged.
    child.setDoubleAttribute("width", (side(0, 1) + side(2, 3)) / 2);
    child.setDoubleAttribute("height", (side(1, 2) + side(3, 0)) / 2);
    child.setDoubleAttribute("angle", BGUI::getAverageAngle(normal(1, 2), normal(3, 0)));
    element.insertEndChild(child);
}

double ShapeDefConPoly::getExtentX1() const
{
    return first(points, isLeftOf).x;
}

double ShapeDefConPoly::getExtentY1() const
{
    return first(points, isAbove).y;
}

double ShapeDefConPoly::getExtentX2() const
{
    return last(points, isLeftOf).x;
}

double ShapeDefConPoly::getExtentY2() const
{
    return last(points, isAbove).y;
}

Vector2d ShapeDefConPoly::getMinPointY() const
{
    return first(points, isAbove);
}

Vector2d ShapeDefConPoly::getMaxPointY() const
{
    return last(points, isAbove);
}

ShapeEdges ShapeDefConPoly::getEdgesRotatedCoords(double angle, bool mirror) const
{
    if (points.empty())
        return {};
    const auto edgesOf = [&](const Vector2d& point) {
        // Turning by the opposite angle lays the heading along the x axis. Then y tells how far a
        // corner is to the side and x how far it is to the front. The result stays in these turned
        // coordinates; ShapeDefs::getEdges turns the points back.
        const Vector2d turned = placed(point, {}, -angle, 1, mirror);
        return ShapeEdges{turned, turned, turned.x};
    };
    // Starts from a real corner and not from zeros, because the polygon may lie wholly to one side
    // of the owner's centre.
    ShapeEdges widest = edgesOf(points.front());
    for (const Vector2d& point : points)
        widest.widen(edgesOf(point));
    return widest;
}

void ShapeDefConPoly::rescale(double dx, double dy, double factor)
{
    // Moves first and scales afterwards, so the shift is in the old units: x = 10 with dx = 5 and
    // factor 2 becomes 30, not 25.
    for (Vector2d& point : points)
        point = (point + Vector2d(dx, dy)) * factor;
}

double ShapeDefConPoly::getArea() const
{
    if (points.empty())
        return 0;
    const auto areas = sliceAreas(points);
    return std::accumulate(areas.begin(), areas.end(), 0.0);
}

Vector2d ShapeDefConPoly::getRandomPoint() const
{
    if (points.empty())
        return {};
    // Passes the areas of the slices as weights, so that a large slice gets more of the points
    // than a small one. The index also names the first corner of the slice's edge.
    const int slice = BGUI::randomIndex(sliceAreas(points));
    return BGUI::getRandomPointInTriangle(getPolyCenter(), points[slice],
                                          points[(slice + 1) % points.size()]);
}

PhysicsOutline ShapeDefConPoly::getPhysicsOutline(bool mirror, double scale) const
{
    // A fixture can hold only so many corners. The surplus ones are removed from a copy, so the
    // polygon itself keeps its full outline, and the copy fits, so the call goes only one level
    // deep.
    if (getNumPoints() > mostFixtureCorners) {
        ShapeDefConPoly fitting = *this;
        fitting.removeFlattestCorners(mostFixtureCorners);
        return fitting.getPhysicsOutline(mirror, scale);
    }

    PhysicsOutline outline;
    // Applies only mirroring and scale, because the position and the angle belong to the body.
    for (const Vector2d& point : points)
        outline.add(units::toPhysics(placed(point, {}, 0, scale, mirror)));
    return outline;
}

void ShapeDefConPoly::draw(const SpriteToScreen& mapping, const Vector2d& pos, double angle,
                           double scale, bool mirror, const BGUI::Colour& colour, bool fill) const
{
    BGUI::Shapes& shapes = BGUI::Shapes::instance();
    Outline corners;
    for (const Vector2d& point : points)
        corners.push_back(placed(point, pos, angle, scale, mirror));

    const auto drawPoly = fill ? &BGUI::Shapes::drawFillPoly : &BGUI::Shapes::drawPoly;
    (shapes.*drawPoly)(&mapping, corners, colour.r, colour.g, colour.b, colour.a);

    // Marks each corner with a white square over a black one that is shifted by 1, so that it
    // shows on light and dark ground. The marks keep their size whatever `scale` is.
    for (const Vector2d& c : corners) {
        shapes.drawRectEdge(&mapping, c.x - 1, c.y - 1, c.x + 3, c.y + 3, 0, 0, 0, 1);
        shapes.drawRectEdge(&mapping, c.x - 2, c.y - 2, c.x + 2, c.y + 2, 1, 1, 1, 0.5);
    }
}

std::shared_ptr<ShapeDef> ShapeDefConPoly::clone() const
{
    return std::make_shared<ShapeDefConPoly>(*this);
}
