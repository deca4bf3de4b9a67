#pragma once

class SoundingEntity;

// Lets a player's creature enjoy a burst of eating aloud, at most once every ten seconds.
class EntityYumYumSound {
public:
    void notifyEntityEaten(const SoundingEntity& eater, const SoundingEntity& prey);
    void update(SoundingEntity& creature);

private:
    double eatenArea = 0;          // fades with time
    double timeSinceYumYum = 1000; // seconds, so that the first burst is heard
};
