#pragma once

#include "world/physics/PhysicsBody.h"
#include "world/physics/ShapeDef.h"

#include <memory>
#include <vector>

class Element;

// The outline of a wall, an area or an entity: circles and convex polygons, plus one simpler
// polygon that replaces them while the owner is small. An entity's definition and all its copies
// share one list, so do not change it once it is in use.
class ShapeDefs {
public:
    const std::vector<std::shared_ptr<ShapeDef>>& getShapes() const { return shapes; }
    std::vector<std::shared_ptr<ShapeDef>>& getShapes() { return shapes; }
    const std::shared_ptr<ShapeDef>& getSmallShape() const { return smallShape; }

    void generateSmallScale(); // none for fewer than two shapes

    // The readers append. See ShapeDef for `limit`.
    void readXML(BGUI::XmlElement& element, bool limit);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file, bool limit);
    void writeBinary(BGUI::BinaryFile& file) const;
    void writeFlashXML(BGUI::XmlElement& element) const;

    // The widest points across a heading, and how far the front is along it. All 0 when empty. The
    // points are in the owner's coordinates, after mirroring.
    ShapeEdges getEdges(double angle, bool mirror) const;
    BGUI::Vector2d getMinPointY() const;
    BGUI::Vector2d getMaxPointY() const;
    BGUI::Vector2d getRandomPoint() const; // the owner's centre when empty

    // Creates a body in three steps, for callers that add several lists. The last step sets the
    // mass; call it again after SetType or SetFixedRotation, which reset the mass.
    static PhysicsBody createB2BodyNoAdd(const std::shared_ptr<b2World>& world,
                                         const BGUI::Vector2d& pos, double angle,
                                         double linearDamping, double angularDamping,
                                         Element& element, bool fixedRotation, bool isStatic);
    void addShapesToBody(b2Body& body, bool mirror, double scale, bool useSmall, bool sensor,
                         double density, double friction, double restitution) const;
    static void postAddB2Body(b2Body& body);

    PhysicsBody createB2Body(const std::shared_ptr<b2World>& world, const BGUI::Vector2d& pos,
                             double angle, bool mirror, double linearDamping, double angularDamping,
                             Element& element, double scale, bool useSmall, bool fixedRotation,
                             bool isStatic, double density, double friction,
                             double restitution) const;

private:
    std::vector<std::shared_ptr<ShapeDef>> shapes;
    std::shared_ptr<ShapeDef> smallShape;
};
