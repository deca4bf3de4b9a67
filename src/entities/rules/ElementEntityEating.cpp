/*
 * Takes prey from the bite to the end of the swallow, with the growth and blood that come of it.
 * eatEntity marks the prey as eaten, takes it out of play and keeps it in swallowing, where
 * updatePrey goes on updating it until its time is up. Meanwhile updateBeingSwallowed shrinks the
 * prey and moves it down the eater's throat. Finished prey adds to the blood trail, which
 * updateBloodTrail leaks bit by bit. The copy methods hand the eating state to another entity,
 * with areas multiplied by the square of the scale.
 */
#include "entities/ElementEntity.h"

#include "audio/EntityYumYumSound.h"
#include "core/math/Angles.h"
#include "core/math/Vectors.h"
#include "core/time/Timer.h"
#include "entities/EntityHost.h"
#include "entities/control/EntityController.h"
#include "entities/look/BloodyMouth.h"
#include "entities/look/EntityColourModifier.h"
#include "entities/look/SwimBiteAnim.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "world/Level.h"

#include <algorithm>

using BGUI::angleDifference;
using BGUI::rotated;
using BGUI::Vector2d;

void ElementEntity::eatEntity(const Pointer& prey)
{
    // The check for dead prey also stops a second bite, by this or another eater, because
    // setBeingEaten marks the prey dead at once.
    if (!prey || prey.get() == this || prey->isDead() || life.dead)
        return;
    if (isPlayer() && entityHost && entityHost->getOverridePlayerEating())
        return;

    // The order matters: setBeingEaten reads the prey's body position, and leavePlay then deletes
    // the body. The list shares ownership, so the prey outlives its removal from the level.
    prey->setBeingEaten(*this);
    prey->leavePlay();
    swallowing.push_back(prey);
    eating.mouthBlood += prey->getBloodActualArea();
    if (colourModifier)
        colourModifier->eatEntity(*this, *prey);

    if (isPlayer())
        playBiteSound(*prey);
    if (prey->isPlayer() && entityHost)
        entityHost->playerTookDamage(1, *prey);
    if (yumYumSound)
        yumYumSound->notifyEntityEaten(*this, *prey);

    // Growth is settled at the bite, because the prey's actual area shrinks from its first
    // swallowing update.
    if (eating.growEat)
        growFromMeal(*prey);
    size.throbTime = 0;

    if (!isPlayer())
        return;
    if (entityHost)
        entityHost->gooAteEntity(entityHost->getGooIndex(this), prey);
    // The boost is measured against the eater's size after this meal: prey of area 20 for an eater
    // of 100 adds 0.05.
    if (!controllers.empty())
        controllers.front()->addBoostPower(0.25 * prey->getActualArea() / size.actualArea);
}

// The cap keeps one lucky bite from skipping a sub-level. Whoever is larger already keeps its size.
void ElementEntity::growFromMeal(const ElementEntity& prey)
{
    constexpr double mostOfTargetArea = 1.25;

    double rate = level ? level->growthRate : 0;
    if (entityHost)
        rate = isPlayer() ? entityHost->getPlayerGrowthRate(size.actualArea)
                          : entityHost->getGrowthRate();

    // With area 90, rate 0.5, multiplier 1 and prey of 40 the sum is 110. A trigger area of 80
    // caps that at 100, while an eater already at 130 stays at 130. Without a trigger area there
    // is no cap.
    double area = size.actualArea + rate * prey.getEaterGrowthMultiplier() * prey.getActualArea();
    if (level && level->triggerArea > 0)
        area = std::min(area, std::max(mostOfTargetArea * level->triggerArea, size.actualArea));

    // The recorded growth uses the host's general rate and ignores the cap, so it can differ from
    // the area gained.
    if (isPlayer() && entityHost)
        entityHost->addSinglePlayerGrowth(prey.getActualArea() * entityHost->getGrowthRate());
    setActualArea(area);
    // Taking the larger value keeps a small bite from cutting short the throb of a big one.
    size.throbArea = std::max(size.throbArea, size.actualArea + prey.getActualArea() / 2);
}

// Returns the direction from the stomach to the mouth entry.
double ElementEntity::getThroatAngle() const
{
    // A vertical flip mirrors the local angle before the entity's own is added: a local 30 on an
    // entity at 90 gives 120, or 60 when flipped.
    const double local = (geometry.mouthEntryPos - geometry.stomachPos).getTheta();
    return placement.angle + (placement.flipY ? -local : local);
}

