/*
 * Counts how long an entity has wanted a sharp turn while touching another creature that is not a
 * player, and after long enough opens a spell in which turns are not smoothed.
 */
#include "entities/body/EntityForceHardTurn.h"

#include "core/math/Angles.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/body/Touches.h"

namespace {

bool touchesComputerEntity(const ElementEntity& entity)
{
    bool found = false;
    forEachTouch(entity.getB2Body(), [&](const Touch& touch) {
        const ElementEntity* const other = elementEntityOf(elementOf(touch.other));
        found |= other && !other->isPlayer();
    });
    return found;
}

}

void EntityForceHardTurn::updateTurning(double targetAngle, double currentAngle)
{
    constexpr double sharpTurn = 20;

    if (std::abs(BGUI::angleDifference(targetAngle, currentAngle)) > sharpTurn)
        hardTurnWanted = true;
}

void EntityForceHardTurn::update(const ElementEntity& entity)
{
    constexpr double patience = 2; // seconds
    constexpr double forceSeconds = 1;

    const bool isStuck = hardTurnWanted && touchesComputerEntity(entity);
    stuckTime = isStuck ? stuckTime + BGUI::Timer::dt : 0;
    if (stuckTime > patience)
        forceTime = forceSeconds;

    // Runs on below zero, which ends the forced turning. Both flags are cleared last, so they must
    // be set again before each update to count.
    forceTime -= BGUI::Timer::dt;
    hardTurnWanted = false;
    overrideHardTurn = false;
}
