/*
 * Implements a shape as a centre and a radius in its owner's coordinates. Edges, physics outline
 * and drawing pass the centre through placed, which mirrors, turns, scales and moves it, while the
 * radius needs scaling at most.
 */
#include "world/physics/ShapeDefCircle.h"

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "core/math/RandomNumbers.h"
#include "graphics/Shapes.h"
#include "world/physics/Units.h"

#include <cmath>

using BGUI::Vector2d;

void ShapeDefCircle::readXML(BGUI::XmlElement& element, bool)
{
    element.queryDoubleAttribute("x", centre.x);
    element.queryDoubleAttribute("y", centre.y);
    element.queryDoubleAttribute("radius", radius);
}

void ShapeDefCircle::writeXML(BGUI::XmlElement& element) const
{
    element.setDoubleAttribute("x", centre.x);
    element.setDoubleAttribute("y", centre.y);
    element.setDoubleAttribute("radius", radius);
}

void ShapeDefCircle::readBinary(BGUI::BinaryFile& file, bool)
{
    // The order must match writeBinary, since the values carry no names.
    centre.x = file.readDouble();
    centre.y = file.readDouble();
    radius = file.readDouble();
}

void ShapeDefCircle::writeBinary(BGUI::BinaryFile& file) const
{
    file.writeDouble(centre.x);
    file.writeDouble(centre.y);
    file.writeDouble(radius);
}

// The export form names the centre posx and posy, so readXML, which looks for x and y, does not
// read it back.
void ShapeDefCircle::writeFlashXML(BGUI::XmlElement& element) const
{
    BGUI::XmlElement child("circle");
    child.setDoubleAttribute("posx", centre.x);
    child.setDoubleAttribute("posy", centre.y);
    child.setDoubleAttribute("radius", radius);
    element.insertEndChild(child);
}

ShapeEdges ShapeDefCircle::getEdgesRotatedCoords(double angle, bool mirror) const
{
    // Turning by the negative angle brings the heading onto +x. A centre of (2, 0) with radius 1
    // at angle 0 gives top (2, -1), bottom (2, 1) and front 3. At 180 degrees the front is -1, as
    // the circle then lies behind the origin.
    const Vector2d c = placed(centre, {}, -angle, 1, mirror);
    return {{c.x, c.y - radius}, {c.x, c.y + radius}, c.x + radius};
}

void ShapeDefCircle::rescale(double dx, double dy, double factor)
{
    // Moves first: x = 1 with dx = 2 and factor 3 becomes 9, not 5.
    centre = (centre + Vector2d(dx, dy)) * factor;
    radius *= factor;
}

Vector2d ShapeDefCircle::getRandomPoint() const
{
    const double angle = BGUI::randomDouble(0, 360);
    Vector2d offset;
    // The distance is drawn evenly along the radius, not by area, so points lie denser towards the
    // centre.
    offset.setPolar(BGUI::randomDouble0to1() * radius, angle);
    return centre + offset;
}

std::vector<Vector2d> ShapeDefCircle::getCorners() const
{
    const double r = radius;
    // The offset of the diagonal points, about 7.07 for a radius of 10, which puts them on the
    // circle too. The points are not in order around it.
    const double k = radius * M_SQRT1_2;
    return {centre + Vector2d(r, 0),  centre + Vector2d(-r, 0), centre + Vector2d(0, r),
            centre + Vector2d(0, -r), centre + Vector2d(k, k),  centre + Vector2d(k, -k),
            centre + Vector2d(-k, k), centre + Vector2d(-k, -k)};
}

PhysicsOutline ShapeDefCircle::getPhysicsOutline(bool mirror, double scale) const
{
    PhysicsOutline outline(static_cast<float>(radius * scale * units::spriteToBox2dMult));
    // The angle is 0 because the body carries the rotation.
    outline.add(units::toPhysics(placed(centre, {}, 0, scale, mirror)));
    return outline;
}

void ShapeDefCircle::draw(const SpriteToScreen& mapping, const Vector2d& pos, double angle,
                          double scale, bool mirror, const BGUI::Colour& colour, bool fill) const
{
    const auto drawCircle = fill ? &BGUI::Shapes::drawFillCircle : &BGUI::Shapes::drawCircleEdge;
    // The angle only moves the centre around the owner's position; the circle itself looks the
    // same at any angle.
    const Vector2d c = placed(centre, pos, angle, scale, mirror);
    (BGUI::Shapes::instance().*drawCircle)(&mapping, c.x, c.y, radius * scale, colour.r, colour.g,
                                           colour.b, colour.a);
}

std::shared_ptr<ShapeDef> ShapeDefCircle::clone() const
{
    return std::make_shared<ShapeDefCircle>(*this);
}
