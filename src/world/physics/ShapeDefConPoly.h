#pragma once

#include "world/physics/ShapeDef.h"

// A convex polygon. Its corners run clockwise on the screen, in whatever order they came.
class ShapeDefConPoly : public ShapeDef {
public:
    static constexpr int mostFixtureCorners = PhysicsOutline::mostCorners;

    static std::string getStaticTypeName() { return "poly"; }
    int getType() const override { return 1; }
    std::string getTypeName() const override { return getStaticTypeName(); }

    // Ignores a point that would make the polygon concave, or a ninth point when the limit is on.
    void addPoint(const BGUI::Vector2d& point, bool limit);
    void setPoint(int i, const BGUI::Vector2d& point) { BGUI::setConvexPoint(points, i, point); }
    void removePoint(int i);
    int getNumPoints() const { return static_cast<int>(points.size()); }
    BGUI::Vector2d getPoint(int i) const; // (0, 0) outside the list
    BGUI::Vector2d getPolyCenter() const; // the mean of the corners

    void removeFlattestCorners(int most); // until at most that many are left

    void readXML(BGUI::XmlElement& element, bool limit) override;
    void writeXML(BGUI::XmlElement& element) const override;
    void readBinary(BGUI::BinaryFile& file, bool limit) override;
    void writeBinary(BGUI::BinaryFile& file) const override;
    void writeFlashXML(BGUI::XmlElement& element) const override; // as a rotated rectangle

    double getExtentX1() const override;
    double getExtentY1() const override;
    double getExtentX2() const override;
    double getExtentY2() const override;
    BGUI::Vector2d getMinPointY() const override;
    BGUI::Vector2d getMaxPointY() const override;
    ShapeEdges getEdgesRotatedCoords(double angle, bool mirror) const override;

    void rescale(double dx, double dy, double factor) override;
    double getArea() const override;
    BGUI::Vector2d getRandomPoint() const override;
    std::vector<BGUI::Vector2d> getCorners() const override { return points; }
    PhysicsOutline getPhysicsOutline(bool mirror, double scale) const override;

    void draw(const SpriteToScreen& mapping, const BGUI::Vector2d& pos, double angle, double scale,
              bool mirror, const BGUI::Colour& colour, bool fill) const override;

    std::shared_ptr<ShapeDef> clone() const override;

private:
    BGUI::Outline points;
};
