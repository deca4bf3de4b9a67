/*
 * Finds elements near a point or in the way of an entity. The searches by distance put a box
 * around the area and hand it to every layer, along with one result that all layers add to or
 * improve. The searches by ray go through castRay() to the Box2D world, so they meet only elements
 * that have a body. What a ray's visitor returns decides how much of the ray is still searched,
 * and that is how each search gets the nearest hit, the first hit or all hits.
 */
#include "core/math/Numbers.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/elements/ElementWall.h"
#include "world/physics/LookAhead.h"
#include "world/physics/PhysicsBody.h"
#include "world/physics/Units.h"

#include <box2d/b2_fixture.h>

using BGUI::Vector2d;

std::shared_ptr<LevelEntity> ElementEngine::getClosestEntity(EntitySearcher& searcher,
                                                             double maximumDistance,
                                                             bool ignoreJustEmitted) const
{
    const LevelEntity& self = *searcher.getEntity();
    // With a radius of 30 and a maximum distance of 100, the box reaches 130 from the entity's
    // position.
    const WorldBox box = WorldBox::around(self.getPos(), self.getRadius() + maximumDistance);
    // Starts with the limit as the distance to beat. If no layer finds anything, the entity stays
    // null.
    ClosestEntity best = {nullptr, maximumDistance};
    for (const auto& layer : layers)
        layer->getClosestEntity(searcher, ignoreJustEmitted, box, best);
    return best.entity;
}

std::shared_ptr<LevelEntity> ElementEngine::getClosestEntityWithArea(EntitySearcher& searcher,
                                                                     double withinRadius,
                                                                     const Level& withinLevel,
                                                                     double maximumArea) const
{
    const LevelEntity& self = *searcher.getEntity();
    const WorldBox box = WorldBox::around(self.getPos(), self.getRadius() + withinRadius);
    ClosestEntity best;
    for (const auto& layer : layers)
        layer->getClosestEntityWithArea(searcher, withinRadius, withinLevel.edges, box, maximumArea,
                                        best);
    return best.entity;
}

std::shared_ptr<LevelEntity> ElementEngine::getClosestTouch(EntitySearcher& searcher,
                                                            const Vector2d& touchPoint,
                                                            double withinRadius) const
{
    const WorldBox box = WorldBox::around(touchPoint, withinRadius);
    ClosestEntity best;
    for (const auto& layer : layers)
        layer->getClosestTouch(searcher, touchPoint, withinRadius, box, best);
    return best.entity;
}

// Appends to `found` without clearing it. The plain pointers don't keep the entities alive, so a
// caller that holds on to them needs the shared form below.
void ElementEngine::getEntitiesInRadius(const Vector2d& point, double radius, double maximumArea,
                                        std::vector<LevelEntity*>& found) const
{
    const WorldBox box = WorldBox::around(point, radius);
    for (const auto& layer : layers)
        layer->getEntitiesInRadius(point, radius, maximumArea, box, found);
}

void ElementEngine::getEntitiesInRadiusShared(
    const Vector2d& point, double radius, double maximumArea,
    std::vector<std::shared_ptr<LevelEntity>>& found) const
{
    const WorldBox box = WorldBox::around(point, radius);
    for (const auto& layer : layers)
        layer->getEntitiesInRadiusShared(point, radius, maximumArea, box, found);
}

namespace {

// Box2D reads -1 as ignoring this fixture and going on with the ray as it is. A fraction cuts the
// ray at that point, and 0 ends it.
constexpr float asBefore = -1;

// Calls `visit` for each element that a ray hits, in any order. `visit` returns the fraction of the
// ray that is still to be searched, or `asBefore`.
template <class Visit>
void castRay(const b2World& world, const LookAhead::Ray& ray, const Visit& visit)
{
    struct Callback : b2RayCastCallback {
        explicit Callback(const Visit& visit) : visit(visit) {}
        float ReportFixture(b2Fixture* fixture, const b2Vec2& point, const b2Vec2& normal,
                            float fraction) override
        {
            // A body without an element is passed over. An element with several fixtures can be
            // visited more than once on one ray.
            Element* const element = elementOf(*fixture->GetBody());
            return element ? visit(*element, point, normal, fraction) : asBefore;
        }
        const Visit& visit;
    };

    LookAhead::show(ray);

    const b2Vec2 from = units::toPhysics(ray.from);
    const b2Vec2 to = units::toPhysics(ray.to);
    // Tested after the conversion, since two points that differ as doubles can become equal as
    // floats.
    if (b2DistanceSquared(from, to) <= 0)
        return; // Box2D aborts on a ray of length 0
    Callback callback(visit);
    world.RayCast(&callback, from, to);
}

}

