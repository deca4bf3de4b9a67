#pragma once

class EntityGooSounds;
class SoundEffectLoop;
class SoundSample;

// A creature as its sounds know it.
class SoundingEntity {
public:
    virtual void getVolumePan(float& volume, float& pan) const = 0; // of a sound at its place
    virtual double getActualArea() const = 0;
    virtual bool isDead() const = 0;
    virtual EntityGooSounds* getEntityGooSounds() const = 0; // none without a voice of its own

    virtual void animateSoundSample(const SoundSample& sample) = 0; // moves its mouth to it
    virtual void loopSoundStopped(SoundEffectLoop& loop) = 0; // it holds no voice of the loop now

protected:
    SoundingEntity() = default;
    SoundingEntity(const SoundingEntity&) = default;
    SoundingEntity& operator=(const SoundingEntity&) = default;
    ~SoundingEntity() = default;
};
