#pragma once

#include "core/math/Vector2d.h"
#include "world/physics/Units.h"

#include <box2d/b2_body.h>
#include <box2d/b2_contact.h>

// A contact in which another body really presses against an entity's body. Mouths have none.
struct Touch {
    b2Contact& contact;
    b2Body& other;

    bool isStatic() const { return other.GetType() == b2_staticBody; }

    BGUI::Vector2d getPoint() const // in sprite units
    {
        b2WorldManifold manifold;
        contact.GetWorldManifold(&manifold);
        return units::toWorld(manifold.points[0]);
    }
};

// `body` may be null. `action` must not make or destroy a body.
template <class Action>
void forEachTouch(b2Body* body, Action action)
{
    for (b2ContactEdge* edge = body ? body->GetContactList() : nullptr; edge; edge = edge->next)
        if (edge->contact->GetManifold()->pointCount > 0)
            action(Touch{*edge->contact, *edge->other});
}