// Casts three parallel rays, one from the centre and one on each side. For a height of 50 and a
// target straight to the right, the outer rays run 20 above and 20 below the middle one. Only
// walls that collide with this entity block the way.
bool ElementEngine::hasOpenWay(const LevelEntity& entity, const Vector2d& to) const
{
    const Vector2d from = entity.getPos();
    Vector2d side = to - from;
    side.rotatePoint(90);
    side.setR(0.4 * entity.getHeight()); // less than half, since it may touch the ground
    bool isOpen = true;
    for (const Vector2d& offset : {Vector2d(), side, -side})
        castRay(*world, {from + offset, to + offset},
                [&](const Element& element, const b2Vec2&, const b2Vec2&, float) {
                    if (element.getElementType() != ElementType::wall ||
                        !static_cast<const ElementWall&>(element).shouldCollideEntity(entity))
                        return asBefore;
                    isOpen = false;
                    // One wall settles the answer, so the rest of this ray isn't searched.
                    return 0.0f;
                });
    return isOpen;
}

// Takes the nearest hit of each ray, then the nearest of those. An entity without a body gets an
// empty obstacle, as does one with nothing in its way.
Obstacle ElementEngine::intersectFuture(EntitySearcher& searcher, double seconds,
                                        double minimum) const
{
    const LevelEntity* const self = searcher.getEntity();
    if (!self->getB2Body())
        return {};

    const LookAhead ahead(searcher, seconds, minimum);
    Obstacle nearest;
    double nearestDistance = std::numeric_limits<double>::max();
    for (const LookAhead::Ray& ray : ahead.rays) {
        Obstacle hit;
        castRay(*world, ray,
                [&](Element& element, const b2Vec2& point, const b2Vec2& normal, float fraction) {
                    // The entity's own body can lie on the ray, so it is left out before the
                    // searcher is asked.
                    if (&element == self || !searcher.affectElement(element))
                        return asBefore;
                    // lock() gives null for an element that no shared pointer owns, where
                    // shared_from_this() would throw. The ray then counts as having no hit.
                    hit = {element.weak_from_this().lock(), units::toWorld(point), normal};
                    // Cuts the ray here, so a later report can only be as near or nearer, and the
                    // last one stored is the nearest. After hits at 0.7 and 0.3, one at 0.5 is no
                    // longer reported.
                    return fraction;
                });
        // Fractions of different rays can't be compared, as each refers to its own ray's length,
        // so the distance decides. On a tie the later ray wins.
        if (hit.element && ahead.distanceTo(hit.point) <= nearestDistance) {
            nearestDistance = ahead.distanceTo(hit.point);
            nearest = hit;
        }
    }
    if (nearest.element)
        LookAhead::showHit(nearest.point, nearest.normal);
    return nearest;
}

std::shared_ptr<LevelEntity> ElementEngine::intersectFutureLargestEdible(EntitySearcher& searcher,
                                                                         double seconds,
                                                                         double minimum) const
{
    const LevelEntity* const self = searcher.getEntity();
    if (!self->getB2Body())
        return nullptr;

    LevelEntity* largest = nullptr;
    const LookAhead ahead(searcher, seconds, minimum);
    for (const LookAhead::Ray& ray : ahead.rays)
        castRay(*world, ray, [&](Element& element, const b2Vec2&, const b2Vec2&, float) {
            LevelEntity* const entity = element.asEntity();
            // Keeps the first of several equally large entities. Meeting the same one again on
            // another ray changes nothing.
            if (entity && entity != self && self->wouldEat(*entity) &&
                (!largest || entity->getActualArea() > largest->getActualArea()))
                largest = entity;
            // The ray is never cut, so entities behind others or behind a wall count as well.
            return asBefore;
        });
    return largest ? largest->sharedEntity() : nullptr;
}
