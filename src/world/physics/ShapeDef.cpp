/*
 * Creates shapes by type name and holds the coordinate conversions that the shape classes share.
 */
#include "world/physics/ShapeDef.h"

#include "world/MultiLevel.h"
#include "world/physics/ShapeDefCircle.h"
#include "world/physics/ShapeDefConPoly.h"

std::shared_ptr<ShapeDef> ShapeDef::createShape(const std::string& typeName)
{
    if (typeName == ShapeDefCircle::getStaticTypeName())
        return std::make_shared<ShapeDefCircle>();
    if (typeName == ShapeDefConPoly::getStaticTypeName())
        return std::make_shared<ShapeDefConPoly>();
    return nullptr;
}

void ShapeDef::convertOldToCurrent(const MultiLevel& levels)
{
    // The shift is divided by the factor because rescale moves before it scales. With factor 2 and
    // an origin mapped to 10, x = 1 becomes (1 + 5) * 2 = 12.
    const double factor = levels.currentToOldLevelDistance(1);
    const BGUI::Vector2d shift = levels.currentToOldLevelPoint({}) / factor;
    rescale(shift.x, shift.y, factor);
}

BGUI::Vector2d ShapeDef::placed(BGUI::Vector2d point, const BGUI::Vector2d& pos, double angle,
                                double scale, bool mirror)
{
    // Mirroring precedes turning, so it flips across the shape's own axis.
    if (mirror)
        point.y = -point.y;
    point.rotatePoint(angle);
    return point * scale + pos;
}
