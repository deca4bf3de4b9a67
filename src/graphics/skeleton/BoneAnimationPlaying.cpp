/*
 * Runs the animation clock of a skeleton and its fades. A blend saves the pose shown at its start,
 * and updateSkeleton mixes that pose with the next animation until update sees the fade end and
 * makes the next animation the current one. Stopping with a fade works from a saved pose too.
 */
#include "graphics/skeleton/BoneAnimationPlaying.h"

#include "core/time/Timer.h"
#include "graphics/skeleton/SkeletonState.h"

#include <algorithm>
#include <cmath>

// True only in the step in which the fade ends. With a length of 0.5 and steps of 0.25, the second
// call returns true and the third false again.
bool BoneAnimationPlaying::Fade::advance()
{
    if (!running)
        return false;
    elapsed += BGUI::Timer::fdt;
    running = elapsed < length;
    return !running;
}

void BoneAnimationPlaying::playAnim(int slot, float newTimeScale, bool looping)
{
    // The same slot plays on from where it is, so repeated calls don't restart it.
    if (slot != animation)
        setAnim(slot, newTimeScale, 0, looping);
    timeScale = newTimeScale;
    loop = looping;
    fade.running = false;
}

void BoneAnimationPlaying::setAnim(int slot, float newTimeScale, float newTime, bool looping)
{
    animation = slot;
    time = previousTime = newTime;
    timeScale = newTimeScale;
    loop = looping;
}

void BoneAnimationPlaying::playAnimBlend(int slot, float newTimeScale, bool looping, float seconds,
                                         const SkeletonState& shown)
{
    // Asking again for the slot in use must not restart the fade; only speed and looping change.
    if (slot != getUsingAnimationType()) {
        savePose(shown);
        nextAnimation = slot;
        fade.start(seconds);
    }
    timeScale = newTimeScale;
    loop = looping;
}

void BoneAnimationPlaying::stopAnimBlend(float seconds, const SkeletonState& shown)
{
    savePose(shown);
    stopFade.start(seconds);
}

// Creatures change their animation all the time, so the memory of the last saved pose is used again.
void BoneAnimationPlaying::savePose(const SkeletonState& shown)
{
    // A pose that others share must not be overwritten, so it is used again only with a single
    // owner. Without a saved pose the count is 0, which also keeps the next tests from following
    // null.
    if (from.use_count() == 1 && from->getSkeleton() == shown.getSkeleton() &&
        from->getRootBoneState() && from->hasSameShape(shown)) {
        from->getRootBoneState()->copyPositioning(*shown.getRootBoneState());
        from->getRootBoneState()->copyCells(*shown.getRootBoneState());
    } else {
        from = std::make_shared<SkeletonState>(shown);
    }
}

void BoneAnimationPlaying::update()
{
    if (AnimationSlot::exists(animation)) {
        previousTime = time;
        time += BGUI::Timer::fdt * timeScale;
        // Time is a fraction of the animation. When looping, 1.25 becomes 0.25 and, playing
        // backwards, -0.25 becomes 0.75; otherwise it stops at 1.
        time = loop ? time - std::floor(time) : std::min(time, 1.0f);
    }
    if (fade.advance())
        setAnim(nextAnimation, timeScale, 0, loop);
    if (stopFade.advance())
        stopAnim();
}

void BoneAnimationPlaying::updateSkeleton(SkeletonState& state) const
{
    SkeletonBoneState* root = state.getRootBoneState();
    if (!root)
        return;
    if (!isBlending()) {
        const std::shared_ptr<TriggerCallback> callback = state.getTriggerCallback();
        root->updateTreeAnim({}, animation, time, previousTime, callback.get());
    } else if (from->hasSameShape(state)) {
        root->updateTreeAnimBlend({}, *from->getRootBoneState(), nextAnimation, getToAnimTime(),
                                  getBlendRatio());
    } else { // the creature's skeleton has changed meanwhile
        // The saved pose no longer fits bone by bone, so the next animation is shown unmixed, with
        // no callback.
        root->updateTreeAnim({}, nextAnimation, getToAnimTime(), getToAnimTime(), nullptr);
    }
}

bool BoneAnimationPlaying::isAnimDone() const
{
    // An invalid slot counts as done; a looping animation in a valid slot never does.
    return !AnimationSlot::exists(animation) || (!loop && !isBlending() && time >= 1);
}

const SkeletonBoneState*
BoneAnimationPlaying::getFromBoneMatching(const SkeletonBoneState& boneState) const
{
    // The name alone is not enough: a bone of another shape gives null, as does having no saved
    // pose.
    const SkeletonBoneState* found =
        from ? from->getBoneState(boneState.getBone().getName()) : nullptr;
    return found && found->hasSameShape(boneState) ? found : nullptr;
}
