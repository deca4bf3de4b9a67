#pragma once

class EntityGooSounds;
class SoundEffectLoop;
class SoundSample;

// What the sound classes need of a creature. The entities implement it.
class SoundingEntity {
public:
    // For a sound at the creature's position.
    virtual void getVolumePan(float& volume, float& pan) const = 0;
    virtual double getActualArea() const = 0;
    virtual bool isDead() const = 0;
    virtual EntityGooSounds* getEntityGooSounds() const = 0; // null for a creature without a voice

    // Moves the mouth while the sample plays.
    virtual void animateSoundSample(const SoundSample& sample) = 0;
    // Tells it that its loop voice was stopped. Not called when another creature takes the voice over.
    virtual void loopSoundStopped(SoundEffectLoop& loop) = 0;

protected:
    SoundingEntity() = default;
    SoundingEntity(const SoundingEntity&) = default;
    SoundingEntity& operator=(const SoundingEntity&) = default;
    ~SoundingEntity() = default;
};