void ElementEntity::setBeingEaten(ElementEntity& newEater)
{
    const Vector2d stomach = newEater.getStomachWorldPos();
    const double throatAngle = newEater.getThroatAngle();

    eater = newEater.weak_from_this();
    swallow.beingEaten = true;
    swallow.time = 0;
    // The shrinking starts from the displayed area, which may differ from the actual one, so the
    // prey doesn't jump in size on screen.
    swallow.startArea = size.displayArea;
    swallow.particlesEmitted = false;
    // Offset and angle are stored relative to the throat, x along it and y across it. The prey
    // therefore follows an eater that moves or turns during the swallow.
    swallow.offset = rotated(getBodyPos() - stomach, -throatAngle);
    swallow.relativeAngle = angleDifference(placement.angle, throatAngle);

    // The end that is nearer to the mouth goes in first.
    const Vector2d toMouth = rotated(newEater.getMouthEntryWorldPos() - getPos(), -getAngle());
    const Vector2d fromStomach = rotated(getPos() - stomach, -newEater.getAngle());
    // The result picks one of two opposite directions in followThroat, and matters only for prey
    // that is clearly longer one way than the other.
    swallow.turnSide =
        geometry.reticleAspectRatio > 1 ? toMouth.y <= 0 : (toMouth.x <= 0) != (fromStomach.x <= 0);

    if (newEater.steering.turnFlip.isInFirstHalf() || newEater.steering.spinFlip.isInFirstHalf())
        setFastEat();

    setDead();
    playEatenSound();
    stopLoopSounds();
}

void ElementEntity::setAllEatingFastEat()
{
    for (const Pointer& prey : swallowing)
        prey->setFastEat();
}

bool ElementEntity::eatenExists(const Pointer& prey) const
{
    // This compares pointers, not contents, and holds from the bite until updatePrey erases the
    // prey.
    return std::ranges::find(swallowing, prey) != swallowing.end();
}

void ElementEntity::updatePrey()
{
    for (auto prey = swallowing.begin(); prey != swallowing.end();) {
        (*prey)->update();
        if ((*prey)->swallow.time < Swallow::duration) {
            ++prey;
            continue;
        }
        // The blood must be taken before the erase, which may release the last owner of the prey.
        // erase returns the next element, so this branch doesn't advance the iterator.
        finishedEatingEntity(**prey);
        prey = swallowing.erase(prey);
    }
}

void ElementEntity::updateBeingSwallowed()
{
    constexpr double burstProgress = 0.3;

    swallow.time += BGUI::Timer::dt * swallow.speed;
    // The limits keep the area above zero to the last frame. swallow.time itself isn't limited, so
    // updatePrey can still see that the duration has passed.
    const double progress = std::clamp(swallow.time / Swallow::duration, 0.0001, 0.9999);
    setActualArea(swallow.startArea * (1 - progress));
    setDisplayArea(swallow.startArea * (1 - progress));

    // The eater is held weakly, so the two don't keep each other alive. If it is gone, the prey
    // shrinks on but is no longer moved.
    const Pointer swallower = elementEntityOf(eater.lock());
    if (swallower)
        followThroat(*swallower, progress);

    // The flag is touched only once the progress has passed 0.3, and then lets the burst happen a
    // single time.
    if (progress > burstProgress && !std::exchange(swallow.particlesEmitted, true))
        emitSwallowBurst(swallower && swallower->isPlayer());
}

// The prey slides down the throat. It lines up with the throat in the first half of the way.
void ElementEntity::followThroat(const ElementEntity& throatOwner, double progress)
{
    constexpr double elongated = 1.5;

    // At progress 0.25 the sideways offset is halved while three quarters of the way along the
    // throat remain. From 0.5 on the prey moves on the throat's axis.
    const double linedUp = std::min(2 * progress, 1.0);
    const double throatAngle = throatOwner.getThroatAngle();
    const Vector2d offset = {swallow.offset.x * (1 - progress), swallow.offset.y * (1 - linedUp)};
    setPos(throatOwner.getStomachWorldPos() + rotated(offset, throatAngle));

    // Long prey turns towards a right angle to the throat's direction, tall prey towards that
    // direction or its opposite. From a relative angle of 30 with a target of 90, half lined up
    // gives 60. Prey of nearly equal sides keeps its relative angle.
    double lengthwise = swallow.relativeAngle;
    if (geometry.reticleAspectRatio > elongated)
        lengthwise = swallow.turnSide ? 90 : 270;
    else if (geometry.reticleAspectRatio < 1 / elongated)
        lengthwise = swallow.turnSide ? 0 : 180;
    placement.angle = throatAngle + swallow.relativeAngle +
                      angleDifference(lengthwise, swallow.relativeAngle) * linedUp;
}

