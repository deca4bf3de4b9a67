/*
 * Collects the contacts that Box2D reports during a step in one list, then works through it in
 * runContacts, which has to be called after the step. BeginContact supplies the mouth touches and
 * PreSolve the body touches. PreSolve and PostSolve also disable contacts, to let bodies pass or
 * to keep continuous collision from acting on them.
 */
#include "world/physics/ElementContactListener.h"

#include "world/elements/LevelEntity.h"
#include "world/physics/PhysicsBody.h"

#include <box2d/b2_contact.h>
#include <box2d/b2_fixture.h>

namespace {

// The owners of the two bodies in a contact. It is false if either body has no element.
struct Pair {
    explicit Pair(b2Contact& contact)
        : first(elementOf(*contact.GetFixtureA()->GetBody())),
          second(elementOf(*contact.GetFixtureB()->GetBody()))
    {}
    explicit operator bool() const { return first && second; }

    Element* first;
    Element* second;
};

bool passThroughEachOther(Element& first, Element& second)
{
    const LevelEntity* const entity = first.asEntity();
    const LevelEntity* const other = second.asEntity();
    return entity && other &&
           entity->getContactOutcome(*other, ContactKind::body, ContactKind::body).getNoCollision();
}

bool skipsContinuousCollision(Element& element)
{
    const LevelEntity* const entity = element.asEntity();
    return entity && entity->getSkipContinuousCollision();
}

}

void ElementContactListener::BeginContact(b2Contact* contact)
{
    const bool isMouthA = contact->GetFixtureA()->IsSensor();
    const bool isMouthB = contact->GetFixtureB()->IsSensor();
    const Pair pair(*contact);
    // Exactly one side must be a mouth. Two bodies are left to PreSolve, and two mouths are not
    // recorded.
    if (pair && isMouthA != isMouthB)
        addContact(*pair.first, *pair.second, isMouthA ? ContactKind::mouth : ContactKind::body,
                   isMouthB ? ContactKind::mouth : ContactKind::body);
}

// Called in every step for all touching bodies, but not for mouths, which are sensors.
void ElementContactListener::PreSolve(b2Contact* contact, const b2Manifold*)
{
    const Pair pair(*contact);
    if (!pair)
        return;
    // Disabling stops only the physical push. The contact is still recorded below, so its effect
    // runs even when the bodies pass through each other.
    if (passThroughEachOther(*pair.first, *pair.second))
        contact->SetEnabled(false); // until the next step
    addContact(*pair.first, *pair.second, ContactKind::body, ContactKind::body);
}

// Continuous collision runs next, and skips the contacts that are disabled here.
void ElementContactListener::PostSolve(b2Contact* contact, const b2ContactImpulse*)
{
    const Pair pair(*contact);
    // By now the ordinary solver has used the contact, so the two have still been pushed apart in
    // this step.
    if (pair && (skipsContinuousCollision(*pair.first) || skipsContinuousCollision(*pair.second)))
        contact->SetEnabled(false);
}

void ElementContactListener::addContact(Element& first, Element& second, ContactKind firstKind,
                                        ContactKind secondKind)
{
    if (!contacts.empty()) {
        // Only the last entry is compared, and in the same order. A-B twice running is kept once,
        // but A-B, C-D, A-B gives three entries.
        const ElementContact& last = contacts.back();
        if (last.first.lock().get() == &first && last.second.lock().get() == &second &&
            last.firstKind == firstKind && last.secondKind == secondKind)
            return;
    }
    contacts.push_back({first.weak_from_this(), second.weak_from_this(), firstKind, secondKind});
}

void ElementContactListener::runContacts()
{
    // By index, because handling a contact may add to the list.
    for (std::size_t i = 0; i < contacts.size(); ++i) {
        // The entry is copied out, because a push_back during the effect may reallocate the list
        // and would leave a reference dangling.
        const ContactKind firstKind = contacts[i].firstKind;
        const ContactKind secondKind = contacts[i].secondKind;
        // These pointers keep both elements alive until the contact is handled. One that is
        // already gone, perhaps through an earlier contact, makes the pair void.
        const std::shared_ptr<Element> first = contacts[i].first.lock();
        const std::shared_ptr<Element> second = contacts[i].second.lock();
        if (!first || !second)
            continue;

        LevelEntity* const entity = first->asEntity();
        LevelEntity* const other = second->asEntity();
        if (entity && other) {
            entity->getContactOutcome(*other, firstKind, secondKind)
                .runEffect(entity->sharedEntity(), other->sharedEntity());
        } else if (LevelEntity* const hitter = entity ? entity : other) {
            if (hitter->getDestroyOnWallHit()) // nothing but entities and walls has a body
                hitter->destroySelf();
        }
    }
    contacts.clear();
}
