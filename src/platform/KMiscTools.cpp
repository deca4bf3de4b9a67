/*
 * Provides the game's clock, paths and music, mostly by passing calls on to the host. One step per
 * frame advances both the millisecond count and the host's audio. The functions for background
 * music share a single song id: playing replaces it and stopping invalidates it. Whatever needs
 * the engine first checks that one exists.
 */
#include "platform/KMiscTools.h"

#include "host/Device.h"
#include "host/Engine.h"
#include "host/Files.h"
#include "platform/KSound.h"
#include "platform/KTSL.h"
#include "platform/files/KResource.h"
#include "platform/text/KTrueText.h"

#include <algorithm>
#include <ctime>

namespace {

int backgroundMusic = host::Audio::invalidId;

}

void KMiscTools::cleanup()
{
    KTrueText::cleanup();
    KResource::cleanup();
}

void KMiscTools::incrementMillisecondsBySeconds(float seconds)
{
    // Written as a negation so that NaN is refused along with zero and negative deltas; NaN would
    // make the cast below undefined.
    if (!(seconds > 0))
        return;
    // Rounds to the nearest millisecond: 0.0164 s adds 16, 0.0167 s adds 17, and anything under
    // half a millisecond adds nothing. The remainder isn't carried over, while the audio gets the
    // unrounded delta.
    millisecondsElapsed += static_cast<std::uint64_t>(seconds * 1000 + 0.5f);
    if (host::Engine* engine = host::Engine::current())
        engine->audio().advance(seconds);
}

std::uint64_t KMiscTools::getAbsoluteSeconds()
{
    return static_cast<std::uint64_t>(std::time(nullptr));
}

std::string KMiscTools::makeFilePath(const std::string& path)
{
    // Matches "assets/x" at 0 and "/assets/x" at 1; without the word, find returns npos, which is
    // far larger. This only logs, and the path is still returned.
    if (path.find("assets") <= 1)
        KTSL::logMessage("!!!!!\"assets\" at start of file path (doesnt work on Android) %s",
                         path.c_str());

    std::string platformPath = path;
    cleanPath(platformPath);
    return platformPath;
}

void KMiscTools::cleanPath(std::string& path)
{
    std::ranges::replace(path, '\\', '/');
}

const std::string& KMiscTools::getPreferencesFolder()
{
    return host::files::writableFolder();
}

bool KMiscTools::fileExists(const std::string& path)
{
    return host::files::exists(path);
}

bool KMiscTools::createDirectory(const std::string&)
{
    KTSL::assertionFailed();
    return false;
}

void KMiscTools::enumerateFolder(const std::string&, FolderCallback, void*)
{
    KTSL::assertionFailed();
}

int KMiscTools::playBackgroundMusic(const std::string& file, long volume, bool loop, bool)
{
    host::Engine* engine = host::Engine::current();
    backgroundMusic = engine ? engine->audio().playSong(file, loop, KSound::volumeToGain(volume))
                             : host::Audio::invalidId;
    return backgroundMusic;
}

void KMiscTools::setBackgroundMusicVolume(long volume)
{
    if (host::Engine* engine = host::Engine::current())
        engine->audio().setVolume(backgroundMusic, KSound::volumeToGain(volume));
}

void KMiscTools::stopBackgroundMusic()
{
    if (host::Engine* engine = host::Engine::current())
        engine->audio().stop(backgroundMusic);
    // Cleared even without an engine, so that a later volume change can't address the old song.
    backgroundMusic = host::Audio::invalidId;
}

void KMiscTools::launchURL(const std::string& url, bool)
{
    host::device::openUrl(url);
}
