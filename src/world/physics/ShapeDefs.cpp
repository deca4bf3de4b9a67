/*
 * Manages a list of shapes as one outline: it loads and saves them, measures them together and
 * turns them into a Box2D body. A body is made in a fixed order: createB2BodyNoAdd places it,
 * addShapesToBody gives it fixtures, and postAddB2Body works out the mass from them.
 * generateSmallScale derives the simpler polygon that addShapesToBody uses in place of the list
 * when asked to. The binary reader and writer must keep the same order of fields.
 */
#include "world/physics/ShapeDefs.h"

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "core/math/RandomNumbers.h"
#include "world/elements/Element.h"
#include "world/physics/Fixtures.h"
#include "world/physics/ShapeDefConPoly.h"
#include "world/physics/Units.h"

#include <box2d/b2_fixture.h>

#include <algorithm>
#include <ranges>

using BGUI::Vector2d;

void ShapeDefs::generateSmallScale()
{
    // Drops the old polygon before the early return, so that none is left over from a longer list.
    smallShape.reset();
    if (shapes.size() < 2)
        return;

    std::vector<Vector2d> candidates;
    for (const std::shared_ptr<ShapeDef>& shape : shapes)
        for (const Vector2d& corner : shape->getCorners())
            candidates.push_back(corner);

    // Starting at (0, 0) takes the owner's centre into the box: corners with x from 20 to 30 give
    // a box from 0 to 30, whose centre has x = 15.
    Vector2d least, most; // the owner's centre is always inside
    for (const Vector2d& p : candidates) {
        least = {std::min(least.x, p.x), std::min(least.y, p.y)};
        most = {std::max(most.x, p.x), std::max(most.y, p.y)};
    }
    const Vector2d centre = (least + most) / 2;
    // Tries the farthest corners first, so that they span the polygon and nearer ones inside it
    // are turned down. The stable sort keeps equally far corners in list order, so the same shapes
    // give the same polygon.
    std::stable_sort(candidates.begin(), candidates.end(),
                     [&](const Vector2d& a, const Vector2d& b) {
                         return (a - centre).getR() > (b - centre).getR();
                     });

    const auto outline = std::make_shared<ShapeDefConPoly>();
    // Adds without the limit, so that every candidate gets its chance; the flattest corners go
    // afterwards, when the whole outline is known.
    for (const Vector2d& candidate : candidates)
        outline->addPoint(candidate, false);
    outline->removeFlattestCorners(ShapeDefConPoly::mostFixtureCorners - 1);
    smallShape = outline;
}

void ShapeDefs::readXML(BGUI::XmlElement& element, bool limit)
{
    // An unknown type gives null and the callers skip it. That does no harm here, because each
    // shape has an XML element of its own.
    const auto read = [&](BGUI::XmlElement& child) {
        std::string type;
        child.queryStringAttribute("type", type);
        std::shared_ptr<ShapeDef> shape = ShapeDef::createShape(type);
        if (shape)
            shape->readXML(child, limit);
        return shape;
    };

    element.resetIterateChildren();
    while (BGUI::XmlElement child = element.iterateChildren("shape"))
        if (std::shared_ptr<ShapeDef> shape = read(child))
            shapes.push_back(std::move(shape));

    // The element remembers how far it has been iterated, so it has to be reset before a search
    // for another name, and once more at the end for the next reader. Only the first small shape
    // counts.
    element.resetIterateChildren();
    if (BGUI::XmlElement child = element.iterateChildren("smallshape"))
        if (std::shared_ptr<ShapeDef> shape = read(child))
            smallShape = std::move(shape);
    element.resetIterateChildren();
}

void ShapeDefs::writeXML(BGUI::XmlElement& element) const
{
    const auto write = [&](const char* name, const ShapeDef& shape) {
        BGUI::XmlElement child(name);
        child.setAttribute("type", shape.getTypeName());
        shape.writeXML(child);
        element.insertEndChild(child);
    };
    for (const std::shared_ptr<ShapeDef>& shape : shapes)
        write("shape", *shape);
    if (smallShape)
        write("smallshape", *smallShape);
}

// Reads in the order of writeBinary: a count, the shapes, a flag, and the small shape if the flag
// is set.
void ShapeDefs::readBinary(BGUI::BinaryFile& file, bool limit)
{
    const auto read = [&]() {
        std::shared_ptr<ShapeDef> shape = ShapeDef::createShape(file.readString());
        if (shape)
            shape->readBinary(file, limit);
        else
            file.setFailed(); // its length is unknown, so nothing after it can be read
        return shape;
    };

    const int count = file.readCount(2 * sizeof(std::int32_t)); // a type and at least a count
    for (int i = 0; i < count; ++i)
        if (std::shared_ptr<ShapeDef> shape = read())
            shapes.push_back(std::move(shape));
    if (file.readBoolean())
        if (std::shared_ptr<ShapeDef> shape = read())
            smallShape = std::move(shape);
}

void ShapeDefs::writeBinary(BGUI::BinaryFile& file) const
{
    const auto write = [&](const ShapeDef& shape) {
        file.writeString(shape.getTypeName());
        shape.writeBinary(file);
    };
    file.writeInt(static_cast<int>(shapes.size()));
    for (const std::shared_ptr<ShapeDef>& shape : shapes)
        write(*shape);
    // The flag is written even without a small shape, since the reader has no other way to know
    // whether one follows.
    file.writeBoolean(smallShape != nullptr);
    if (smallShape)
        write(*smallShape);
}

