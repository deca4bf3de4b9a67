/*
 * Checks that a trigger without a sound, or with an unknown one, does nothing, and that a known
 * one starts to play.
 */
#include "graphics/skeleton/TriggerCallback.h"

#include "audio/SoundEffectSystem.h"
#include "support/EndServices.h"
#include "support/HeadlessEngine.h"
#include "support/LogCapture.h"
#include "support/SoundFolder.h"

#include <gtest/gtest.h>

// Only the preview of the skeleton editor plays sounds like this.
TEST(TriggerCallback, PlaysItsSound)
{
    const support::LogCapture quiet;
    const support::HeadlessEngine headless;
    support::SoundFolder sounds;
    sounds.addEffect("footstep");
    // The result of the lookup is dereferenced at once, so the effect has to be added before this
    // line.
    const SoundEffect& footstep = *SoundEffectSystem::instance().getSoundEffect("footstep");

    TriggerCallback callback;
    callback.triggerCall(); // has none yet
    callback.setPlaySoundTrigger("no such sound", 1);
    callback.triggerCall();
    EXPECT_FALSE(footstep.isPlaying());
    callback.setPlaySoundTrigger("footstep", 0.2);
    callback.triggerCall();
    EXPECT_TRUE(footstep.isPlaying());
    support::endServices();
}
