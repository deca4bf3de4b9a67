/*
 * Pulls an entity down or pushes it up at one point of its body. An update places the point in the
 * world, takes the buoyancy depth there, turns it into shares of gravity and buoyancy and applies
 * the sum as an acceleration. Away from the centre of mass this can also turn the entity.
 */
#include "entities/body/GravBuoyPoint.h"

#include "entities/ElementEntity.h"
#include "graphics/Shapes.h"
#include "profile/DeveloperSwitches.h"
#include "world/Level.h"

#include <algorithm>

BGUI::Vector2d GravBuoyPoint::getWorldPoint(const ElementEntity& entity) const
{
    if (isAtCentre())
        return entity.getTurningPoint();

    // The flip has to come before the rotation, or it would mirror about the world's axis and not
    // the entity's own. On a flipped, unrotated entity 100 wide, the local point (0.5, 0.2) gives
    // the offset (50, -20).
    BGUI::Vector2d offset = {localPoint.x, entity.getFlipY() ? -localPoint.y : localPoint.y};
    offset.rotatePoint(entity.getAngle());
    return entity.getTurningPoint() + offset * entity.getWidth();
}

bool GravBuoyPoint::isUnderwater(const ElementEntity& entity) const
{
    return getWorldPoint(entity).y > entity.getLevel()->waterLevel;
}

bool GravBuoyPoint::isPointUnderwater(const ElementEntity& entity) const
{
    return entity.getBuoyancyDepth(getWorldPoint(entity)) > 0;
}

void GravBuoyPoint::update(ElementEntity& entity, double airFactor) const
{
    constexpr double blendDistance = 10; // from the surface, within which both forces act

    const BGUI::Vector2d point = getWorldPoint(entity);
    if (developerSwitches.showCollisionInfo)
        BGUI::Shapes::instance().addDelayDrawFillCircle(true, point.x, point.y, 3, 0, 0, 1, 1);

    const double depth = entity.getBuoyancyDepth(point);
    const double blend = std::min(std::abs(depth) / blendDistance, 1.0);
    const double gravityShare = depth > 0 ? 1 - blend : blend * airFactor;
    const BGUI::Vector2d acceleration = {0, gravityShare * gravity - (1 - gravityShare) * buoyancy};

    // The centre of mass doesn't survive the way through sprite units exactly, and would get a torque.
    if (isAtCentre())
        entity.applyAccelDirection(acceleration, 1);
    else
        entity.applyAccelAtPoint(acceleration, point);
}