void ElementEntity::finishedEatingEntity(const ElementEntity& prey)
{
    // The starting area is used because the prey has shrunk to almost nothing by now.
    const double blood = prey.swallow.startArea * prey.getBleedAmount();
    eating.bloodTrail += blood;
    if (bloodyMouth)
        bloodyMouth->eatenBloodArea(blood);
}

void ElementEntity::finishedClosingMouth()
{
    // The exchange empties the store, so the blood of one bite isn't released again at the next
    // closing.
    createJawBlood(10, std::exchange(eating.mouthBlood, 0) * 0.02);
}

void ElementEntity::updateBloodTrail()
{
    if (eating.bloodTrail <= 0)
        return;

    // Each call leaks 5% of the trail, but at least 2% and at most 10% of the entity's area. For
    // area 100, a trail of 300 leaks 10 and one of 20 leaks 2. A trail of 1 leaks just that 1, so
    // the store ends at zero and not below.
    const double flow =
        std::clamp(0.05 * eating.bloodTrail, 0.02 * size.actualArea, 0.1 * size.actualArea);
    const double leaked = std::min(flow, eating.bloodTrail);
    eating.bloodTrail -= leaked;
    createJawBlood(1, leaked);
}

double ElementEntity::getBiggestEatingArea() const
{
    // Three sources compete: a meal carried over from another entity, prey about to be bitten, and
    // prey in the first half of its swallow. The last counts with its starting area, as its
    // current one is shrinking.
    double biggest = eating.transferTime > 0 ? eating.transferArea : 0;
    for (const std::weak_ptr<LevelEntity>& bite : lookAheadBites)
        if (const std::shared_ptr<LevelEntity> prey = bite.lock())
            biggest = std::max(biggest, prey->getActualArea());
    for (const Pointer& prey : swallowing)
        if (prey->swallow.time < Swallow::duration / 2)
            biggest = std::max(biggest, prey->swallow.startArea);
    return biggest;
}

void ElementEntity::copyTransferEatingArea(const ElementEntity& source, double scale)
{
    // The bite with the most time left in its first half wins, not the largest. If there is none,
    // the time stays 0 and getBiggestEatingArea ignores the old area.
    eating.transferTime = 0;
    for (const Pointer& prey : source.swallowing) {
        const double openFor = Swallow::duration / 2 - prey->swallow.time;
        if (openFor > eating.transferTime) {
            eating.transferTime = openFor;
            eating.transferArea = prey->swallow.startArea * scale * scale;
        }
    }
}

void ElementEntity::copyBloodyMouth(ElementEntity& source, double scale)
{
    // Blood of half-swallowed prey is credited to the source first, so that it is part of what
    // gets copied. This changes the source and leaves its list as it is, so each further call
    // would credit the same prey again.
    for (const Pointer& prey : source.swallowing)
        source.finishedEatingEntity(*prey);

    bloodyMouth = source.bloodyMouth ? std::make_unique<BloodyMouth>(*source.bloodyMouth) : nullptr;
    if (bloodyMouth)
        bloodyMouth->convertBloodArea(scale);
    // Blood is measured as area: a scale of 3 multiplies it by 9.
    eating.mouthBlood = source.eating.mouthBlood * scale * scale;
    eating.bloodTrail = source.eating.bloodTrail * scale * scale;
    eating.jawBlood = source.eating.jawBlood * scale * scale;
}

void ElementEntity::copyAnimationPositioning(const ElementEntity& source)
{
    if (boneAnimations && source.boneAnimations)
        boneAnimations->copyPositioning(*source.boneAnimations);
}

void ElementEntity::copySwimBite(const ElementEntity& source)
{
    if (swimBiteAnim)
        swimBiteAnim->copyFrom(source.getSwimBiteAnim());
}