void ShapeDefs::writeFlashXML(BGUI::XmlElement& element) const
{
    for (const std::shared_ptr<ShapeDef>& shape : shapes)
        shape->writeFlashXML(element);
}

ShapeEdges ShapeDefs::getEdges(double angle, bool mirror) const
{
    if (shapes.empty())
        return {};

    // Each shape measures itself in coordinates turned so that the heading is the x axis, where
    // the results can be compared directly. Starting from the first shape instead of zeros keeps
    // the owner's centre out of the result.
    ShapeEdges widest = shapes.front()->getEdgesRotatedCoords(angle, mirror);
    for (const std::shared_ptr<ShapeDef>& shape : shapes)
        widest.widen(shape->getEdgesRotatedCoords(angle, mirror));
    // Turns the two points back into the owner's coordinates. The distance to the front stays as
    // it is, because it is measured along the heading.
    widest.top.rotatePoint(angle);
    widest.bottom.rotatePoint(angle);
    return widest;
}

Vector2d ShapeDefs::getMinPointY() const
{
    return getEdges(0, false).top;
}

Vector2d ShapeDefs::getMaxPointY() const
{
    return getEdges(0, false).bottom;
}

Vector2d ShapeDefs::getRandomPoint() const
{
    if (shapes.empty())
        return {};
    // Weighs the shapes by area, so that a large one is chosen more often. Where two shapes
    // overlap, both can supply a point, so points are denser there.
    const auto areas = shapes | std::views::transform(&ShapeDef::getArea);
    return shapes[BGUI::randomIndex(areas)]->getRandomPoint();
}

PhysicsBody ShapeDefs::createB2BodyNoAdd(const std::shared_ptr<b2World>& world, const Vector2d& pos,
                                         double angle, double linearDamping, double angularDamping,
                                         Element& element, bool fixedRotation, bool isStatic)
{
    b2BodyDef def;
    def.type = isStatic ? b2_staticBody : b2_dynamicBody;
    def.position = units::toPhysics(pos);
    def.angle = units::toPhysicsAngle(angle);
    def.linearDamping = units::toPhysicsDamping(linearDamping);
    def.angularDamping = units::toPhysicsDamping(angularDamping);
    def.fixedRotation = fixedRotation;
    // This is a plain address that keeps nothing alive, so the element must outlive the body and
    // must not move in memory.
    def.userData.pointer = reinterpret_cast<std::uintptr_t>(&element);
    return {world->CreateBody(&def), {world}};
}

void ShapeDefs::addShapesToBody(b2Body& body, bool mirror, double scale, bool useSmall, bool sensor,
                                double density, double friction, double restitution) const
{
    b2FixtureDef settings;
    settings.isSensor = sensor;
    // A sensor gets no density and so adds nothing to the mass. For other fixtures a negative or
    // non-finite density becomes 0, because Box2D aborts on it.
    settings.density = sensor ? 0 : static_cast<float>(std::max(units::finite(density), 0.0));
    settings.friction = static_cast<float>(units::finite(friction));
    settings.restitution = static_cast<float>(units::finite(restitution));

    // Falls back to the full list if there is no small shape, so callers may ask for it in any
    // case.
    if (useSmall && smallShape)
        makeFixtures(body, {&smallShape, 1}, mirror, scale, settings);
    else
        makeFixtures(body, shapes, mirror, scale, settings);
}

// Computes the mass itself, because Box2D aborts when rounding makes the inertia 0, as it does for
// a small shape far from the centre. Contacts do not rotate such a body.
void ShapeDefs::postAddB2Body(b2Body& body)
{
    constexpr float mostMass = 1e20f; // larger masses would overflow a float

    b2MassData total = {0, {0, 0}, 0};
    for (const b2Fixture* fixture = body.GetFixtureList(); fixture; fixture = fixture->GetNext()) {
        b2MassData part;
        fixture->GetMassData(&part);
        total.mass += part.mass;
        // Sums the centres weighted by mass; the division comes below. Masses 1 at x = 0 and 3 at
        // x = 4 sum to 12, and 12 / 4 puts the centre at 3.
        total.center += part.mass * part.center;
        total.I += part.I;
    }
    // A mass that is not a number fails both comparisons and so gets the replacement too, as does
    // a body that has only sensors.
    if (total.mass > 0 && total.mass < mostMass)
        total.center *= 1 / total.mass;
    else
        total = {1, {0, 0}, 0}; // without a mass it would never move

    // Box2D gives and expects the inertia about the body's origin and subtracts this same product
    // itself, so the difference serves only as a test. With mass 1 at distance 100 and an inertia
    // of 0.5 about its own centre, 0.5 is less than 1e-4 * 10000.5, so it is set to 0.
    const float inertia = total.I - total.mass * b2Dot(total.center, total.center);
    // The negated comparison also catches a result that is not a number.
    if (!(inertia > 1e-4f * total.I))
        total.I = 0;
    body.SetMassData(&total);
}

PhysicsBody ShapeDefs::createB2Body(const std::shared_ptr<b2World>& world, const Vector2d& pos,
                                    double angle, bool mirror, double linearDamping,
                                    double angularDamping, Element& element, double scale,
                                    bool useSmall, bool fixedRotation, bool isStatic,
                                    double density, double friction, double restitution) const
{
    PhysicsBody body = createB2BodyNoAdd(world, pos, angle, linearDamping, angularDamping, element,
                                         fixedRotation, isStatic);
    addShapesToBody(*body, mirror, scale, useSmall, false, density, friction, restitution);
    // Has to come last, since it reads the mass from the fixtures that were just added.
    postAddB2Body(*body);
    return body;
}
