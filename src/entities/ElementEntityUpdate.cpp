/*
 * Advances an entity by one step and decides which of its controllers steers it. Controllers are
 * built from the entity's path, area or direction once loading is done, and postAddElement then
 * sets the starting velocities and animation. After that, update runs a fixed chain in which the
 * controllers are ranked before the winner acts. The winner is kept in activeController, which
 * also receives touches and resets, while firstMode records whether it is a "first" controller and
 * thereby selects the loop sound.
 */
#include "entities/ElementEntity.h"

#include "audio/EntityYumYumSound.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"
#include "effects/particles/AirBubbleEmitter.h"
#include "entities/ControllerFactory.h"
#include "entities/EntityEmitter.h"
#include "entities/EntityHost.h"
#include "entities/body/EntityForceHardTurn.h"
#include "entities/body/EntityOnGround.h"
#include "entities/body/EntityPinnedDown.h"
#include "entities/body/EntityRepulsor.h"
#include "entities/body/EntityTracker.h"
#include "entities/control/EntityController.h"
#include "entities/look/BloodyMouth.h"
#include "entities/look/EntityColourModifier.h"
#include "entities/look/EntityEyeball.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "graphics/sprites/Sprite.h"

using BGUI::Timer;

void ElementEntity::initPostLoadVars(bool editing)
{
    if (editing)
        return;

    // The level has to be set before this call, or none of the three kinds of controller is
    // created.
    if (controllerFactory && level) {
        if (pathFollow)
            addController(controllerFactory->create(*pathFollow, *level));
        if (randomArea)
            addController(controllerFactory->create(*randomArea, *level));
        if (moveDirection)
            addController(controllerFactory->create(*moveDirection));
    }
    // Comes after the creation above, so the new controllers are initialised along with those that
    // were already there.
    for (const std::shared_ptr<EntityController>& controller : controllers)
        controller->initPostLoadVars(false);
}

void ElementEntity::postAddElement()
{
    for (const std::shared_ptr<EntityController>& controller : controllers)
        controller->postAddElement();

    setAngularVel(physics.initialAngularVel);
    // The stored velocity is relative to the width: a value of 2 at a width of 50 starts the
    // entity at 100, and a copy twice as wide starts twice as fast.
    setVel(physics.initialVel * size.width);

    // A random start keeps the copies of a definition from moving in step.
    if (isAnimDone())
        setAnim(AnimationSlot::idle, animation.idleSpeed, BGUI::randomDouble0to1(), true);
    updateSkeleton();
    animation.randomizePos = true;
}

UpdateType ElementEntity::getUpdateType() const
{
    return physics.staticBody ? UpdateType::whenVisible : UpdateType::always;
}

// The order is behaviour: each step works on what the steps before it have just set.
void ElementEntity::update()
{
    // A template does nothing but emit: it returns before movement, control, sound and drawing
    // state are touched.
    if (emitter) {
        emitter->update();
        return;
    }

    calcUnderwater();
    water.timeSinceSubstanceChange += Timer::dt;
    updateLocomotionAnim();
    if (airBubbleEmitter)
        airBubbleEmitter->update(*this);
    if (skeletonState) {
        updateSwimBite();
        if (bloodyMouth)
            bloodyMouth->update(*this);
    }
    updateLifeLength();
    updateAnimOrWavyImage(false);

    if (body) {
        readBackBody();
        updateComponents();
    }
    updateTint();
    updatePrey();

    // Ranking comes first, so a controller that has just won already steers in this update, and a
    // dead entity is left without control.
    updateActiveControllers();
    if (activeController)
        activeController->doControl();
    updateOutOfBounds();

    harm.timeSinceDamage += Timer::dt;
    easeDisplayArea();
    // May end slightly below 0, by less than one step, so tests of it should compare with > 0 and
    // not with equality.
    if (eating.transferTime > 0)
        eating.transferTime -= Timer::dt;
    if (swallow.beingEaten)
        updateBeingSwallowed();
    updateBloodTrail();

    updateWobble();
    updateWater();
    limitSidewaysMovement();

    updateVisualReps();
    updateLoopSound();
    updateSprite();
    if (entityHost && deadlyToGoo())
        entityHost->addDeadlyWarning(*this);

    animation.randomizePos = false;
    // Saved last, so that once calcUnderwater has run in the next update, a difference between the
    // two flags means the surface was crossed.
    water.wasUnderwater = water.underwater;
}

