#include "host/Song.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <sndfile.h>

#include <algorithm>
#include <cstring>

namespace host {

namespace {

constexpr std::size_t framesAtOnce = 512;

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
    int rate = 0;
    Uint16 format = 0;
    int channels = 0;
    SF_INFO info{};
    decoder.reset(sf_open_virtual(&memory, SFM_READ, &info, this));
    if (!decoder || info.frames <= 0 || !Mix_QuerySpec(&rate, &format, &channels))
        return false;

    length = double(info.frames) / info.samplerate;
    decoded.resize(framesAtOnce * std::size_t(info.channels));
    converter.reset(SDL_NewAudioStream(AUDIO_F32SYS, Uint8(info.channels), info.samplerate, format,
                                       Uint8(channels), rate));
    return converter != nullptr;
}

void Song::read(void* samples, int bytes)
{
    while (SDL_AudioStreamAvailable(converter.get()) < bytes && decodeMore())
        continue;
    const int taken = std::max(SDL_AudioStreamGet(converter.get(), samples, bytes), 0);
    std::memset(static_cast<char*>(samples) + taken, 0, std::size_t(bytes - taken));
}

bool Song::decodeMore()
{
    const auto decode = [this] {
        return sf_readf_float(decoder.get(), decoded.data(), framesAtOnce);
    };
    sf_count_t frames = decode();
    if (frames == 0 && loop && sf_seek(decoder.get(), 0, SEEK_SET) == 0)
        frames = decode();

    const std::size_t bytes = std::size_t(frames) * decoded.size() / framesAtOnce * sizeof(float);
    return frames > 0 && SDL_AudioStreamPut(converter.get(), decoded.data(), int(bytes)) == 0;
}

}
