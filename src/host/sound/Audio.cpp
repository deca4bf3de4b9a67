#include "host/sound/Audio.h"

#include "host/Files.h"
#include "host/Log.h"
#include "host/sound/AudioDevice.h"
#include "host/sound/Song.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <mutex>
#include <optional>
#include <unordered_map>

namespace host {

namespace {

constexpr std::size_t soundCount = 32;
constexpr std::size_t songCount = 2; // one that plays, and the one before it, which fades out
constexpr Uint32 longestGap = 200;   // milliseconds between two mixes that are heard

// A wave whose loudness jumps clicks, so it changes from frame to frame.
struct Fader {
    static constexpr int full = framesPerSecond / 100; // frames from silence to here: 10 ms
    int level = full;
    int goal = full;

    int next() { return level += (level < goal) - (level > goal); }
};

int levelOf(float volume)
{
    return int(std::lround(std::clamp(volume, 0.0f, 1.0f) * Fader::full));
}

struct Voice {
    int id = Audio::invalidId;      // invalid as soon as it is stopped, though it still fades out
    const Samples* sound = nullptr; // null if it plays a song
    std::unique_ptr<Song> song;
    bool loop = false;
    std::size_t length = 0; // in frames; 0 after the end
    std::size_t place = 0;
    Fader fader;

    void move(std::size_t frames)
    {
        place += frames;
        if (loop && length > 0)
            place %= length;
        else if (place >= length)
            length = 0;
    }

    void endIfFadedOut()
    {
        if (id == Audio::invalidId && fader.level == 0)
            length = 0;
    }
};

}

struct Audio::Mixer {
    std::mutex mutex; // for what the device's thread uses: the members down to the device
    std::array<Voice, soundCount + songCount> voices;          // the songs are last
    Fader wholeMix;                                            // its goal is 0 during a pause
    std::atomic<Uint32> lastMix = SDL_GetTicks() - longestGap; // none yet
    std::vector<int> sums;
    Samples songPart;
    std::optional<AudioDevice> device;

    std::unordered_map<std::string, Samples> sounds;
    std::size_t lastSong = 0; // the one that began last
    int lastId = 0;

    // Returns null for an id that plays no more.
    Voice* find(int id)
    {
        const auto voice = std::ranges::find(voices, id, &Voice::id);
        return id == invalidId || voice == voices.end() || voice->length == 0 ? nullptr : &*voice;
    }

    Voice& songVoice() { return voices[soundCount + lastSong]; }

    // Returns a sound's voice that is free or, if there is none, one that fades out; else null.
    Voice* findFree()
    {
        const auto end = voices.begin() + soundCount;
        auto voice =
            std::find_if(voices.begin(), end, [](const Voice& v) { return v.length == 0; });
        if (voice == end)
            voice = std::ranges::find(voices.begin(), end, invalidId, &Voice::id);
        return voice == end ? nullptr : &*voice;
    }

    // Broken and missing files are remembered too, so that nobody reads them again in every frame.
    const Samples& sound(const std::string& path)
    {
        const auto [place, isNew] = sounds.try_emplace(path);
        if (isNew) {
            if (const auto file = Song::open(files::read(path), false))
                place->second = file->readAll();
            if (place->second.empty())
                log(LogPriority::warning, "audio", "missing or broken sound: " + path);
        }
        return place->second;
    }

    static void mixForDevice(void* mixer, Uint8* bytes, int count)
    {
        static_cast<Mixer*>(mixer)->mix(
            {reinterpret_cast<Sint16*>(bytes), std::size_t(count) / sizeof(Sint16)});
    }

    void mix(std::span<Sint16> samples)
    {
        const std::lock_guard lock(mutex);
        lastMix = SDL_GetTicks();
        sums.assign(samples.size(), 0);
        if (wholeMix.level > 0 || wholeMix.goal > 0)
            for (Voice& voice : voices)
                add(voice);
        for (std::size_t i = 0; i < samples.size(); ++i) {
            const int level = i % 2 == 0 ? wholeMix.next() : wholeMix.level;
            samples[i] = Sint16(std::clamp(sums[i], -32768, 32767) * level / Fader::full);
        }
    }

