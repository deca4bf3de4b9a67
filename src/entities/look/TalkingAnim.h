#pragma once

#include <vector>

class SoundSample;

struct MouthOpening {
    double delay = 0;    // seconds until it starts; 0 or less while it is under way
    double duration = 0; // seconds
};

// The schedule of mouth openings that moves a creature's mouth with its voice.
class TalkingAnim {
public:
    void addMouthOpening(const MouthOpening& opening) { openings.push_back(opening); }
    void addMouthOpening(double delay, double duration) { openings.push_back({delay, duration}); }
    void animateSoundSample(const SoundSample* sample); // one that has just started, or null

    void update();
    bool isMouthOpen() const;

private:
    std::vector<MouthOpening> openings;
};
