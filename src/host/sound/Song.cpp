/*
 * Turns a sound file held in memory into 16-bit stereo at 44100 frames a second, one piece at a
 * time. Bytes pass from the string through libsndfile's callbacks into a piece of floats, and from
 * there into an SDL audio stream, which converts and queues them. Both ways of reading take from
 * that queue after decodeMore has refilled it. The decoder, the converter and the piece are set up
 * while the song is opened, and a song for which that fails is never handed out.
 */
#include "host/sound/Song.h"

#include <SDL.h>

#include <algorithm>
#include <numeric>

namespace host {

namespace {

constexpr int shortestPiece = 5000; // in frames; SDL joins several that are much shorter
constexpr int mostChannels = 8;
constexpr int lowestRate = 4000,
              highestRate = 384'000; // stretching to any other takes too much memory

}

void Song::Closer::operator()(SNDFILE* decoder) const
{
    sf_close(decoder);
}

void Song::Closer::operator()(SDL_AudioStream* converter) const
{
    SDL_FreeAudioStream(converter);
}

std::unique_ptr<Song> Song::open(std::string file, bool loop)
{
    std::unique_ptr<Song> song(new Song(std::move(file), loop));
    // A conditional expression doesn't move a local variable by itself, and a unique_ptr can't be
    // copied, so the move is spelled out.
    return song->open() ? std::move(song) : nullptr;
}

bool Song::open()
{
    // The callbacks get this object as their data, so a song has to stay at its address for as
    // long as its decoder lives.
    SF_VIRTUAL_IO memory{
        .get_filelen = [](void* song) { return sf_count_t(static_cast<Song*>(song)->file.size()); },
        .seek =
            [](sf_count_t offset, int origin, void* data) {
                Song& song = *static_cast<Song*>(data);
                const auto size = sf_count_t(song.file.size());
                const sf_count_t from = origin == SEEK_SET   ? 0
                                        : origin == SEEK_CUR ? sf_count_t(song.place)
                                                             : size;
                // Kept between 0 and the size, because string::copy throws if it starts behind the
                // end. In a file of 1000 bytes, a seek to 50 behind the end stops at 1000, where a
                // read gives 0 bytes.
                song.place = std::size_t(std::clamp<sf_count_t>(from + offset, 0, size));
                return sf_count_t(song.place);
            },
        .read =
            [](void* bytes, sf_count_t count, void* data) {
                Song& song = *static_cast<Song*>(data);
                const std::size_t taken =
                    song.file.copy(static_cast<char*>(bytes), std::size_t(count), song.place);
                song.place += taken;
                return sf_count_t(taken);
            },
        .write = [](const void*, sf_count_t, void*) { return sf_count_t(0); },
        .tell = [](void* song) { return sf_count_t(static_cast<Song*>(song)->place); },
    };
    SF_INFO info{};
    decoder.reset(sf_open_virtual(&memory, SFM_READ, &info, this));
    const bool isSensible = info.frames > 0 && info.frames < SF_COUNT_MAX &&
                            info.channels <= mostChannels && info.samplerate >= lowestRate &&
                            info.samplerate <= highestRate;
    if (!decoder || !isSensible)
        return false;

    channels = std::size_t(info.channels);
    rate = info.samplerate;
    converter.reset(
        SDL_NewAudioStream(AUDIO_F32SYS, Uint8(channels), rate, AUDIO_S16SYS, 2, framesPerSecond));
    if (!converter)
        return false;

    // Where a piece doesn't make a whole number of frames at our rate, the converter drops the rest, and the
    // wave jumps. It always does so in the first piece, which is therefore silent and left out.
    const int step = rate / std::gcd(rate, framesPerSecond);
    // Rounded up to a multiple of step, the fewest source frames that make a whole number of ours.
    // At 48000 Hz the common divisor is 300 and step is 160, so a piece has (31 + 1) * 160 = 5120
    // frames, which become exactly 4704.
    const int pieceFrames = (shortestPiece / step + 1) * step;
    piece.resize(std::size_t(pieceFrames) * channels);
    SDL_AudioStreamPut(converter.get(), piece.data(), int(piece.size() * sizeof piece[0]));
    const bool hasSound = decodeMore(); // a file may end behind its headers
    Samples silence(2 * atOurRate(pieceFrames));
    // Takes the silent piece out again, so that the next read begins with the sound of the file.
    read(silence);
    length = atOurRate(info.frames);
    return hasSound;
}

std::size_t Song::atOurRate(sf_count_t frames) const
{
    // The product is made in double, as a large 64-bit count times 44100 could overflow. The
    // result is rounded down: 1000 frames at 48000 Hz are 918.75 and give 918.
    return std::size_t(double(frames) * framesPerSecond / rate);
}

void Song::read(std::span<std::int16_t> samples)
{
    const int bytes = int(samples.size_bytes());
    while (SDL_AudioStreamAvailable(converter.get()) < bytes && decodeMore())
        continue;
    // SDL returns -1 on failure, which counts here as nothing taken, so the whole span becomes
    // silence.
    const int taken = std::max(SDL_AudioStreamGet(converter.get(), samples.data(), bytes), 0);
    std::ranges::fill(samples.subspan(std::size_t(taken) / sizeof samples[0]), 0);
}

Samples Song::readAll()
{
    // Only for a song that doesn't loop, since decodeMore would otherwise find more each time and
    // this would not end.
    while (decodeMore())
        continue;
    Samples samples(2 * atOurRate(framesDecoded));
    read(samples);
    return samples;
}

// After the end, pieces are filled up with silence, which also brings out what the converter holds back.
bool Song::decodeMore()
{
    const auto wanted = sf_count_t(piece.size() / channels);
    sf_count_t frames = 0;
    const auto decode = [&] {
        const sf_count_t more =
            sf_readf_float(decoder.get(), &piece[std::size_t(frames) * channels], wanted - frames);
        frames += more;
        return more > 0;
    };
    decode();
    // A looping song goes on from its start within the same piece, so no gap is heard. A file of
    // 2000 frames fills a piece of 5120 with 2000 + 2000 + 1120. A failed seek or an empty read
    // ends the loop, so a file without sound can't hang it.
    while (loop && frames < wanted && sf_seek(decoder.get(), 0, SEEK_SET) == 0 && decode())
        continue;
    std::fill(piece.begin() + frames * sf_count_t(channels), piece.end(), 0.0f);
    framesDecoded += frames;

    const int bytes = int(piece.size() * sizeof piece[0]);
    // The piece is put in even if it is all silence, and only then is the end reported.
    return SDL_AudioStreamPut(converter.get(), piece.data(), bytes) == 0 && frames > 0;
}

}
