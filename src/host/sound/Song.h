#pragma once

#include <SDL_audio.h>
#include <sndfile.h>

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace host {

// Samples of the left and the right side in turn, at the one rate in which all sounds are mixed.
using Samples = std::vector<std::int16_t>;
constexpr int framesPerSecond = 44100; // of two samples each

// A sound file that is decoded bit by bit, as a song is while it plays.
class Song {
public:
    static std::unique_ptr<Song> open(std::string file, bool loop); // null if it can't be decoded

    std::size_t frames() const { return length; }
    void read(std::span<std::int16_t> samples); // the next ones; silence after the end
    Samples readAll();

private:
    struct Closer {
        void operator()(SNDFILE* decoder) const;
        void operator()(SDL_AudioStream* converter) const;
    };

    Song(std::string file, bool loop) : file(std::move(file)), loop(loop) {}
    bool open();
    std::size_t atOurRate(sf_count_t frames) const;
    bool decodeMore(); // false after the end

    const std::string file;
    const bool loop;
    std::size_t place = 0; // where the decoder reads next
    std::size_t length = 0;
    std::size_t channels = 0;
    int rate = 0;
    sf_count_t framesDecoded = 0;
    std::vector<float> piece; // what is decoded at once
    std::unique_ptr<SNDFILE, Closer> decoder;
    std::unique_ptr<SDL_AudioStream, Closer> converter; // to our own rate and format
};

}
