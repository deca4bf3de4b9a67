#pragma once

#include "core/math/ConvexPolygon.h"

#include <vector>

namespace BGUI {

// The polygons that make up one outline. Each query places them at the owners that it is given.
class ConvexPolygons {
public:
    void add(const ConvexPolygon& polygon) { polygons.push_back(polygon); }
    void clear() { polygons.clear(); }

    double getLocalMinExtentX() const; // these return 0 if there are no polygons
    double getLocalMaxExtentX() const;
    double getLocalMinExtentY() const;
    double getLocalMaxExtentY() const;

    void forceAbsRecompute();

    // The push vectors of all pairs that meet are added to `push`.
    bool checkIntersection(ConvexPolygons* other, const Placed* first, const Placed* second,
                           Vector2d& push);
    bool checkPointIntersection(const Placed* element, const Vector2d& p);

    void readXML(XmlElement& element, bool multipleUsers); // appends
    void writeXML(XmlElement& element) const;

    void draw(const Placed* element, Canvas& canvas, bool filled, const Colour& colour);

private:
    std::vector<ConvexPolygon> polygons;
};

}
