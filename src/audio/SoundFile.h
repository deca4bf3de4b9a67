#pragma once

#include "platform/KSound.h"

#include <string>

// A sound file with its own volume, used by one-shot effects and loops. A missing file plays as
// silence.
class SoundFile {
public:
    SoundFile(std::string name, float fileVolume);

    void load(bool looping); // the first call only
    bool isLoaded() const { return loaded; }
    const std::string& getName() const { return name; } // without folder and extension

    // From 0 to 1. The device gets it times the file's own volume and the player's setting.
    void setVolume(float newVolume);
    float getVolume() const { return volume; }

    void play() { sound.playSample(); }
    void stop() { sound.stopSample(); }
    bool isPlaying() const { return sound.isPlaying(); } // asks the audio device

    static std::string findPath(const std::string& name); // empty when there is no such file
    static long getDeviceVolume(float volume, float fileVolume, double globalVolume); // percent

private:
    std::string name;
    float fileVolume;
    float volume = 1;
    bool loaded = false;
    KSound sound;
};
