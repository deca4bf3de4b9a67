/*
 * Plays one file through the host's audio, remembering its name and the host's id of the latest
 * playback. Loading stores the name and preloads the file; playSample and playStream both go
 * through start(), whose new id the stop, volume and state calls then use. Without an engine,
 * loading fails and starting yields invalidId.
 */
#include "platform/KSound.h"

#include "host/Engine.h"
#include "platform/KTSL.h"

#include <algorithm>

namespace {

// Returns null while no engine exists.
host::Audio* audio()
{
    host::Engine* engine = host::Engine::current();
    return engine ? &engine->audio() : nullptr;
}

bool preload(const std::string& file)
{
    return audio() && audio()->preload(file);
}

}

KSound::~KSound()
{
    // A loop would never end by itself; a one-shot sound may play on after its object is gone.
    if (loopStarted)
        stopSample();
}

bool KSound::loadSample(const std::string& file, int, bool loop, short)
{
    looping = loop;
    return loadStream(file);
}

bool KSound::loadStream(const std::string& file)
{
    fileName = file;
    return preload(fileName);
}

void KSound::stagePreloadStream(const std::string& file)
{
    preload(file);
}

void KSound::playSample()
{
    // One-shot samples may overlap: the earlier playback runs on, but its id is lost. A loop is
    // stopped first, because without its id nothing here could end it.
    if (looping || loopStarted)
        stopSample();
    start(looping);
    if (audioId == host::Audio::invalidId)
        KTSL::assertionFailed();
}

void KSound::stopSample()
{
    if (audio())
        audio()->stop(audioId);
    audioId = host::Audio::invalidId;
}

void KSound::playStream(bool loop)
{
    // audioId isn't cleared when a playback ends by itself, so a stream that has run out still
    // counts as unstopped here.
    if (audioId != host::Audio::invalidId) {
        stopStream();
        KTSL::assertionFailed();
    }
    start(loop);
}

void KSound::start(bool loop)
{
    loopStarted = loop;
    audioId = audio() ? audio()->play(fileName, loop, volume) : host::Audio::invalidId;
}

bool KSound::isPlaying() const
{
    return audio() && audio()->state(audioId) == host::Audio::State::playing;
}

void KSound::setVolume(long percent)
{
    // Kept as well as applied, so that the next start() uses it even if nothing plays now.
    volume = volumeToGain(percent);
    if (audio())
        audio()->setVolume(audioId, volume);
}

float KSound::volumeToGain(long percent)
{
    // 30 gives 0.3, 150 gives 1 and -5 gives 0. Without the cast, integer division would turn
    // everything below 100 into 0.
    return static_cast<float>(std::clamp(percent, 0L, 100L)) / 100;
}

bool KSound::loadStreamFromPtr(const char*, unsigned long)
{
    KTSL::assertionFailed();
    return false;
}

bool KSound::loadSampleFromPtr(const char*, unsigned long, long, int, bool, short)
{
    KTSL::assertionFailed();
    return false;
}

void KSound::initStream()
{
    KTSL::assertionFailed();
}

bool KSound::hasStreamLooped() const
{
    KTSL::assertionFailed();
    return false;
}

void KSound::setGlobalVolumes(int, int)
{
    KTSL::assertionFailed();
}

void KSound::suspend()
{
    KTSL::assertionFailed();
}

void KSound::resume()
{
    KTSL::assertionFailed();
}
