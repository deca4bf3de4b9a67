#pragma once

#include <string>

class SoundEffect;

// What happens when the animation of a skeleton passes a keyframe of one of its trigger bones: a
// sound. The SkeletonState of a creature holds it.
class TriggerCallback {
public:
    virtual ~TriggerCallback() = default;

    void setPlaySoundTrigger(const std::string& soundName, double newVolume); // none if unknown
    virtual void triggerCall();

private:
    SoundEffect* sound = nullptr;
    float volume = 0;
};
