#pragma once

#include "audio/SoundFile.h"

#include <deque>
#include <string>

class SoundingEntity;

// A named looping sound with a fixed number of voices. A creature calls `play` in every update and
// keeps the returned voice number. A louder creature may take a voice over; the earlier holder
// finds out at its next call.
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
    // Does nothing if another creature holds the voice.
    void stop(int voice, const SoundingEntity& entity);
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

    std::deque<Voice> voices; // a deque, because sounds must not move in memory
    bool needed = false;
    bool loaded = false;
};
