#pragma once

#include <SDL_audio.h>
#include <sndfile.h>

#include <memory>
#include <string>
#include <vector>

namespace host {

// A song that is decoded while it plays. The mixer reads it on a thread of its own, so a song must not be
// destroyed before its channel has stopped.
class Song {
public:
    // Returns null if the file can't be decoded. The mixer must be open, because the song takes on its rate.
    static std::unique_ptr<Song> open(std::string file, bool loop);

    double seconds() const { return length; }
    void read(void* samples, int bytes); // the next ones; silence after the end

private:
    struct Closer {
        void operator()(SNDFILE* decoder) const;
        void operator()(SDL_AudioStream* converter) const;
    };

    Song(std::string file, bool loop) : file(std::move(file)), loop(loop) {}
    bool open();
    bool decodeMore();

    const std::string file;
    const bool loop;
    std::size_t place = 0; // where the decoder reads next
    double length = 0;
    std::vector<float> decoded; // what the decoder gives at once
    std::unique_ptr<SNDFILE, Closer> decoder;
    std::unique_ptr<SDL_AudioStream, Closer> converter; // to the mixer's rate and format
};

}
