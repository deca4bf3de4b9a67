/*
 * Runs a creature's whole-body animation and a second one for the mouth, and mixes the two into
 * one pose. Until ensureOverrideType makes a Mouth, the normal player writes straight into the
 * shown state. From then on each player writes into its own pose inside Mouth, and updateSkeleton
 * combines both into the shown state by getOverrideBlendRatio. That ratio is worked out from
 * blending, blendElapsed and blendTime, which update moves on, so a step calls update first.
 */
#include "graphics/skeleton/BoneAnimationsPlaying.h"

#include "core/time/Timer.h"

#include <algorithm>
#include <string_view>

namespace {

// The names of the bones that the mouth's animation moves.
constexpr std::string_view mouthBones[] = {
    "jaw_top_joint",      "jaw_top",
    "jaw_bottom_joint",   "jaw_bottom",
    "jaw_middle_joint",   "jaw_middle",
    "jaw_2_joint",        "jaw_2",
    "jaw_3_joint",        "jaw_3",
    "teeth_top_joint",    "teeth_top",
    "teeth_bottom_joint", "teeth_bottom",
    "fakelip_lower",      "fakelip_lower_joint",
    "fakelip_upper",      "fakelip_upper_joint",
};

}

// Member order matters here: normalPose is declared before pose, so it is ready when pose is
// copied from it.
BoneAnimationsPlaying::Mouth::Mouth(const SkeletonState* shown)
    : normalPose(shown ? SkeletonState(*shown) : SkeletonState(nullptr)),
      pose(normalPose)
{}

void BoneAnimationsPlaying::setSkeletonState(SkeletonState* state)
{
    // The mouth's poses were built from the previous state, so they are built again from the new
    // one. Only the player is carried over, which lets the override animation go on where it was;
    // the blending fields lie outside Mouth and stay as they are.
    shown = state;
    if (!mouth)
        return;
    const BoneAnimationPlaying player = mouth->player;
    mouth.reset();
    ensureOverrideType();
    mouth->player = player;
}

void BoneAnimationsPlaying::ensureOverrideType()
{
    if (mouth)
        return;
    mouth = std::make_unique<Mouth>(shown);
    setOverrideBones(mouth->pose);
}

// The mark is set on the SkeletonBone behind each bone state, not on the state itself, so a const
// state is enough. Bones outside the list have their mark cleared.
void BoneAnimationsPlaying::setOverrideBones(const SkeletonState& state)
{
    std::vector<SkeletonBoneState*> boneStates;
    state.getBoneVector(boneStates);
    for (const SkeletonBoneState* boneState : boneStates) {
        SkeletonBone& bone = boneState->getBone();
        bone.setOverrideNormalBone(std::ranges::count(mouthBones, bone.getName()) > 0);
    }
}

void BoneAnimationsPlaying::playNormalAnim(int slot, float timeScale, bool loop)
{
    normal.playAnim(slot, timeScale, loop);
}

void BoneAnimationsPlaying::playNormalAnimBlend(int slot, float timeScale, bool loop, float seconds,
                                                const SkeletonState& from)
{
    normal.playAnimBlend(slot, timeScale, loop, seconds, from);
}

void BoneAnimationsPlaying::setNormalAnim(int slot, float timeScale, float time, bool loop)
{
    normal.setAnim(slot, timeScale, time, loop);
}

void BoneAnimationsPlaying::playOverrideAnim(int slot, float timeScale, bool loop)
{
    ensureOverrideType();
    mouth->player.playAnim(slot, timeScale, loop);
}

void BoneAnimationsPlaying::playOverrideAnimBlend(int slot, float timeScale, bool loop,
                                                  float seconds, const SkeletonState& from)
{
    ensureOverrideType();
    mouth->player.playAnimBlend(slot, timeScale, loop, seconds, from);
}

void BoneAnimationsPlaying::setOverrideAnim(int slot, float timeScale, float time, bool loop)
{
    ensureOverrideType();
    mouth->player.setAnim(slot, timeScale, time, loop);
}

void BoneAnimationsPlaying::stopOverrideAnim()
{
    if (mouth)
        mouth->player.stopAnim();
}

void BoneAnimationsPlaying::stopOverrideAnimBlend(float seconds)
{
    // The player needs a shown pose to stop from, so without one nothing happens.
    if (mouth && shown)
        mouth->player.stopAnimBlend(seconds, *shown);
}

// Without a mouth this is idle, not none; after stopOverrideAnim it is none.
int BoneAnimationsPlaying::getOverrideAnimType() const
{
    return mouth ? mouth->player.getAnimType() : AnimationSlot::idle;
}

