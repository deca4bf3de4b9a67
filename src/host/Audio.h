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

    explicit Audio(bool silent = false); // silent: time passes, but nothing is heard
    ~Audio();

    bool preload(const std::string& path); // false when there is no such sound
    // Volume 0..1; returns invalidId on failure.
    int play(const std::string& path, bool loop, float volume);
    int playSong(const std::string& path, bool loop, float volume); // streamed, one at a time
    void stop(int id);
    void setVolume(int id, float volume);
    State state(int id) const;              // playing from the moment of the call
    double length(const std::string& path); // seconds; 0 when unknown

    void pauseAll();
    void resumeAll();

private:
    struct Mixer;
    std::unique_ptr<Mixer> mixer;
};

}
