/*
 * Builds three parallel rays that show where an entity is about to travel, and projects points
 * onto that heading. The constructor settles speed, heading and distance in turn, since the rays
 * depend on all three. The static methods only draw, and only while the developer switch is on.
 */
#include "world/physics/LookAhead.h"

#include "core/math/Numbers.h"
#include "core/math/Vectors.h"
#include "graphics/Shapes.h"
#include "profile/DeveloperSwitches.h"
#include "world/EntitySearcher.h"
#include "world/elements/LevelEntity.h"
#include "world/physics/ShapeDefs.h"
#include "world/physics/Units.h"

#include <box2d/b2_body.h>

using BGUI::rotated;
using BGUI::Vector2d;

LookAhead::LookAhead(const EntitySearcher& searcher, double seconds, double minimum)
{
    constexpr double slowest = 0.2; // below this speed the velocity gives no direction
    constexpr double farthest = 1'000'000;

    const LevelEntity& entity = *searcher.getEntity();
    const Vector2d pos = entity.getPos();
    const double width = entity.getWidth();
    const double angle = entity.getAngle();

    const Vector2d vel = units::toWorld(entity.getB2Body()->GetLinearVelocity());
    // The mean of top and current speed. With a maximum of 3 widths, a width of 50 and a velocity
    // of 100, it is (150 + 100) / 2 = 125.
    const double speed = (searcher.getMaxSpeed() * width + vel.getR()) / 2;
    heading = entity.getDirectedTravel() || speed <= slowest ? angle : vel.getTheta();

    double distance = speed * seconds;
    BGUI::clampDouble(distance, minimum, farthest);
    BGUI::clampDouble(distance, 1, farthest);

    // Shapes are in the entity's own coordinates, so the heading is given relative to its angle.
    const ShapeEdges edges =
        entity.getCollisionShapes().getEdges(heading - angle, entity.getFlipY());
    const double reach = edges.front * width + distance;
    const auto rayFrom = [&](const Vector2d& side) {
        // How far the side point already lies along the heading. With a reach of 125 and a start
        // of 10, the ray is 115 long and ends level with the centre ray.
        const double start = rotated(side, -heading).x;
        return Ray{pos + side, pos + side + rotated({reach - start, 0}, heading)};
    };
    rays = {rayFrom({}), rayFrom(rotated(edges.top * width, angle)),
            rayFrom(rotated(edges.bottom * width, angle))};
}

double LookAhead::distanceTo(const Vector2d& point) const
{
    // Negative for a point behind the centre.
    return rotated(point - rays[0].from, -heading).x;
}

void LookAhead::show(const Ray& ray)
{
    if (developerSwitches.showCollisionInfo)
        BGUI::Shapes::instance().addDrawLine(true, ray.from.x, ray.from.y, ray.to.x, ray.to.y, 1, 1,
                                             1, 1);
}

void LookAhead::showHit(const Vector2d& point, const Vector2d& normal)
{
    if (!developerSwitches.showCollisionInfo)
        return;
    BGUI::Shapes::instance().addDelayDrawCircleEdge(true, BGUI::roundToInt(point.x),
                                                    BGUI::roundToInt(point.y), 2, 1, 0, 0, 1);
    show({point, point + 20 * normal});
}
