/*
 * Chases a target and, where a weapon is set, shoots at it. updateSelf picks the target and holds
 * it by a weak pointer, and doControl does nothing once that pointer has expired. In a control
 * step the touch pause is settled first, and while it lasts there is neither steering nor firing.
 * Otherwise doControl sets the course, then the weapon's period and canShootAt decide whether
 * shoot is called. Each entity that shoot creates is remembered, so that canShootAt can limit how
 * many are alive.
 */
#include "ai/creatures/ControllerAttack.h"

#include "ai/DebugLines.h"
#include "ai/Steering.h"
#include "audio/SoundEffectSystem.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/EntityHost.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "profile/DeveloperSwitches.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

#include <utility>

using BGUI::Vector2d;
using namespace steering;

std::shared_ptr<EntityController> ControllerAttack::clone() const
{
    auto copy = std::make_shared<ControllerAttack>(*this);
    copy->target.reset();
    // Shots in this list count against maxShotEntities, so a copy that kept them would start with
    // part of its allowance used.
    copy->shots.clear();
    return copy;
}

// A script can define a creature that fires copies of itself; the flag ends the recursion.
void ControllerAttack::setNeededImages()
{
    if (std::exchange(markingShot, true))
        return;
    if (ElementEntity* const shot = ElementEntityDefs::instance().getDefRawPointer(weapon.shot))
        shot->setNeededImages();
    markingShot = false;
}

void ControllerAttack::updateSelf(const EntityController* active)
{
    // A new target must be clearly nearer, or the hunter would waver between two.
    constexpr double switchMargin = 50;

    const auto distanceTo = [&](const ElementEntity& other) {
        return (other.getTurningPoint() - entity->getTurningPoint()).getR();
    };
    const std::shared_ptr<ElementEntity> current = target.lock();
    const std::shared_ptr<ElementEntity> candidate =
        findCandidate(getEffectiveAffectDistance(active));

    // With the current target 200 units away, a candidate at 160 is ignored and one at 140 takes
    // over. Without a candidate the target is dropped, even if it is still alive.
    if (!current || current->isDead() || !candidate ||
        distanceTo(*candidate) < distanceTo(*current) - switchMargin)
        target = candidate;
}

std::shared_ptr<ElementEntity> ControllerAttack::findCandidate(double reach)
{
    const ElementEngine& engine = *level->getElementEngine();
    return elementEntityOf(affectBiggestEdible
                               ? engine.getClosestEntityWithArea(*this, entity->getRadius() + reach,
                                                                 *level, entity->getActualArea())
                               : engine.getClosestEntity(*this, reach, true));
}

void ControllerAttack::doControl()
{
    const std::shared_ptr<ElementEntity> prey = target.lock();
    if (!prey || updateTouchPause(*prey))
        return;

    const Vector2d pos = entity->getPos();
    entity->goToPos(pos + polar(farAway, (prey->getPos() - pos).getTheta()), getMaxSpeed(),
                    getAccel(), true);

    if (!weapon.shot.empty()) {
        // The clock runs only in steps that get this far, so time spent resting or without prey
        // does not count towards the period.
        timeSinceShot += BGUI::Timer::dt;
        if (timeSinceShot > weapon.period && canShootAt(*prey))
            shoot(*prey);
    }

    if (developerSwitches.showPaths) {
        const Vector2d muzzle = getWorldShotPos(*prey);
        BGUI::Shapes::instance().addDelayDrawFillCircle(true, muzzle.x, muzzle.y, 5, 0, 0, 1, 1);
        addDebugLine(entity->getTurningPoint(), prey->getTurningPoint(), {1, 0, 0, 1});
    }
}

// Keeps the hunter from pushing against a fixed target for ever. Returns whether it rests.
bool ControllerAttack::updateTouchPause(const ElementEntity& prey)
{
    constexpr double pauseSeconds = 2;

    // Contact sets the clock back to 0, so the rest lasts until more than 2 seconds of control
    // have passed since the last contact.
    if (prey.getStaticBody() && entity->isContactingElement(&prey)) {
        touchPause = true;
        touchPauseTime = 0;
    }
    if (touchPause) {
        touchPauseTime += BGUI::Timer::dt;
        touchPause = touchPauseTime <= pauseSeconds;
    }
    return touchPause;
}

bool ControllerAttack::canShootAt(const ElementEntity& prey)
{
    constexpr double secondsAfterTurn = 0.45;

    const Vector2d toPrey = prey.getPos() - entity->getPos();
    if (toPrey.getR() > weapon.range)
        return false;
    if (entity->getDirectedTravel() &&
        std::abs(BGUI::angleDifference(entity->getAngle(), toPrey.getTheta())) > weapon.angle)
        return false;

    // Shots that are gone or dead must leave the list before it is counted. With a limit of 10, an
    // eleventh shot waits until one of the ten has died.
    std::erase_if(shots, [](const std::weak_ptr<ElementEntity>& fired) {
        const std::shared_ptr<ElementEntity> shot = fired.lock();
        return !shot || shot->isDead();
    });
    return std::ssize(shots) < weapon.maxShotEntities &&
           entity->getTimeSinceTurn() >= secondsAfterTurn;
}

void ControllerAttack::shoot(const ElementEntity& prey)
{
    // Restarted before the checks, so that an attempt that yields no shot also waits a full period
    // before the next one.
    timeSinceShot = 0;
    if (!entityHost || !ElementEntityDefs::instance().getDefRawPointer(weapon.shot))
        return;

    entity->playAttackSound();

    const Vector2d toPrey = prey.getPos() - entity->getPos();
    // At a distance near 0 the bearing to the prey means nothing, so the shooter's own angle is
    // used instead.
    const bool aimsFreely = !entity->getDirectedTravel() && toPrey.getR() > 0.01;
    const std::shared_ptr<ElementEntity> shot = entityHost->shoot(
        *entity, weapon.shot, *level, level->getElementEngine()->findElementLayer(entity),
        entity->getDrawPriority() + 1, getWorldShotPos(prey),
        aimsFreely ? toPrey.getTheta() : entity->getAngle(),
        std::max(weapon.width * entity->getWidth(), weapon.minWidth), weapon.speed);
    if (shot) {
        if (shot->setNeededSounds())
            SoundEffectSystem::instance().loadNeeded();
        shots.push_back(shot);
    }
    entity->playAttackAnimation();
}

Vector2d ControllerAttack::getWorldShotPos(const ElementEntity& prey) const
{
    const Vector2d pos = entity->getPos();
    // A muzzle of (0.3, 0.4) and a width of 100 give the offset (30, 40). An undirected shooter
    // uses only its length, 50, and lays it off towards the prey.
    Vector2d offset = weapon.muzzle * entity->getWidth();
    if (!entity->getDirectedTravel())
        return pos + polar(offset.getR(), (prey.getPos() - pos).getTheta());

    if (entity->getFlipY())
        offset.y = -offset.y;
    return pos + rotated(offset, entity->getAngle());
}
