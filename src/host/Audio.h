#pragma once

#include <memory>
#include <string>

namespace host {

// Plays sound files (WAV, OGG), each instance under an id of its own. A stale or invalid id is
// harmless. Room for 32 sounds at once beside one song.
class Audio {
public:
    static constexpr int invalidId = -1;
    enum class State { none, playing, paused };

    explicit Audio(bool silent = false); // silent: time passes, but nothing is heard
    ~Audio();

    bool preload(const std::string& path);                      // false when there is no such sound
    int play(const std::string& path, bool loop, float volume); // 0..1; invalidId when it can't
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
