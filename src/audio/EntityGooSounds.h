#pragma once

class SoundEffect;
class SoundingEntity;

// The voice of a player's creature: its sounds for being eaten, being hurt, winning and enjoying a
// meal. Being eaten and winning interrupt the other two, which also interrupt each other. The
// creature's mouth moves to all four. Without a voice set it is silent.
class EntityGooSounds {
public:
    void setDolphinSounds(SoundingEntity& creature);
    void setGoo1Sounds(SoundingEntity& creature);
    void setGoo2Sounds(SoundingEntity& creature);
    void setGoldfishSounds(SoundingEntity& creature) { setGoo1Sounds(creature); }
    void setSharkSounds(SoundingEntity& creature) { setGoo2Sounds(creature); }

    void playEatenSound();
    void playDamageSound();
    void playVictorySound();
    void playYumYumSound(bool fullVolume); // otherwise the volume depends on the distance

private:
    struct Set;
    void choose(SoundingEntity& creature, const Set& set);
    void speak(SoundEffect& voice, bool fullVolume);

    SoundingEntity* entity = nullptr;
    SoundEffect* eaten = nullptr; // these four belong to the SoundEffectSystem
    SoundEffect* hurt = nullptr;
    SoundEffect* victory = nullptr;
    SoundEffect* yumYum = nullptr;
};
