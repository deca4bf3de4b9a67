/*
 * Keeps a circle as a centre and a radius and works out its extents, its extreme points and its
 * area from these two on each call. Nothing is cached, so a setter needs no follow-up and the next
 * call sees the new values.
 */
#pragma once

#include "world/physics/ShapeDef.h"

class ShapeDefCircle : public ShapeDef {
public:
    // ShapeDefs writes this name in front of each saved shape and hands it to createShape when it
    // reads. Another name here would no longer match the files that exist.
    static std::string getStaticTypeName() { return "circle"; }
    int getType() const override { return 0; }
    std::string getTypeName() const override { return getStaticTypeName(); }

    void setCenter(const BGUI::Vector2d& point) { centre = point; }
    BGUI::Vector2d getCenter() const { return centre; }
    void setRadius(double r) { radius = r; }
    double getRadius() const { return radius; }

    void readXML(BGUI::XmlElement& element, bool limit) override;
    void writeXML(BGUI::XmlElement& element) const override;
    void readBinary(BGUI::BinaryFile& file, bool limit) override;
    void writeBinary(BGUI::BinaryFile& file) const override;
    void writeFlashXML(BGUI::XmlElement& element) const override;

    double getExtentX1() const override { return centre.x - radius; }
    double getExtentY1() const override { return centre.y - radius; }
    double getExtentX2() const override { return centre.x + radius; }
    double getExtentY2() const override { return centre.y + radius; }
    // On the screen y grows downwards, so this is the top of the circle: centre (5, 20) and radius
    // 10 give (5, 10).
    BGUI::Vector2d getMinPointY() const override { return {centre.x, centre.y - radius}; }
    BGUI::Vector2d getMaxPointY() const override { return {centre.x, centre.y + radius}; }
    ShapeEdges getEdgesRotatedCoords(double angle, bool mirror) const override;

    void rescale(double dx, double dy, double factor) override;
    double getArea() const override { return 3.14159 * radius * radius; }
    BGUI::Vector2d getRandomPoint() const override; // denser towards the centre
    std::vector<BGUI::Vector2d> getCorners() const override;
    PhysicsOutline getPhysicsOutline(bool mirror, double scale) const override;

    void draw(const SpriteToScreen& mapping, const BGUI::Vector2d& pos, double angle, double scale,
              bool mirror, const BGUI::Colour& colour, bool fill) const override;

    std::shared_ptr<ShapeDef> clone() const override;

private:
    BGUI::Vector2d centre;
    double radius = 10;
};