    void add(Voice& voice)
    {
        if (voice.song && voice.length > 0) {
            songPart.resize(sums.size());
            voice.song->read(songPart);
        }
        for (std::size_t i = 0; i < sums.size() && voice.length > 0; i += 2) {
            const Sint16* const frame =
                voice.song ? &songPart[i] : &(*voice.sound)[2 * voice.place];
            const int level = voice.fader.next();
            sums[i] += frame[0] * level / Fader::full;
            sums[i + 1] += frame[1] * level / Fader::full;
            voice.move(1);
        }
        voice.endIfFadedOut();
    }

    bool hasFadedOut()
    {
        const std::lock_guard lock(mutex);
        return wholeMix.level == 0;
    }

    // Lets time pass for what nobody hears. A song stands still, unless it comes to its end.
    void skip(std::size_t frames)
    {
        for (Voice& voice : voices) {
            voice.move(frames);
            voice.fader.level = voice.fader.goal;
            voice.endIfFadedOut();
        }
    }
};

Audio::Audio(bool silent) : mixer(std::make_unique<Mixer>())
{
    if (!silent)
        mixer->device.emplace(framesPerSecond, Mixer::mixForDevice, mixer.get());
}

Audio::~Audio()
{
    constexpr int mostMilliseconds = 300; // a busy computer asks for samples late

    if (!mixer->device)
        return;
    pauseAll();
    for (int i = 0; i < mostMilliseconds && !mixer->hasFadedOut(); ++i)
        SDL_Delay(1);
    mixer->device.reset();
}

bool Audio::preload(const std::string& path)
{
    return !mixer->sound(path).empty();
}

// Loops fade in, since they begin in the middle of a wave.
int Audio::play(const std::string& path, bool loop, float volume)
{
    const Samples& sound = mixer->sound(path);
    const std::lock_guard lock(mixer->mutex);
    Voice* const voice = mixer->findFree();
    if (sound.empty() || !voice)
        return invalidId;

    const int level = levelOf(volume);
    *voice = {.id = ++mixer->lastId,
              .sound = &sound,
              .loop = loop,
              .length = sound.size() / 2,
              .fader = {loop ? 0 : level, level}};
    return voice->id;
}

int Audio::playSong(const std::string& path, bool loop, float volume)
{
    stop(mixer->songVoice().id);
    std::unique_ptr<Song> song = Song::open(files::read(path), loop);
    if (!song) {
        log(LogPriority::warning, "audio", "missing or broken song: " + path);
        return invalidId;
    }

    const std::lock_guard lock(mixer->mutex);
    mixer->lastSong = (mixer->lastSong + 1) % songCount;
    const std::size_t length = song->frames();
    Voice& voice = mixer->songVoice();
    voice = {.id = ++mixer->lastId,
             .song = std::move(song),
             .loop = loop,
             .length = length,
             .fader = {0, levelOf(volume)}};
    return voice.id;
}

void Audio::stop(int id)
{
    const std::lock_guard lock(mixer->mutex);
    if (Voice* const voice = mixer->find(id)) {
        voice->id = invalidId;
        voice->fader.goal = 0;
    }
}

void Audio::setVolume(int id, float volume)
{
    const std::lock_guard lock(mixer->mutex);
    if (Voice* const voice = mixer->find(id))
        voice->fader.goal = levelOf(volume);
}

Audio::State Audio::state(int id) const
{
    const std::lock_guard lock(mixer->mutex);
    if (!mixer->find(id))
        return State::none;
    return mixer->wholeMix.goal == 0 ? State::paused : State::playing;
}

double Audio::length(const std::string& path)
{
    return double(mixer->sound(path).size()) / 2 / framesPerSecond;
}

// While the device is suspended, or opens anew, it asks for nothing.
void Audio::advance(double seconds)
{
    if (mixer->device)
        mixer->device->update(mixer->lastMix);
    const std::lock_guard lock(mixer->mutex);
    const bool isHeard = mixer->device && SDL_GetTicks() - mixer->lastMix < longestGap;
    if (!isHeard && mixer->wholeMix.goal > 0)
        mixer->skip(std::size_t(std::lround(seconds * framesPerSecond)));
}

void Audio::pauseAll()
{
    const std::lock_guard lock(mixer->mutex);
    mixer->wholeMix.goal = 0;
}

void Audio::resumeAll()
{
    const std::lock_guard lock(mixer->mutex);
    mixer->wholeMix.goal = Fader::full;
}

}
