/*
 * Decodes a song from a file held in memory, block by block, and converts it to 16-bit stereo at
 * the output rate. Samples are pulled: read asks the SDL stream for what it has, and decodeMore
 * refills that stream through libsndfile until there is enough or the song ends. The decoder reads
 * the bytes through callbacks that share the position in place.
 */
#include "host/Song.h"

#include <SDL.h>

#include <algorithm>

namespace host {

namespace {

constexpr std::size_t framesAtOnce = 512;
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
    // The decoder keeps a pointer to the song for its callbacks, so the song is on the heap from
    // the start and doesn't move.
    std::unique_ptr<Song> song(new Song(std::move(file), loop));
    return song->open() ? std::move(song) : nullptr;
}

bool Song::open()
{
    SF_VIRTUAL_IO memory{
        .get_filelen = [](void* song) { return sf_count_t(static_cast<Song*>(song)->file.size()); },
        .seek =
            [](sf_count_t offset, int origin, void* data) {
                Song& song = *static_cast<Song*>(data);
                const auto size = sf_count_t(song.file.size());
                const sf_count_t from = origin == SEEK_SET   ? 0
                                        : origin == SEEK_CUR ? sf_count_t(song.place)
                                                             : size;
                // Keeping the position within the file matters to the read callback: string::copy
                // throws if it starts beyond the end, and at the end it copies 0 bytes.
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

    // Counted in frames of the output rate: 22,050 frames at 44,100 a second give half of
    // framesPerSecond.
    length = std::size_t(double(info.frames) / info.samplerate * framesPerSecond);
    decoded.resize(framesAtOnce * std::size_t(info.channels));
    converter.reset(SDL_NewAudioStream(AUDIO_F32SYS, Uint8(info.channels), info.samplerate,
                                       AUDIO_S16SYS, 2, framesPerSecond));
    return converter && decodeMore(); // a file may end behind its headers
}

void Song::read(std::span<std::int16_t> samples)
{
    const int bytes = int(samples.size_bytes());
    while (SDL_AudioStreamAvailable(converter.get()) < bytes && decodeMore())
        continue;
    const int taken = std::max(SDL_AudioStreamGet(converter.get(), samples.data(), bytes), 0);
    // Fills up with silence. If 1,000 of 4,096 bytes came, the samples from number 500 on are
    // zero.
    std::ranges::fill(samples.subspan(std::size_t(taken) / sizeof samples[0]), 0);
}

Samples Song::readAll()
{
    // For songs without loop: a looping one starts over at its end, so this wouldn't finish.
    while (decodeMore())
        continue;
    // The converter holds back some samples until more input comes; flushing releases them before
    // they are counted.
    SDL_AudioStreamFlush(converter.get());
    Samples samples(std::size_t(SDL_AudioStreamAvailable(converter.get())) / sizeof samples[0]);
    read(samples);
    return samples;
}

bool Song::decodeMore()
{
    const auto decode = [this] {
        return sf_readf_float(decoder.get(), decoded.data(), framesAtOnce);
    };
    sf_count_t frames = decode();
    if (frames == 0 && loop && sf_seek(decoder.get(), 0, SEEK_SET) == 0)
        frames = decode();

    // The buffer's size divided by framesAtOnce is the number of channels: 100 stereo frames give
    // 100 * 1024 / 512 * 4 = 800 bytes.
    const std::size_t bytes = std::size_t(frames) * decoded.size() / framesAtOnce * sizeof(float);
    return frames > 0 && SDL_AudioStreamPut(converter.get(), decoded.data(), int(bytes)) == 0;
}

}
