/*
 * Looks the sound up once, when it is set, so that a trigger has only to play it.
 */
#include "graphics/skeleton/TriggerCallback.h"

#include "audio/SoundEffectSystem.h"

void TriggerCallback::setPlaySoundTrigger(const std::string& soundName, double newVolume)
{
    sound = SoundEffectSystem::instance().getSoundEffect(soundName);
    volume = static_cast<float>(newVolume);
}

void TriggerCallback::triggerCall()
{
    if (sound)
        sound->play(volume, 0);
}
