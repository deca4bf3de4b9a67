#pragma once

#include "graphics/skeleton/AnimationSlots.h"

#include <memory>

class SkeletonBoneState;
class SkeletonState;

// Plays one animation of a skeleton at a time, and fades from one to the next. An animation's time
// runs from 0 to 1, in one second at time scale 1. Fades last seconds, whatever the time scale.
class BoneAnimationPlaying {
public:
    // Does not restart an animation that is already playing.
    void playAnim(int slot, float newTimeScale, bool looping);
    void setAnim(int slot, float newTimeScale, float newTime, bool looping);
    void stopAnim() { animation = AnimationSlot::none; } // a fade goes on

    // Fades from the pose that the creature shows now. Asking again for the same animation lets the
    // fade run and only takes the new time scale, so this may be called every step.
    void playAnimBlend(int slot, float newTimeScale, bool looping, float seconds,
                       const SkeletonState& shown);

    // Stops the animation after these seconds. The pose is not faded; callers can read the fade's
    // ratio.
    void stopAnimBlend(float seconds, const SkeletonState& shown);
    bool isStopBlending() const { return stopFade.running; }
    float getStopBlendRatio() const { return stopFade.getRatio(); }

    void update(); // one step of the game
    void updateSkeleton(SkeletonState& state) const;
    void updateSkeletonNormal(SkeletonState&) const {}
    void updateSkeletonOverride(SkeletonState&) const {}

    bool isAnimDone() const;
    int getAnimType() const { return animation; }
    float getAnimTime() const { return time; }
    float getLastAnimTime() const { return previousTime; }
    bool isBlending() const { return fade.running; }
    int getCurrentAnimationType() const { return isBlending() ? AnimationSlot::none : animation; }
    int getToAnimationType() const { return isBlending() ? nextAnimation : AnimationSlot::none; }
    int getUsingAnimationType() const { return isBlending() ? nextAnimation : animation; }
    float getToAnimTime() const { return 0; } // the next animation waits at its start
    float getBlendRatio() const { return fade.getRatio(); }

    // Returns the bone of that name in the pose from which the last fade started, or null.
    const SkeletonBoneState* getFromBoneMatching(const SkeletonBoneState& boneState) const;

    void copyPositioning(const BoneAnimationPlaying& other) { *this = other; }

private:
    struct Fade {
        bool running = false;
        float elapsed = 0; // seconds
        float length = 1;

        void start(float seconds) { *this = {true, 0, seconds}; }
        bool advance(); // true when it ends
        float getRatio() const { return length > 0 ? elapsed / length : 1; }
    };

    void savePose(const SkeletonState& shown);

    int animation = AnimationSlot::none;
    float time = 0;
    float previousTime = 0; // before the last step
    float timeScale = 1;
    bool loop = true;
    int nextAnimation = AnimationSlot::none;
    Fade fade;
    Fade stopFade;
    std::shared_ptr<SkeletonState> from; // copies share it, and it never changes while it is shared
};
