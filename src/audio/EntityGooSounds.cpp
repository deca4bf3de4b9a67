/*
 * Gives a creature four sounds by name and decides which of them may cut off which. One of the set
 * methods has to come first: through choose it stores the creature and the looked-up effects, and
 * until then each play method finds a null pointer and returns. Otherwise a play method checks
 * what blocks it, interrupts the weaker sounds and ends in speak.
 */
#include "audio/EntityGooSounds.h"

#include "audio/SoundEffectSystem.h"
#include "audio/SoundingEntity.h"

namespace {

bool isPlaying(const SoundEffect* voice)
{
    return voice && voice->isPlaying();
}

void interrupt(SoundEffect* voice)
{
    if (isPlaying(voice))
        voice->stopAllSamples();
}

}

struct EntityGooSounds::Set {
    const char* eaten;
    const char* hurt;
    const char* victory;
    const char* yumYum;
};

void EntityGooSounds::setDolphinSounds(SoundingEntity& creature)
{
    choose(creature, {"dolphindie", "dolphinhurt", "dolphinvictory", "dolphinyumyum"});
}

void EntityGooSounds::setGoo1Sounds(SoundingEntity& creature)
{
    choose(creature, {"goodie1", "goohurt1", "goovictory1", "gooyumyum1"});
}

void EntityGooSounds::setGoo2Sounds(SoundingEntity& creature)
{
    choose(creature, {"goodie2", "goohurt2", "goovictory2", "gooyumyum2"});
}

void EntityGooSounds::choose(SoundingEntity& creature, const Set& set)
{
    const SoundEffectSystem& system = SoundEffectSystem::instance();
    // Set together with the effects, so a play method that finds its effect non-null can rely on
    // the entity too. It is only borrowed and must outlive the calls.
    entity = &creature;
    eaten = system.getSoundEffect(set.eaten);
    hurt = system.getSoundEffect(set.hurt);
    victory = system.getSoundEffect(set.victory);
    yumYum = system.getSoundEffect(set.yumYum);
}

void EntityGooSounds::playEatenSound()
{
    if (!eaten)
        return;

    interrupt(yumYum);
    interrupt(hurt);
    speak(*eaten, false);
}

void EntityGooSounds::playDamageSound()
{
    // A hurt sound that is still running is not restarted, so steady damage does not stutter.
    if (!hurt || isPlaying(hurt) || isPlaying(eaten))
        return;

    interrupt(yumYum);
    speak(*hurt, false);
}

void EntityGooSounds::playVictorySound()
{
    if (!victory)
        return;

    interrupt(yumYum);
    interrupt(hurt);
    speak(*victory, true);
}

void EntityGooSounds::playYumYumSound(bool fullVolume)
{
    if (!yumYum || isPlaying(victory) || isPlaying(eaten))
        return;

    interrupt(hurt);
    speak(*yumYum, fullVolume);
}

void EntityGooSounds::speak(SoundEffect& voice, bool fullVolume)
{
    float volume = 1;
    float pan = 0;
    if (!fullVolume)
        entity->getVolumePan(volume, pan);
    // The effect returns null when it drops the request, for being too quiet or a quick repeat,
    // and then there is nothing to animate.
    if (const SoundSample* sample = voice.play(volume, pan))
        entity->animateSoundSample(*sample);
}
