/*
 * Drives a creature's skeleton on two levels: swim and idle are blended in as body animations,
 * while the mouth goes through the player's separate override. Opening switches the override on,
 * and closing blends it out. The closed mouth is reported by a later close call that finds the
 * override off, so the close method has to be called repeatedly. The entity must be set before any
 * of the play methods runs.
 */
#include "entities/look/SwimBiteAnim.h"

#include "entities/ElementEntity.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"

namespace {

constexpr float mouthSeconds = 0.15f;

// A large prey opens the mouth wide, and talking opens it one step further.
int chooseOpening(double ratio, bool talking, bool hasMoreOpenings)
{
    // With the extra openings, a ratio of 0.6 gives wide, or super wide while talking; 0.3 gives
    // normal or medium wide; a negative ratio gives small.
    const bool isLarge = ratio > 0.5;
    if (!hasMoreOpenings)
        return isLarge || talking ? AnimationSlot::mouthOpenWide : AnimationSlot::mouthOpenNormal;
    if (isLarge)
        return talking ? AnimationSlot::mouthOpenSuperWide : AnimationSlot::mouthOpenWide;
    if (ratio >= 0)
        return talking ? AnimationSlot::mouthOpenMedWide : AnimationSlot::mouthOpenNormal;
    return AnimationSlot::mouthOpenSmall;
}

}

void SwimBiteAnim::copyFrom(const SwimBiteAnim* other)
{
    if (other)
        mouthOpen = other->mouthOpen;
}

void SwimBiteAnim::playSwimAnimation(double speed)
{
    entity->playAnimBlend(AnimationSlot::swim, speed, true, 0.1);
}

void SwimBiteAnim::playIdleAnimation(double speed)
{
    entity->playAnimBlend(AnimationSlot::idle, speed, true, 0.2);
}

void SwimBiteAnim::playOpenMouthAnimation(double ratio, bool talking)
{
    BoneAnimationsPlaying* const player = entity->getBoneAnimationsPlaying();
    if (!player || !entity->getSkeletonState())
        return;

    if (player->getOverrideBlendingState() != BoneAnimationsPlaying::overrideOn)
        player->blendInOverride(mouthSeconds);
    player->playOverrideAnimBlend(chooseOpening(ratio, talking, entity->hasMoreMouthOpenings()), 1,
                                  true, mouthSeconds, *entity->getSkeletonState());

    // The exchange returns the old value, so only the call that finds the mouth closed tells the
    // entity.
    if (!std::exchange(mouthOpen, true))
        entity->startedOpeningMouth();
}

void SwimBiteAnim::playCloseMouthAnimation()
{
    // Without a player there is nothing to blend out, so an open mouth is reported as closed at
    // once.
    BoneAnimationsPlaying* const player = entity->getBoneAnimationsPlaying();
    if (player && player->getOverrideBlendingState() != BoneAnimationsPlaying::overrideOff)
        player->blendOutOverride(mouthSeconds);
    else if (std::exchange(mouthOpen, false))
        entity->finishedClosingMouth();
}
