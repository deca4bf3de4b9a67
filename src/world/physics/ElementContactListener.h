#pragma once

#include "world/physics/ContactOutcome.h"

#include <box2d/b2_world_callbacks.h>

#include <memory>
#include <vector>

class Element;

// Records contacts while the physics world steps, and resolves them afterwards, because no body may
// be created, moved or destroyed during a step.
//
// A mouth is a sensor, and is recorded once, when a touch begins. Bodies are recorded in every step
// while they touch.
class ElementContactListener : public b2ContactListener {
public:
    void BeginContact(b2Contact* contact) override;
    void PreSolve(b2Contact* contact, const b2Manifold* oldManifold) override;
    void PostSolve(b2Contact* contact, const b2ContactImpulse* impulse) override;

    // Ignores a contact that repeats the previous one.
    void addContact(Element& first, Element& second, ContactKind firstKind, ContactKind secondKind);
    void runContacts(); // and forget them
    void clearContacts() { contacts.clear(); }

private:
    struct ElementContact {
        std::weak_ptr<Element> first;
        std::weak_ptr<Element> second;
        ContactKind firstKind;
        ContactKind secondKind;
    };

    std::vector<ElementContact> contacts;
};
