/*
 * Shares a fixed number of looping voices among creatures. A creature passes in the voice number
 * from its last call: while it still holds that voice only the volume changes, otherwise findVoice
 * looks for a free or quieter one. The entity stored in a voice decides who holds it, so an old
 * number does no harm. Nothing plays before the files are loaded.
 */
#include "audio/SoundEffectLoop.h"

#include "audio/SoundingEntity.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float quietest = 0.1f; // below this volume a creature releases its voice

}

SoundEffectLoop::SoundEffectLoop(const std::string& file, int voiceCount, float fileVolume)
{
    for (int i = 0; i < voiceCount; ++i)
        addSample(file, fileVolume);
}

void SoundEffectLoop::addSample(const std::string& file, float fileVolume)
{
    voices.emplace_back(file, fileVolume);
}

bool SoundEffectLoop::usesFile(const std::string& file) const
{
    return std::ranges::any_of(voices,
                               [&](const Voice& voice) { return voice.file.getName() == file; });
}

bool SoundEffectLoop::setNeeded(bool yes)
{
    return std::exchange(needed, yes) != yes;
}

void SoundEffectLoop::loadSamples()
{
    for (Voice& voice : voices)
        voice.file.load(true);
    loaded = true;
}

void SoundEffectLoop::loadIfNeeded()
{
    if (needed && !loaded)
        loadSamples();
}

int SoundEffectLoop::play(float volume, float, int voice, SoundingEntity& entity)
{
    if (!loaded)
        return noVoice;
    // Comes before the check for a held voice, so that a creature moving out of earshot frees its
    // voice for others.
    if (volume < quietest) {
        stop(voice, entity);
        return noVoice;
    }
    if (holds(entity, voice)) {
        voices[voice].file.setVolume(volume);
        return voice;
    }

    const int found = findVoice(volume);
    if (found != noVoice) {
        SoundFile& file = voices[found].file;
        // The earlier holder is not told. Its next call fails the check in holds and searches for
        // another voice.
        voices[found].entity = &entity;
        file.setVolume(volume);
        if (!file.isPlaying()) // one that is taken over goes on, or two creatures equally near would make it rattle
            file.play();
    }
    return found;
}

// The first voice that is free, or else the quietest one when it is quieter than the request.
int SoundEffectLoop::findVoice(float volume) const
{
    int quietestVoice = noVoice;
    // Starting from the requested volume means that only a strictly quieter voice can be taken: a
    // request at 0.5 takes a voice at 0.3, but gets none if the others play at 0.5 and 0.6.
    float quietestVolume = volume;
    for (int i = 0; i < static_cast<int>(voices.size()); ++i) {
        const SoundFile& file = voices[i].file;
        if (!file.isPlaying())
            return i;
        if (file.getVolume() < quietestVolume) {
            quietestVolume = file.getVolume();
            quietestVoice = i;
        }
    }
    return quietestVoice;
}

bool SoundEffectLoop::holds(const SoundingEntity& entity, int voice) const
{
    // The range check also turns away noVoice, which a creature without a voice passes in.
    return voice >= 0 && voice < static_cast<int>(voices.size()) && voices[voice].entity == &entity;
}

void SoundEffectLoop::stop(int voice, const SoundingEntity& entity)
{
    if (holds(entity, voice))
        stop(voices[voice]);
}

void SoundEffectLoop::stop(Voice& voice)
{
    // The holder is cleared before it is notified, so if it calls stop in return, the voice no
    // longer counts as held and nothing happens twice.
    if (SoundingEntity* holder = std::exchange(voice.entity, nullptr))
        holder->loopSoundStopped(*this);
    voice.file.stop();
}

void SoundEffectLoop::stopAllSamples()
{
    for (Voice& voice : voices)
        stop(voice);
}
