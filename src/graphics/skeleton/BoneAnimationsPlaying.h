#pragma once

#include "graphics/skeleton/BoneAnimationPlaying.h"
#include "graphics/skeleton/SkeletonState.h"

#include <memory>

// Animates the skeleton of one creature: a normal animation for the whole body and, over it, an
// override for the mouth, which blends in and out on its own while the body swims on.
//
//     animations.update();         // every step
//     animations.updateSkeleton(); // as often as the pose has to follow
class BoneAnimationsPlaying {
public:
    enum OverrideBlending { overrideOff = 0, blendingIn = 1, blendingOut = 2, overrideOn = 3 };

    SkeletonState* getSkeletonState() const { return shown; }
    void setSkeletonState(SkeletonState* state); // not owned; may be null

    void update();
    void updateSkeleton();
    bool isAnimDone() const;

    // The normal animation: see BoneAnimationPlaying.
    BoneAnimationPlaying& getNormalAnimation() { return normal; }
    const BoneAnimationPlaying& getNormalAnimation() const { return normal; }
    void playNormalAnim(int slot, float timeScale, bool loop);
    void playNormalAnimBlend(int slot, float timeScale, bool loop, float seconds,
                             const SkeletonState& from);
    void setNormalAnim(int slot, float timeScale, float time, bool loop);
    void stopNormalAnim() { normal.stopAnim(); }
    int getNormalAnimType() const { return normal.getAnimType(); }
    int getCurrentNormalAnimationType() const { return normal.getCurrentAnimationType(); }
    int getNormalToAnimationType() const { return normal.getToAnimationType(); }

    // The override animation. It shows while it is blended in; play one before blending it in.
    void playOverrideAnim(int slot, float timeScale, bool loop);
    void playOverrideAnimBlend(int slot, float timeScale, bool loop, float seconds,
                               const SkeletonState& from);
    void setOverrideAnim(int slot, float timeScale, float time, bool loop);
    void stopOverrideAnim();
    void stopOverrideAnimBlend(float seconds);
    int getOverrideAnimType() const; // these are 0 before the first animation
    int getCurrentOverrideAnimationType() const;
    int getOverrideToAnimationType() const;

    // Blends from the current mix, in at most these seconds. Blending out an override that was
    // never blended in shows it at once and fades it out, over the last given time or one second.
    void blendInOverride(float seconds);
    void blendOutOverride(float seconds);
    double getOverrideBlendRatio() const; // 0 hidden, 1 shown
    int getOverrideBlendingState() const { return blending; }

    void ensureOverrideType();
    static void setOverrideBones(const SkeletonState& state); // marks the mouth's bones, by name

    const BoneAnimationPlaying& getBelongPlaying(const SkeletonBone& bone) const;

    // Copies the playing state of another creature of the same kind.
    void copyPositioning(const BoneAnimationsPlaying& other);

private:
    // The normal pose and the override's, before they are combined.
    struct Mouth {
        explicit Mouth(const SkeletonState* shown);

        BoneAnimationPlaying player;
        SkeletonState normalPose;
        SkeletonState pose;
    };

    BoneAnimationPlaying normal;
    std::unique_ptr<Mouth> mouth; // created with the first override animation
    SkeletonState* shown = nullptr;
    OverrideBlending blending = overrideOff;
    double blendElapsed = 0; // seconds
    double blendTime = 1;
};
