/*
 * Chooses and advances an entity's bone animations, its bite and its wavy image.
 * updateLocomotionAnim serves flyers, walkers and boats, and updateSwimBite those with a
 * swimBiteAnim; both compare the speed in body widths a second with slowestMovement.
 * updateAnimOrWavyImage then moves the animation time on, but poses the skeleton only when
 * timeToAnimUpdate has run out. Without bone animations the play and stop calls do nothing and the
 * queries return none or false.
 */
#include "entities/ElementEntity.h"

#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "entities/look/SwimBiteAnim.h"
#include "entities/look/TalkingAnim.h"
#include "entities/look/WavyImage.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "profile/Options.h"
#include "world/ElementEngine.h"

#include <algorithm>

using BGUI::Timer;

namespace {

constexpr double slowestMovement = 0.1; // widths a second; below it an entity idles

}

void ElementEntity::playAnim(int slot, double speed, bool loop)
{
    if (boneAnimations)
        boneAnimations->playNormalAnim(slot, static_cast<float>(speed), loop);
}

// The blend also needs the skeleton's state, so before that exists this does nothing, while
// playAnim already works.
void ElementEntity::playAnimBlend(int slot, double speed, bool loop, double blendSeconds)
{
    if (boneAnimations && skeletonState)
        boneAnimations->playNormalAnimBlend(slot, static_cast<float>(speed), loop,
                                            static_cast<float>(blendSeconds), *skeletonState);
}

void ElementEntity::setAnim(int slot, double speed, double position, bool loop)
{
    if (boneAnimations)
        boneAnimations->setNormalAnim(slot, static_cast<float>(speed), static_cast<float>(position),
                                      loop);
}

void ElementEntity::stopAnim()
{
    if (boneAnimations)
        boneAnimations->stopNormalAnim();
}

// Stays false without bone animations, so code that waits for the end needs another way out for
// such entities.
bool ElementEntity::isAnimDone() const
{
    return boneAnimations && boneAnimations->isAnimDone();
}

int ElementEntity::getAnimType() const
{
    return boneAnimations ? boneAnimations->getNormalAnimType() : AnimationSlot::none;
}

int ElementEntity::getCurrentAnimationType() const
{
    return boneAnimations ? boneAnimations->getCurrentNormalAnimationType() : AnimationSlot::none;
}

int ElementEntity::getToAnimationType() const
{
    return boneAnimations ? boneAnimations->getNormalToAnimationType() : AnimationSlot::none;
}

// With no current animation, the one being blended to counts instead.
int ElementEntity::getAnimationType() const
{
    const int current = getCurrentAnimationType();
    return current != AnimationSlot::none ? current : getToAnimationType();
}

void ElementEntity::playDefaultDrawToScreenAnim()
{
    struct Choice {
        const char* partOfName;
        int slot;
    };
    constexpr Choice choices[] = {
        {"crab", AnimationSlot::walk},    {"seagull", AnimationSlot::fly},
        {"puffin", AnimationSlot::fly},   {"pelican", AnimationSlot::fly},
        {"clam", AnimationSlot::idle},    {"attackhelicopter", AnimationSlot::idle},
        {"octopus", AnimationSlot::idle}, {"treasurechest", AnimationSlot::idle},
        {"island", AnimationSlot::idle},
    };

    // Any part of the name may match, and the first match in the table wins: a name such as
    // "redcrab" walks. The comparison is case-sensitive, and a name without a match swims.
    const auto found = std::ranges::find_if(choices, [this](const Choice& choice) {
        return identity.name.find(choice.partOfName) != std::string::npos;
    });
    const int slot = found != std::end(choices) ? found->slot : AnimationSlot::swim;
    playAnim(slot, slot == AnimationSlot::idle ? animation.idleSpeed : 1, true);
}

void ElementEntity::setWalking(bool on, bool swimsUnderwater)
{
    animation.walking = on;
    animation.walkerSwims = swimsUnderwater;
}

void ElementEntity::setMoveSpeedAnim(double multiplier, double least, double most)
{
    animation.moveSpeedMultiplier = multiplier;
    animation.moveSpeedMin = least;
    animation.moveSpeedMax = most;
}

double ElementEntity::getMoveAnimSpeed(double widthsPerSecond) const
{
    // With a multiplier of 2 and limits of 0.5 and 3, a speed of 0.1 gives 0.2 and is raised to
    // 0.5, while a speed of 2 gives 4 and is cut to 3.
    double speed = widthsPerSecond * animation.moveSpeedMultiplier;
    BGUI::clampDouble(speed, animation.moveSpeedMin, animation.moveSpeedMax);
    return speed;
}

