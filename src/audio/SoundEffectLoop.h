#pragma once

#include "audio/SoundFile.h"

#include <deque>
#include <string>

class SoundingEntity;

// A named sound that goes on for as long as its creature makes it, with a fixed number of voices.
// A creature calls `play` in every update and keeps the number that comes back. A louder creature may
// take a voice over; the earlier holder learns that at its own next call.
class SoundEffectLoop {
public:
    static constexpr int noVoice = -1;

    SoundEffectLoop(const std::string& file, int voiceCount, float fileVolume);

    void addSample(const std::string& file, float fileVolume);
    bool usesFile(const std::string& file) const;

    bool setNeeded(bool yes); // whether that changed anything
    void loadSamples();
    void loadIfNeeded();

    int play(float volume, float pan, int voice, SoundingEntity& entity);
    void stop(int voice, const SoundingEntity& entity); // no effect on somebody else's voice
    void stopAllSamples();

private:
    struct Voice {
        Voice(const std::string& name, float fileVolume) : file(name, fileVolume) {}

        SoundFile file;
        SoundingEntity* entity = nullptr; // its holder, not owned
    };

    bool holds(const SoundingEntity& entity, int voice) const;
    int findVoice(float volume) const;
    void stop(Voice& voice);

    std::deque<Voice> voices; // a deque, since sounds don't move
    bool needed = false;
    bool loaded = false;
};
