#pragma once

#include <box2d/b2_body.h>
#include <box2d/b2_world.h>

#include <memory>

class Element;

// Takes a body out of its world, which it keeps alive until then.
struct PhysicsBodyRemover {
    std::shared_ptr<b2World> world;

    void operator()(b2Body* body) const { world->DestroyBody(body); }
};

// The body of an element, which holds it and goes together with it. Never made or dropped while the
// world steps.
using PhysicsBody = std::unique_ptr<b2Body, PhysicsBodyRemover>;

// The element that holds the body; none for a body without one.
inline Element* elementOf(b2Body& body)
{
    return reinterpret_cast<Element*>(body.GetUserData().pointer);
}