int ElementEntity::getMoveAnimSlot() const
{
    // Flying goes before walking, so an entity with both flags flies.
    if (animation.flying)
        return AnimationSlot::fly;
    if (animation.walking)
        return AnimationSlot::walk;
    return animation.boat || swimBiteAnim ? AnimationSlot::swim : AnimationSlot::idle;
}

void ElementEntity::updateLocomotionAnim()
{
    constexpr double blendSeconds = 0.3;

    if (!animation.flying && !animation.walking && !animation.boat)
        return;

    const int slot = getMoveAnimSlot();
    const double speed = getVel().getR() / size.width;
    // This case comes before the speed test, so a walker that swims keeps swimming under water
    // even when it stands still. For the others, 10 units a second at a width of 200 are 0.05
    // widths and mean idling.
    if (slot == AnimationSlot::walk && animation.walkerSwims && water.underwater)
        playAnimBlend(AnimationSlot::swim, 1, true, blendSeconds);
    else if (speed < slowestMovement)
        playAnimBlend(AnimationSlot::idle, animation.idleSpeed, true, blendSeconds);
    else
        playAnimBlend(slot, getMoveAnimSpeed(speed), true, blendSeconds);
}

void ElementEntity::updateSwimBite()
{
    // The talking animation goes first because updateBite, below, asks it whether the mouth is
    // open.
    if (talkingAnim)
        talkingAnim->update();
    if (!swimBiteAnim)
        return;

    // In a side-scroll level speed alone doesn't mean swimming: an entity that falls through the
    // air is fast, yet plays the idle animation.
    const bool isDrifting =
        isInSideScrollLevel() && (!water.underwater || animation.noSwimForceAppliedRecently);
    const double speed = getVel().getR() / size.width;
    if (isDrifting || speed < slowestMovement)
        swimBiteAnim->playIdleAnimation(animation.idleSpeed);
    else
        swimBiteAnim->playSwimAnimation(getMoveAnimSpeed(speed));
    updateBite(getBiggestEatingArea());
}

void ElementEntity::updateBite(double preyArea)
{
    if (!swimBiteAnim)
        return;

    const bool isTalking = talkingAnim && talkingAnim->isMouthOpen();
    // Prey goes before talk. The mouth gets the prey's area as a share of the entity's own, so 50
    // against 200 gives 0.25; talk without prey passes -1 in place of a share.
    if (preyArea > 0)
        swimBiteAnim->playOpenMouthAnimation(preyArea / size.actualArea, isTalking);
    else if (isTalking)
        swimBiteAnim->playOpenMouthAnimation(-1, true);
    else
        swimBiteAnim->playCloseMouthAnimation();
}

void ElementEntity::updatePlayerTalkingLevelEnd()
{
    if (!skeletonState)
        return;

    updateSwimBite();
    updateAnimOrWavyImage(false);
}

void ElementEntity::updateAnimOrWavyImage(bool force)
{
    if (!boneAnimations && !wavyImage)
        return;

    // The countdown and the bone animations advance on each call, even if no pose follows, so a
    // rare pose still shows the right moment of the animation.
    timeToAnimUpdate -= Timer::fdt;
    if (boneAnimations)
        boneAnimations->update();
    if (!force && timeToAnimUpdate > 0)
        return;

    updateSkeleton();
    // Between poses the wavy image stands still, so it then moves by the whole period at once. A
    // forced update, or a period of zero, moves it by one frame.
    if (wavyImage)
        wavyImage->update(force || animUpdatePeriod <= 0 ? Timer::dt : animUpdatePeriod);
    // A forced pose leaves the countdown alone, so the regular poses keep their rhythm.
    if (!force)
        setTimeToAnimUpdate(createTimeToAnimUpdate());
}

void ElementEntity::updateSkeleton()
{
    if (boneAnimations)
        boneAnimations->updateSkeleton();
}

// Returns whether a camera shows the entity.
bool ElementEntity::doAnimUpdate() const
{
    // The box reaches out by the radius, so an entity whose centre is outside a view still counts
    // while its edge may be inside.
    const WorldBox extent = WorldBox::around(placement.pos, getRadius());
    return std::ranges::any_of(ElementEngine::updateAreas,
                               [&](const WorldBox& view) { return view.overlaps(extent); });
}

// Returns the seconds until the next pose. Posing is costly, so it is rare out of view.
float ElementEntity::createTimeToAnimUpdate() const
{
    // Zero means a pose at each call. Otherwise a visible entity gets about 20 poses a second, and
    // one out of view 5, or 10 with frequent updates.
    if (animation.alwaysFrequentUpdate || Options::instance().getEffectFrequentAnimationUpdate())
        return doAnimUpdate() ? 0 : 0.1f;
    return doAnimUpdate() ? 0.05f : 0.2f;
}
