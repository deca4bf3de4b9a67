#pragma once

#include <memory>
#include <string>

namespace host {

// Plays sound files (WAV, OGG). Each playing instance has an id; a stale or invalid id is harmless.
// Up to 32 sounds and one song play at once.
class Audio {
public:
    static constexpr int invalidId = -1;
    enum class State { none, playing, paused };

    // Silent audio is not heard, and its sounds end by `advance` instead of the real clock. A run
    // at any speed then needs as many voices as one in real time.
    explicit Audio(bool silent = false);
    ~Audio();

    bool preload(const std::string& path); // false when there is no such sound
    // Volume 0..1; returns invalidId on failure.
    int play(const std::string& path, bool loop, float volume);
    int playSong(const std::string& path, bool loop, float volume); // ends the song before it
    void stop(int id); // ends it at once; what is heard fades out over 10 ms
    void setVolume(int id, float volume);
    State state(int id) const;              // playing from the moment of the call
    double length(const std::string& path); // seconds; 0 when unknown

    void
    advance(double seconds); // once a frame, by the game's clock, which sounds follow while unheard
    void pauseAll();
    void resumeAll();

private:
    struct Mixer;
    std::unique_ptr<Mixer> mixer;
};

}
