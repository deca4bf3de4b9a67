#pragma once

#include "audio/SoundSample.h"

#include <deque>
#include <string>

// A named one-shot sound with its variants. It doesn't pile up when the same thing happens again and
// again: a request that comes soon after an equally loud one is dropped, and when every variant is
// busy a louder one takes the quietest over.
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

    SoundSample* play(float volume, float pan); // the variant that plays, or none
    void playSpecificSample(int index, float volume, float pan);
    bool isPlaying() const;
    void stopAllSamples();

private:
    std::deque<SoundSample> variants; // a deque, since samples don't move
    double minTimeApart = 0.1;        // seconds
    bool needed = false;
    bool loaded = false;
};
