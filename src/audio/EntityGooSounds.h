#pragma once

class SoundEffect;
class SoundingEntity;

// The voice of a player's creature: what it says when it is eaten, when it is hurt, when it has won
// and when the meal was good. Its four sounds don't talk over each other, and its mouth moves to them.
// Without a set it is silent.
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
    void playYumYumSound(bool fullVolume); // otherwise as loud as the creature is near

private:
    struct Set;
    void choose(SoundingEntity& creature, const Set& set);
    void speak(SoundEffect& voice, bool fullVolume);

    SoundingEntity* entity = nullptr;
    SoundEffect* eaten = nullptr; // the system's, as the others
    SoundEffect* hurt = nullptr;
    SoundEffect* victory = nullptr;
    SoundEffect* yumYum = nullptr;
};
