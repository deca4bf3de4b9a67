#pragma once

#include <box2d/b2_body.h>
#include <box2d/b2_world.h>

#include <memory>

class Element;

// A deleter that removes a body from its world, and keeps the world alive until then.
struct PhysicsBodyRemover {
    std::shared_ptr<b2World> world;

    void operator()(b2Body* body) const { world->DestroyBody(body); }
};

// A body that is owned by an element. Never create or destroy one while the world steps.
using PhysicsBody = std::unique_ptr<b2Body, PhysicsBodyRemover>;

// Returns the element that owns the body, or null.
inline Element* elementOf(b2Body& body)
{
    return reinterpret_cast<Element*>(body.GetUserData().pointer);
}
