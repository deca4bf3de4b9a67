/*
 * Measures the gap between two entities, taken as circles around their extent centres; a negative
 * result means they overlap.
 */
#include "world/elements/LevelEntity.h"

#include "core/math/Geometry.h"

double LevelEntity::distanceToEntityCountRadius(const LevelEntity& other) const
{
    const double centres = BGUI::distanceBetweenPoints(
        getExtentCenterX(), getExtentCenterY(), other.getExtentCenterX(), other.getExtentCenterY());
    return centres - getRadius() - other.getRadius();
}
