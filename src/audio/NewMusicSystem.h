#pragma once

#include "core/Singleton.h"

#include <string>
#include <vector>

// The background music: one song at a time, in a loop, and a jukebox of the songs that suit a level.
// Songs go by number; scripts know them by name.
class NewMusicSystem : public BGUI::Singleton<NewMusicSystem> {
public:
    static constexpr int noSong = -1;
    static constexpr int endingSong = 5;
    static constexpr int menuSong = 6;

    void playSong(int song); // does not restart the current song; an unknown song stops the music
    void playRandomSong();   // from the jukebox; repeats the last pick only if that is all it holds
    void stop();
    bool isPlaying() const { return currentSong != noSong; }
    void update(double step) {}

    void jukeClearAllowedSongs() { jukebox.clear(); }
    // A song added twice is twice as likely.
    void jukeAddAllowedSong(int song) { jukebox.push_back(song); }
    int getSongJukeNum(int song) const; // its first place in the jukebox, or -1

    void setMusicVolume(double volume); // 0 to 1
    void setMusicVolumeFromOptions();
    void setSDKSoundVolume() const;
    int getSDKSoundVolume() const; // percent, with the song's own factor

    static std::string songIntToString(int song); // "none" without a song
    static int songStringToInt(const std::string& name);

private:
    friend class BGUI::Singleton<NewMusicSystem>;
    NewMusicSystem();
    ~NewMusicSystem() = default;

    int currentSong = noSong;
    int previousPick = noSong;
    std::vector<int> jukebox = {0, 1, 2, 3, 4, 5};
    double musicVolume = 1;
};
