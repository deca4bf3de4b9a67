/*
 * Finds the point where a creature would meet the water and steers it away from there. lookAhead
 * sets or clears hitPoint, on which both the priority and doControl depend.
 */
#include "ai/creatures/ControllerAvoidWater.h"

#include "effects/water/WaveEngine.h"
#include "entities/ElementEntity.h"

using BGUI::Vector2d;

std::shared_ptr<EntityController> ControllerAvoidWater::clone() const
{
    auto copy = std::make_shared<ControllerAvoidWater>(*this);
    copy->forgetObstacle();
    return copy;
}

bool ControllerAvoidWater::lookAhead(double factor)
{
    // Cleared first, or a point from an earlier look would keep its priority after the way is
    // free.
    forgetObstacle();
    const WaveEngine* const water = waveEngineOf(*level);
    if (!water)
        return false;

    const Vector2d pos = entity->getPos();
    const double width = entity->getWidth();
    if (water->getDistUnderwater(pos) > width * allowDistUnderwater) {
        // A point below and ahead makes the creature turn upward.
        hitPoint = pos + Vector2d(entity->getVel().x > 0 ? width : -width, width);
    } else if (const auto crossing = water->intersectFuture(*this, factor, 0)) {
        hitPoint = crossing->point;
    }
    return hitPoint.has_value();
}

void ControllerAvoidWater::doControl()
{
    // Y grows downward, so the normal of the water surface has a negative y.
    constexpr Vector2d up = {0, -1};

    if (!hitPoint)
        return;

    if (isRetreating())
        retreatTowards((*hitPoint - entity->getPos()).getTheta() + 180);
    else
        swerveOffSurface(*hitPoint, up, 45);
}
