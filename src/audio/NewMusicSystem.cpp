/*
 * Plays one background song at a time and picks songs from the jukebox. Songs are indexes into the
 * table below, and currentSong is the state that the methods share: playing and stopping change
 * it, and the device volume is worked out from it. A random pick also goes through playSong, so
 * picking the song that is already on leaves it running.
 */
#include "audio/NewMusicSystem.h"

#include "core/files/Pathnames.h"
#include "core/math/Numbers.h"
#include "core/math/RandomNumbers.h"
#include "host/sound/Audio.h"
#include "platform/KMiscTools.h"
#include "profile/Options.h"

#include <algorithm>
#include <iterator>

namespace {

struct Song {
    const char* name; // in scripts
    const char* file;
    double volume;
};

// The position is the song number. The constants and the default jukebox in the header rely on it:
// 5 is "amerry" and 6 is "menu", so a new song belongs at the end.
constexpr Song songs[] = {
    {"redcat", "a.ogg", 0.9},   {"meditation", "b.ogg", 0.9}, {"muito", "g.ogg", 0.8},
    {"fourleaf", "j.ogg", 1.0}, {"outin", "h.ogg", 1.0},      {"amerry", "ending.ogg", 1.0},
    {"menu", "loop.ogg", 1.0},
};

const Song* find(int song)
{
    return song >= 0 && song < std::ssize(songs) ? &songs[song] : nullptr;
}

}

NewMusicSystem::NewMusicSystem() : musicVolume(Options::instance().getMusicVolume()) {}

void NewMusicSystem::playSong(int song)
{
    if (song == currentSong)
        return;

    if (isPlaying())
        stop();
    const Song* next = find(song);
    if (!next)
        return;

    currentSong = song; // the volume depends on it
    const std::string path = BGUI::Pathnames::instance().getSound() + next->file;
    // After a failed start no song counts as current, so isPlaying stays truthful and the same
    // song can be tried again.
    if (KMiscTools::playBackgroundMusic(path, getSDKSoundVolume(), true) == host::Audio::invalidId)
        currentSong = noSong;
}

void NewMusicSystem::playRandomSong()
{
    int choice = noSong;
    // A single entry skips the filter below, which would reject it from the second pick on.
    if (jukebox.size() == 1) {
        choice = jukebox.front();
    } else {
        std::vector<int> candidates;
        // Duplicates survive the filter and keep their weight: with 0, 0, 3 and 4 in the jukebox
        // and 4 picked last, song 0 has two chances in three.
        std::ranges::copy_if(jukebox, std::back_inserter(candidates),
                             [this](int song) { return song != noSong && song != previousPick; });
        if (candidates.empty())
            return;
        choice = candidates[BGUI::randomInt(0, static_cast<int>(candidates.size()))];
    }

    // Kept apart from currentSong, which stop resets, so that a pick is not repeated after a pause
    // either.
    previousPick = choice;
    playSong(choice);
}

void NewMusicSystem::stop()
{
    KMiscTools::stopBackgroundMusic();
    currentSong = noSong;
}

int NewMusicSystem::getSongJukeNum(int song) const
{
    const auto found = std::ranges::find(jukebox, song);
    return song == noSong || found == jukebox.end() ? -1
                                                    : static_cast<int>(found - jukebox.begin());
}

void NewMusicSystem::setMusicVolume(double volume)
{
    musicVolume = volume;
    setSDKSoundVolume();
}

void NewMusicSystem::setMusicVolumeFromOptions()
{
    setMusicVolume(Options::instance().getMusicVolume());
}

void NewMusicSystem::setSDKSoundVolume() const
{
    KMiscTools::setBackgroundMusicVolume(getSDKSoundVolume());
}

int NewMusicSystem::getSDKSoundVolume() const
{
    const Song* song = find(currentSong);
    // At a music volume of 0.5, "muito" with its factor of 0.8 gives 40. Without a current song
    // the factor is 1.
    return BGUI::roundToInt(musicVolume * 100 * (song ? song->volume : 1));
}

std::string NewMusicSystem::songIntToString(int song)
{
    return find(song) ? find(song)->name : "none";
}

int NewMusicSystem::songStringToInt(const std::string& name)
{
    const auto found = std::ranges::find(songs, name, &Song::name);
    return found == std::end(songs) ? noSong : static_cast<int>(found - std::begin(songs));
}
