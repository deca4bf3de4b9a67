/*
 * Treats several convex polygons as one shape by asking them in turn and combining the answers, so
 * the whole may be concave. A query sets the owner it is given on each polygon just before testing
 * it, and the polygon then places itself. Shapes that several owners use within a frame must be
 * read with multipleUsers set.
 */
#include "core/math/ConvexPolygons.h"

#include "core/files/XmlElement.h"

#include <algorithm>

namespace BGUI {

namespace {

// Returns the first of the polygons' extents under `order`, or 0 if there are no polygons.
template <class Order>
double outermost(const std::vector<ConvexPolygon>& polygons,
                 double (ConvexPolygon::*extent)() const, Order isFurtherOut)
{
    if (polygons.empty())
        return 0;
    // Starts from a real extent and not from 0, so a shape that spans 5 to 9 reports 5 as its
    // minimum.
    double found = (polygons.front().*extent)();
    for (const ConvexPolygon& polygon : polygons)
        if (isFurtherOut((polygon.*extent)(), found))
            found = (polygon.*extent)();
    return found;
}

}

double ConvexPolygons::getLocalMinExtentX() const
{
    return outermost(polygons, &ConvexPolygon::getLocalMinExtentX, std::less());
}

double ConvexPolygons::getLocalMaxExtentX() const
{
    return outermost(polygons, &ConvexPolygon::getLocalMaxExtentX, std::greater());
}

double ConvexPolygons::getLocalMinExtentY() const
{
    return outermost(polygons, &ConvexPolygon::getLocalMinExtentY, std::less());
}

double ConvexPolygons::getLocalMaxExtentY() const
{
    return outermost(polygons, &ConvexPolygon::getLocalMaxExtentY, std::greater());
}

void ConvexPolygons::forceAbsRecompute()
{
    for (ConvexPolygon& polygon : polygons)
        polygon.forceAbsRecompute();
}

// Tests every pair without stopping early, since each adds its own way out: two pairs that each
// need (3, 0) give (6, 0). The caller must clear push beforehand to get this sum alone.
bool ConvexPolygons::checkIntersection(ConvexPolygons* other, const Placed* first,
                                       const Placed* second, Vector2d& push)
{
    bool doMeet = false;
    for (ConvexPolygon& a : polygons) {
        a.setElement(first);
        for (ConvexPolygon& b : other->polygons) {
            b.setElement(second);
            Vector2d way;
            if (a.intersect(&b, way)) {
                push += way;
                doMeet = true;
            }
        }
    }
    return doMeet;
}

bool ConvexPolygons::checkPointIntersection(const Placed* element, const Vector2d& p)
{
    // The search stops at the first hit, so later polygons keep their former owner.
    return std::any_of(polygons.begin(), polygons.end(), [&](ConvexPolygon& polygon) {
        polygon.setElement(element);
        return polygon.isPointInside(p);
    });
}

void ConvexPolygons::readXML(XmlElement& element, bool multipleUsers)
{
    element.resetIterateChildren();
    while (XmlElement child = element.iterateChildren("convexpoly")) {
        ConvexPolygon& polygon = polygons.emplace_back();
        polygon.readXML(child);
        polygon.setMultipleUsers(multipleUsers);
    }
}

void ConvexPolygons::writeXML(XmlElement& element) const
{
    for (const ConvexPolygon& polygon : polygons) {
        XmlElement child("convexpoly");
        polygon.writeXML(child);
        // A polygon that isn't convex still leaves an empty element here, which reads back as a
        // polygon without points.
        element.insertEndChild(child);
    }
}

void ConvexPolygons::draw(const Placed* element, Canvas& canvas, bool filled, const Colour& colour)
{
    for (ConvexPolygon& polygon : polygons) {
        polygon.setElement(element);
        polygon.draw(canvas, filled, colour);
    }
}

}
