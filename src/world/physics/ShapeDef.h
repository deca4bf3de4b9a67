#pragma once

#include "core/math/Colour.h"
#include "core/math/Outline.h"
#include "world/WorldBox.h"

#include <box2d/b2_math.h>

#include <algorithm>
#include <cassert>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace BGUI {
class BinaryFile;
class XmlElement;
}
class MultiLevel;
class SpriteToScreen;

// How far a shape reaches along and across a heading. The function that returns it says in which
// coordinates.
struct ShapeEdges {
    BGUI::Vector2d top;
    BGUI::Vector2d bottom;
    double front = 0; // along the heading

    void widen(const ShapeEdges& other)
    {
        if (other.top.y < top.y)
            top = other.top;
        if (other.bottom.y > bottom.y)
            bottom = other.bottom;
        front = std::max(front, other.front);
    }
};

// Corners in physics units around the body's centre, in order but of either winding. A circle is one
// corner with a radius. It needs no heap, because a growing creature gets a new body in every update.
class PhysicsOutline {
public:
    static constexpr int mostCorners = 8;

    explicit PhysicsOutline(float radius = 0) : radius(radius) {}

    void add(const b2Vec2& corner)
    {
        assert(count < mostCorners);
        corners[count++] = corner;
    }
    std::span<const b2Vec2> getCorners() const { return {corners, count}; }
    float getRadius() const { return radius; }

private:
    b2Vec2 corners[mostCorners] = {};
    std::size_t count = 0;
    float radius;
};

// A part of the outline of anything that collides, senses or covers an area, in coordinates of its
// owner. The owner scales it, by its width for most, and may mirror it top to bottom.
class ShapeDef {
public:
    virtual ~ShapeDef() = default;

    static std::shared_ptr<ShapeDef> createShape(const std::string& typeName); // none when unknown
    virtual int getType() const = 0;
    virtual std::string getTypeName() const = 0;

    // With `limit` a polygon keeps to the 8 corners that the physics library takes.
    virtual void readXML(BGUI::XmlElement& element, bool limit) = 0;
    virtual void writeXML(BGUI::XmlElement& element) const = 0;
    virtual void readBinary(BGUI::BinaryFile& file, bool limit) = 0;
    virtual void writeBinary(BGUI::BinaryFile& file) const = 0;
    virtual void writeFlashXML(BGUI::XmlElement& element) const = 0; // appends its export form

    virtual double getExtentX1() const = 0;
    virtual double getExtentY1() const = 0;
    virtual double getExtentX2() const = 0;
    virtual double getExtentY2() const = 0;
    virtual BGUI::Vector2d getMinPointY() const = 0; // the topmost one
    virtual BGUI::Vector2d getMaxPointY() const = 0;

    // After mirroring and turning, so that a heading of that angle points along +x.
    virtual ShapeEdges getEdgesRotatedCoords(double angle, bool mirror) const = 0;

    virtual void rescale(double dx, double dy, double factor) = 0; // moves, then scales
    virtual double getArea() const = 0;
    virtual BGUI::Vector2d getRandomPoint() const = 0;
    virtual std::vector<BGUI::Vector2d> getCorners() const = 0; // a circle gives eight
    virtual PhysicsOutline getPhysicsOutline(bool mirror, double scale) const = 0;

    virtual void draw(const SpriteToScreen& mapping, const BGUI::Vector2d& pos, double angle,
                      double scale, bool mirror, const BGUI::Colour& colour, bool fill) const = 0;

    virtual std::shared_ptr<ShapeDef> clone() const = 0;

    // Despite its name, this converts into the coordinates of the level that play has left.
    void convertOldToCurrent(const MultiLevel& levels);

protected:
    // Converts a point of the shape to world coordinates.
    static BGUI::Vector2d placed(BGUI::Vector2d point, const BGUI::Vector2d& pos, double angle,
                                 double scale, bool mirror);
};
