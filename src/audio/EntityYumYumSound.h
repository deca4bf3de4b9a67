#pragma once

class SoundingEntity;

// Makes a player's creature say "yum" after eating a lot quickly, at most once every ten seconds.
class EntityYumYumSound {
public:
    void notifyEntityEaten(const SoundingEntity& eater, const SoundingEntity& prey);
    void update(SoundingEntity& creature);

private:
    double eatenArea = 0;          // fades with time
    double timeSinceYumYum = 1000; // seconds, so that the first burst is heard
};
