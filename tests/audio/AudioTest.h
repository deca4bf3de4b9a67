#pragma once

#include "audio/EntityGooSounds.h"
#include "audio/SoundEffectSystem.h"
#include "audio/SoundingEntity.h"
#include "core/time/EggTimers.h"
#include "host/Engine.h"
#include "support/EndServices.h"
#include "support/GameStep.h"
#include "support/SoundFolder.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <string>

// A creature that only makes sounds.
class Creature : public SoundingEntity {
public:
    void getVolumePan(float& newVolume, float& pan) const override
    {
        newVolume = volume;
        pan = 0;
    }
    double getActualArea() const override { return area; }
    bool isDead() const override { return dead; }
    EntityGooSounds* getEntityGooSounds() const override { return voice; }
    void animateSoundSample(const SoundSample& sample) override { mouth += sample.getName() + " "; }
    void loopSoundStopped(SoundEffectLoop&) override { ++stoppedLoops; }

    float volume = 0.5f;
    double area = 100;
    bool dead = false;
    EntityGooSounds* voice = nullptr;
    std::string mouth; // the samples that it moved to
    int stoppedLoops = 0;
};

// Silent audio, a sounds folder of the test's own and a game clock in steps of 0.01 s.
class AudioTest : public testing::Test {
protected:
    ~AudioTest() override { support::endServices(); }

    static void pass(double seconds)
    {
        for (int step = 0; step < seconds / BGUI::Timer::dt; ++step)
            BGUI::EggTimers::instance().update();
    }

    const support::GameStep step{0.01};
    const support::TemporaryFolder prefs;
    host::Engine engine{{.headless = true, .prefsFolder = prefs.path()}}; // without a window
    support::SoundFolder sounds;
};
