#pragma once

#include "core/math/Colour.h"
#include "core/math/Outline.h"

#include <cstdint>
#include <optional>

namespace BGUI {

class Canvas;
class Placed;
class XmlElement;

// A convex outline in the coordinates of an owner, which places it in the world. Its points run
// clockwise on the screen. World values are cached for one frame. Call setMultipleUsers on a
// polygon that several owners share, or it keeps the position of the first owner.
class ConvexPolygon {
public:
    // Does nothing if the point would make the polygon concave.
    void addPoint(const Vector2d& p);
    void setPoint(int i, const Vector2d& p);
    void removePoint(int i);
    Vector2d getPoint(int i) const; // returns (0, 0) for an invalid index
    int getNumPoints() const { return static_cast<int>(local.size()); }

    void resetIterator() { iterator = 0; }
    Vector2d next() { return getPoint(iterator++); }
    bool isDone() const { return iterator >= getNumPoints(); }

    void createNSided(const Vector2d& centre, double radius, int sides);
    void createRect(double x1, double y1, double x2, double y2);
    void sweepPoly(const Vector2d& v); // grows to the area covered when moved by v

    void computeLocalCenterPosAndRadius();      // the smallest circle around the points
    void computeQuickLocalCenterPosAndRadius(); // uses the circle around their bounding box
    Vector2d getLocalCenterPos() const { return localCentre; }
    double getLocalRadius() const { return localRadius; }
    Vector2d getAbsCenterPos() const { return worldCentre; }
    double getAbsRadius() const { return worldRadius; }

    void setElement(const Placed* owner) { element = owner; }
    void setMultipleUsers(bool several) { multipleUsers = several; }
    void forceAbsRecompute() { computedAt.reset(); }
    void setWorldPos(const Vector2d& pos) { worldPos = pos; }
    void setAngle(double degrees) { angle = degrees; }
    void setScale(double factor) { scale = factor; }
    void setFlip(bool x, bool y);
    void computeAbs();
    void computeAbs(const Vector2d& localPoint, Vector2d& worldPoint) const;

    double getLocalMinExtentX() const;
    double getLocalMaxExtentX() const;
    double getLocalMinExtentY() const;
    double getLocalMaxExtentY() const;
    void getExtents(double& minX, double& maxX, double& minY, double& maxY); // in the world

    // Touching counts as apart. `push` is the move that takes this polygon out of the other one, and
    // stays untouched when they are apart.
    bool intersect(ConvexPolygon* other, Vector2d& push);
    bool isPointInside(const Vector2d& p);
    bool intersectLineSegment(double x1, double y1, double x2, double y2);

    void readXML(XmlElement& element);
    void writeXML(XmlElement& element) const; // nothing when the outline isn't convex

    void draw(Canvas& canvas, bool filled, const Colour& colour);

private:
    Outline local;
    Vector2d localCentre;
    double localRadius = 0;
    int iterator = 0;

    const Placed* element = nullptr; // not owned
    bool multipleUsers = false;
    Vector2d worldPos;
    double angle = 0; // degrees
    double scale = 1;
    bool flipX = false;
    bool flipY = false;

    std::optional<std::uint64_t> computedAt; // the frame clock's time; empty when out of date
    Outline world;
    Vector2d worldCentre;
    double worldRadius = 0;
};

}