void ElementEntity::updateComponents()
{
    if (tracker)
        tracker->update(*this);
    if (onGround)
        onGround->update(*this);
    if (forceHardTurn)
        forceHardTurn->update(*this);
    if (yumYumSound)
        yumYumSound->update(*this);
    if (pinnedDown)
        pinnedDown->update(*this);
    if (eyeball)
        eyeball->update(*this);
    if (repulsor)
        repulsor->update(*this);
}

void ElementEntity::updateTint()
{
    if (!colourModifier)
        return;

    // Advanced before its channels are read. Alpha is not taken over, so the entity keeps its own
    // opacity.
    colourModifier->update();
    look.colour.r = static_cast<float>(colourModifier->getR());
    look.colour.g = static_cast<float>(colourModifier->getG());
    look.colour.b = static_cast<float>(colourModifier->getB());
}

void ElementEntity::updateSprite()
{
    if (!sprite)
        return;

    placeSprite(placement.pos);
    sprite->setWidth(size.width);
    sprite->update();
}

void ElementEntity::addController(const std::shared_ptr<EntityController>& controller)
{
    if (!controller)
        return;

    // Entity and level are set before activate below, because becomeActive may already need them.
    // If several first controllers are added, the last one is active at the start.
    controller->setEntity(this);
    controller->setLevel(level);
    controllers.push_back(controller);
    if (controller->isFirst()) {
        activate(*controller);
        firstMode = true;
    }
}

void ElementEntity::activate(EntityController& controller)
{
    activeController = &controller;
    controller.becomeActive();
}

void ElementEntity::updateActiveControllers()
{
    // Cleared before the early return, so that touches, resets and attack queries on a dead entity
    // reach no controller.
    if (life.dead)
        activeController = nullptr;
    if (life.dead || controllers.empty())
        return;

    if (controllers.size() == 1) { // a sole controller steers whatever its priority
        if (!activeController)
            activate(*controllers.front());
        // Gets the firstMode of the previous round, since the flag is refreshed only at the end.
        activeController->update(firstMode, activeController);
    } else if (EntityController* const winner = updateAndRankControllers(); !winner) {
        // No priority is above 0, so nobody steers until one rises. A winner that is already
        // active falls through both branches, and becomeActive is thus called only on a change.
        activeController = nullptr;
    } else if (winner != activeController) {
        activate(*winner);
    }
    firstMode = activeController && activeController->isFirst();
}

// Returns the controller with the highest priority above 0, the first one on ties, or null.
EntityController* ElementEntity::updateAndRankControllers()
{
    EntityController* winner = nullptr;
    double highest = 0;
    // Losing controllers are updated as well, so their priorities stay current. They all see the
    // same activeController from the previous round, as it changes only after the ranking.
    // Priorities of 2, 5 and 5 pick the second controller.
    for (const std::shared_ptr<EntityController>& controller : controllers) {
        controller->update(firstMode, activeController);
        if (const double priority = controller->getPriority(); priority > highest) {
            highest = priority;
            winner = controller.get();
        }
    }
    return winner;
}

bool ElementEntity::isAttackingEntity(const ElementEntity* other) const
{
    return activeController && activeController->isAttackingEntity(other);
}

void ElementEntity::touchEvent(const BGUI::DEvent& event)
{
    if (activeController)
        activeController->touchEvent(event);
}

void ElementEntity::resetControls()
{
    if (activeController)
        activeController->resetControls();
}
