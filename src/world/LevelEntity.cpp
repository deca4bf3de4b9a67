/*
 * Measures the gap between two entities, taken as circles around their extent centres; overlapping
 * circles give a negative result.
 */
#include "world/LevelEntity.h"

#include <cmath>

double LevelEntity::distanceToEntityCountRadius(const LevelEntity& other) const
{
    const double centres = std::hypot(getExtentCenterX() - other.getExtentCenterX(),
                                      getExtentCenterY() - other.getExtentCenterY());
    return centres - getRadius() - other.getRadius();
}
