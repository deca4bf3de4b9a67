#pragma once

#include "audio/SoundFile.h"
#include "core/time/EggTimer.h"

// One variant of a one-shot effect. It counts as playing for the length of its file in game time,
// whatever the device does with it.
class SoundSample : public BGUI::EggTimer {
public:
    SoundSample(std::string name, float fileVolume) : file(std::move(name), fileVolume) {}

    void load();                        // must be called before playing; later calls do nothing
    void play(float volume, float pan); // restarts the sound; the pan is ignored
    void stop();
    bool isPlaying() const { return playing; }

    const std::string& getName() const { return file.getName(); }
    float getEffectiveVolume() const { return file.getVolume(); } // of the last play, 0 to 1
    static float getEffectiveVolume(float volume, float pan) { return volume; }

    void onComplete() override { playing = false; }

    static double getPresetSampleLength(const std::string& name); // seconds

private:
    SoundFile file;
    bool playing = false;
};
