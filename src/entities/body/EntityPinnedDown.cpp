/*
 * Raises the mass of an entity's body step by step while an attacker and some other contact both
 * press on it, and lowers it again afterwards. Each update sorts the touches, joins them with
 * those of the update before, moves the multiplier and writes the mass if it differs. The natural
 * mass has to be measured on a newly built body, before the multiplier has gone into it.
 */
#include "entities/body/EntityPinnedDown.h"

#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/body/Touches.h"

#include <algorithm>

namespace {

// Keeps the centre of mass and the inertia about it. Box2D takes the inertia about the body's
// origin, and ends the process unless something is left of it at the centre.
void setMass(b2Body& body, float mass)
{
    b2MassData data;
    body.GetMassData(&data);
    const float distanceSquared = data.center.LengthSquared();
    // With mass 2, squared distance 3 and I 10, 4 is left at the centre, so doubling the mass
    // gives 4 + 12 = 16.
    const float centralInertia = data.I - data.mass * distanceSquared;

    data.mass = mass;
    data.I = centralInertia + mass * distanceSquared;
    if (!(centralInertia > 1e-5f * data.I))
        data.I = 0;
    body.SetMassData(&data);
}

}

void EntityPinnedDown::update(ElementEntity& entity)
{
    // Contacts flicker, so those of the previous frame still count.
    const Touches now = findTouches(entity);
    updateMultiplier((now.attacked || last.attacked) && (now.otherContact || last.otherContact));
    last = now;

    b2Body* const body = entity.getB2Body();
    const float mass = static_cast<float>(naturalMass * massMultiplier);
    if (body && std::abs(body->GetMass() - mass) > 0.0000001f)
        setMass(*body, mass);
}

EntityPinnedDown::Touches EntityPinnedDown::findTouches(ElementEntity& entity) const
{
    const std::shared_ptr<Element> pinner = last.attacker.lock();
    Touches found;
    forEachTouch(entity.getB2Body(), [&](const Touch& touch) {
        ElementEntity* const other = elementEntityOf(elementOf(touch.other));
        if (!other)
            return;

        // While the previous attacker exists, only it can pin; a second attacker counts as the
        // other contact.
        const bool mayPin = !found.attacked && (!pinner || pinner.get() == other);
        if (mayPin && other->isAttackingEntity(&entity)) {
            found.attacked = true;
            found.attacker = other->weak_from_this();
        } else {
            found.otherContact = true;
        }
    });
    return found;
}

void EntityPinnedDown::updateMultiplier(bool pinned)
{
    constexpr double patience = 0.2; // seconds
    constexpr double heaviestMass = 60;
    constexpr double largestMultiplier = 10;
    const double dt = BGUI::Timer::dt;

    pinnedTime = pinned ? pinnedTime + dt : 0;
    if (pinnedTime > patience) {
        // A natural mass of 12 may grow fivefold to 60, one of 3 tenfold to 30, and one of 100 not
        // at all.
        const double limit = std::clamp(heaviestMass / naturalMass, 1.0, largestMultiplier);
        massMultiplier = std::min(massMultiplier + 2 * dt, limit);
    } else {
        massMultiplier = std::max(massMultiplier - 4 * dt, 1.0);
    }
}

void EntityPinnedDown::newNaturalMass(const ElementEntity& entity)
{
    if (const b2Body* const body = entity.getB2Body())
        naturalMass = body->GetMass();
}

bool EntityPinnedDown::isPinnedDown() const
{
    return massMultiplier > 1.0001;
}
