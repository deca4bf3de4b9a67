/*
 * Finds the file of one sound, loads it once and turns volumes into the device's percents. The
 * player's setting is read from SoundEffectSystem each time a volume is set, so a change takes
 * hold at the next call.
 */
#include "audio/SoundFile.h"

#include "audio/SoundEffectSystem.h"
#include "core/SoundPlacement.h"
#include "core/files/FileNames.h"
#include "core/files/Pathnames.h"

#include <algorithm>
#include <utility>

SoundFile::SoundFile(std::string name, float fileVolume)
    : name(std::move(name)),
      fileVolume(fileVolume)
{}

std::string SoundFile::findPath(const std::string& name)
{
    const std::string path = BGUI::Pathnames::instance().getSound() + name;
    // Names come without an extension. If both files exist, the .wav is used.
    for (const char* extension : {".wav", ".ogg"})
        if (BGUI::fileExists(path + extension))
            return path + extension;
    return {};
}

void SoundFile::load(bool looping)
{
    if (loaded)
        return;

    const std::string path = findPath(name);
    // A missing file is replaced by silence, so the sound still counts as loaded and the search is
    // not repeated.
    if (path.empty())
        sound.loadSample(BGUI::Pathnames::instance().getSound() + "silence.wav", 100, false, 1);
    else
        sound.loadSample(path, 100, looping, 1);
    loaded = true;
}

void SoundFile::setVolume(float newVolume)
{
    volume = BGUI::normalizeVolume(newVolume);
    const double globalVolume = SoundEffectSystem::instance().getGlobalEffectVolume();
    sound.setVolume(getDeviceVolume(volume, fileVolume, globalVolume));
}

// The device takes whole percents. Keep the order and types of the factors, since they decide the
// rounding.
long SoundFile::getDeviceVolume(float volume, float fileVolume, double globalVolume)
{
    const double own = volume * fileVolume;
    const double percent = globalVolume * own * 100.0;
    // The cast cuts off the fraction: 0.25 for the volume, 0.5 for the file and 0.5 for the
    // setting make 6.25, so 6. Results above 100 are capped, and negative ones become 0.
    return percent > 0 ? static_cast<long>(std::min(percent, 100.0)) : 0;
}
