#pragma once

#include "audio/SoundSample.h"

#include <deque>
#include <string>

// A named one-shot sound with its variants. Repeated requests do not pile up: one that comes soon
// after an equally loud one is dropped, and when every variant is busy, a louder request replaces
// the quietest.
class SoundEffect {
public:
    SoundEffect() = default;
    SoundEffect(const std::string& file, int count); // as many variants of one file

    void addSample(const std::string& file, float fileVolume);
    void setMinTimeApart(double seconds) { minTimeApart = seconds; }
    bool usesFile(const std::string& file) const;

    bool setNeeded(bool yes); // whether that changed anything
    void loadSamples();
    void loadIfNeeded();
    bool isLoaded() const { return loaded; }

    SoundSample* play(float volume, float pan); // returns the variant that plays, or null
    void playSpecificSample(int index, float volume, float pan);
    bool isPlaying() const;
    void stopAllSamples();

private:
    std::deque<SoundSample> variants; // a deque, because samples must not move in memory
    double minTimeApart = 0.1;        // seconds
    bool needed = false;
    bool loaded = false;
};