int BoneAnimationsPlaying::getCurrentOverrideAnimationType() const
{
    return mouth ? mouth->player.getCurrentAnimationType() : AnimationSlot::idle;
}

int BoneAnimationsPlaying::getOverrideToAnimationType() const
{
    return mouth ? mouth->player.getToAnimationType() : AnimationSlot::idle;
}

double BoneAnimationsPlaying::getOverrideBlendRatio() const
{
    // The ratio stays within 0 to 1 even if the last step went past the end, and a blend of 0
    // seconds counts as done at once.
    const double done = blendTime > 0 ? std::min(blendElapsed / blendTime, 1.0) : 1;
    if (!mouth || blending == overrideOff)
        return 0;
    if (blending == overrideOn)
        return 1;
    return blending == blendingIn ? done : 1 - done;
}

void BoneAnimationsPlaying::blendInOverride(float seconds)
{
    // Starts part of the way in, so that the ratio doesn't jump. At a ratio of 0.25 and 2 seconds,
    // 0.5 seconds count as elapsed and 1.5 remain. This must come before blendTime and blending
    // change, because the ratio is computed from them.
    blendElapsed = getOverrideBlendRatio() * seconds;
    blendTime = seconds;
    if (mouth)
        blending = blendingIn;
}

void BoneAnimationsPlaying::blendOutOverride(float seconds)
{
    if (!mouth)
        return;
    if (blending != overrideOff) {
        // The mirror of blendInOverride: at a ratio of 0.25 and 2 seconds, 1.5 seconds count as
        // elapsed and the remaining 0.5 fade the mouth out.
        blendElapsed = (1 - getOverrideBlendRatio()) * seconds;
        blendTime = seconds;
    }
    blending = blendingOut;
}

void BoneAnimationsPlaying::update()
{
    if (mouth && (blending == blendingIn || blending == blendingOut)) {
        blendElapsed += BGUI::Timer::dt;
        if (blendElapsed >= blendTime)
            blending = blending == blendingIn ? overrideOn : overrideOff;
    }
    normal.update();
    // The mouth's animation runs on even while the override is hidden.
    if (mouth)
        mouth->player.update();
}

void BoneAnimationsPlaying::updateSkeleton()
{
    if (!shown)
        return;
    if (!mouth) {
        normal.updateSkeleton(*shown);
        return;
    }
    // The normal animation now poses a private copy, so that copy has to carry the shown state's
    // current callback before it is updated.
    mouth->normalPose.setTriggerCallback(shown->getTriggerCallback());
    normal.updateSkeleton(mouth->normalPose);
    mouth->player.updateSkeleton(mouth->pose);
    shown->combine(mouth->normalPose, mouth->pose, getOverrideBlendRatio());
}

bool BoneAnimationsPlaying::isAnimDone() const
{
    // While the override shows fully, its animation decides. During a blend in either direction
    // the answer is false, even if both animations have ended.
    if (!mouth || blending == overrideOff)
        return normal.isAnimDone();
    return blending == overrideOn && mouth->player.isAnimDone();
}

const BoneAnimationPlaying& BoneAnimationsPlaying::getBelongPlaying(const SkeletonBone& bone) const
{
    // During a fade this is the animation being faded to. The blending state plays no part, so a
    // hidden override still claims its bones.
    const int slot = mouth ? mouth->player.getUsingAnimationType() : AnimationSlot::none;
    const bool isOverridden =
        shown && shown->getSkeleton() && AnimationSlot::exists(slot) &&
        shown->getSkeleton()->getAnimationOverride(slot).isOverrideBone(bone.getName());
    return isOverridden ? mouth->player : normal;
}

void BoneAnimationsPlaying::copyPositioning(const BoneAnimationsPlaying& other)
{
    // The mouth must exist before its player and poses can be copied. If only this creature has a
    // mouth, it keeps it, but the copied blending hides it: blending is overrideOff wherever there
    // is no mouth.
    if (other.mouth)
        ensureOverrideType();
    normal.copyPositioning(other.normal);
    if (other.mouth) {
        mouth->player.copyPositioning(other.mouth->player);
        mouth->normalPose.copyPositioning(other.mouth->normalPose);
        mouth->pose.copyPositioning(other.mouth->pose);
        if (shown && other.shown)
            shown->copyPositioning(*other.shown);
    }
    blending = other.blending;
    blendElapsed = other.blendElapsed;
    blendTime = other.blendTime;
}
