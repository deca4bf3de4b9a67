/*
 * Tells Box2D whether to create a contact for two fixtures, judging by the elements that own their
 * bodies. Two entities are judged by their contact outcomes, an entity and a wall by the wall.
 */
#include "world/physics/ElementContactFilter.h"

#include "world/elements/ElementWall.h"
#include "world/elements/LevelEntity.h"

#include <box2d/b2_fixture.h>

namespace {

// Returns whether the two can affect each other, with their bodies or their mouths.
bool canMeet(const LevelEntity& entity, const LevelEntity& other)
{
    const auto matters = [&](ContactKind kind) {
        return !entity.getContactOutcome(other, kind, kind).getNoEffect();
    };
    return matters(ContactKind::body) || matters(ContactKind::mouth);
}

bool wallStops(const Element& wall, const LevelEntity& entity)
{
    // The type is tested first because the cast is valid only for a wall. Any other element stops
    // the entity.
    return wall.getElementType() != ElementType::wall ||
           static_cast<const ElementWall&>(wall).shouldCollideEntity(entity);
}

}

bool ElementContactFilter::ShouldCollide(b2Fixture* fixtureA, b2Fixture* fixtureB)
{
    Element* const first = elementOf(*fixtureA->GetBody());
    Element* const second = elementOf(*fixtureB->GetBody());
    if (!first || !second)
        return false;

    const LevelEntity* const entity = first->asEntity();
    const LevelEntity* const other = second->asEntity();
    if (entity && other)
        return canMeet(*entity, *other);
    // Each half applies only if that side is an entity.
    return (!entity || wallStops(*second, *entity)) && (!other || wallStops(*first, *other));
}
