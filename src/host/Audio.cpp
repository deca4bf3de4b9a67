#include "host/Audio.h"

#include "host/Files.h"
#include "host/Log.h"
#include "host/Song.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <unordered_map>

namespace host {

namespace {

constexpr int soundCount = 32;
constexpr int songCount = 2; // one that plays, and the one before it, which fades out
constexpr int channelCount = soundCount + songCount;
constexpr int millisecondsOfFade = 100; // by then the mixer has asked for its samples

// A wave whose loudness jumps clicks. The mixer changes volumes only once a buffer, so they are changed
// sample by sample here.
struct Fader {
    static constexpr int full = 882; // samples of both sides together from silence to here: 10 ms
    std::atomic<int> level = full;
    std::atomic<int> goal = full;
};

void fade(int, void* buffer, int bytes, void* data)
{
    Fader& fader = *static_cast<Fader*>(data);
    const int goal = fader.goal;
    int level = fader.level;
    if (level == Fader::full && goal == Fader::full)
        return;

    auto* const samples = static_cast<Sint16*>(buffer);
    for (std::size_t i = 0; i < std::size_t(bytes) / sizeof *samples; ++i) {
        samples[i] = Sint16(samples[i] * level / Fader::full);
        level += (level < goal) - (level > goal);
    }
    fader.level = level;
}

void readSong(int, void* buffer, int bytes, void* song)
{
    static_cast<Song*>(song)->read(buffer, bytes);
}

int levelOf(float volume)
{
    return int(std::lround(std::clamp(volume, 0.0f, 1.0f) * Fader::full));
}

struct ChunkDeleter {
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
};

SDL_RWops* streamOf(const std::string& bytes)
{
    return SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
}

// The decoder trusts a WAV file: it allocates whatever length a chunk claims, and stretches the
// samples by whatever rate the format claims. Other kinds of file are not looked at.
bool isSafeToDecode(std::string_view file)
{
    constexpr std::size_t firstChunk = 12, chunkHeader = 8, rateInFormat = 4;
    constexpr std::uint32_t lowestRate = 4000, highestRate = 384'000;

    const auto numberAt = [&](std::size_t place) {
        std::uint32_t number = 0;
        file.substr(std::min(place, file.size()))
            .copy(reinterpret_cast<char*>(&number), sizeof number);
        return SDL_SwapLE32(number);
    };
    if (!file.starts_with("RIFF"))
        return !file.starts_with("WAVE"); // the decoder also takes one without its header

    for (std::size_t place = firstChunk; place + chunkHeader <= file.size();) {
        const std::size_t content = place + chunkHeader;
        const std::size_t length = numberAt(place + 4);
        const std::uint32_t rate = numberAt(content + rateInFormat);
        if (length > file.size() - content ||
            (file.substr(place, 4) == "fmt " && (rate < lowestRate || rate > highestRate)))
            return false;
        place = content + length + length % 2;
    }
    return true;
}

bool openDevice(const char* driver)
{
    if (driver)
        SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, driver, SDL_HINT_OVERRIDE);
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 512) == 0)
        return true;
    SDL_QuitSubSystem(SDL_INIT_AUDIO); // the next try may choose another driver
    return false;
}

constexpr unsigned secondsToAnswer = 5; // a sound server may have to be started first

// A sound server may accept the connection and never answer, and the libraries then wait for ever. So
// another process tries it first, and an alarm ends that.
bool canOpenDevice()
{
    const pid_t trial = ::fork();
    if (trial == 0) {
        ::alarm(secondsToAnswer);
        ::_exit(openDevice(nullptr) ? 0 : 1);
    }
    int status = 0;
    while (trial > 0 && ::waitpid(trial, &status, 0) < 0 && errno == EINTR)
        continue;
    if (WIFSIGNALED(status))
        log(LogPriority::warning, "audio", "no sound, because the sound server doesn't answer");
    return status == 0;
}

}

struct Audio::Mixer {
    std::array<int, channelCount> voices;           // the id that each channel played last
    std::array<double, channelCount> secondsLeft{}; // of the silent ones that don't loop; else 0
    std::array<Fader, channelCount> faders;
    Fader wholeMix;
    std::unordered_map<std::string, std::unique_ptr<Mix_Chunk, ChunkDeleter>> sounds;
    std::array<std::unique_ptr<Song>, songCount> songs; // in the last channels
    int lastSong = 0;                                   // the one that began last
    std::array<Uint8, 4096> silence{}; // repeated in a song's channel, to be filled
    std::unique_ptr<Mix_Chunk, ChunkDeleter> silentChunk;
    int lastId = 0;

    Mixer() { voices.fill(invalidId); }

    // Returns the channel that plays this id, or -1.
    int channelOf(int id) const
    {
        const auto found = std::find(voices.begin(), voices.end(), id);
        return id == invalidId || found == voices.end() ? -1 : int(found - voices.begin());
    }

    // Returns a sound's channel that is free or, if there is none, one that fades out; else -1.
    int freeChannel() const
    {
        for (int channel = 0; channel < soundCount; ++channel)
            if (!Mix_Playing(channel))
                return channel;
        const auto end = voices.begin() + soundCount;
        const auto fading = std::find(voices.begin(), end, invalidId);
        return fading == end ? -1 : int(fading - voices.begin());
    }

    // Ends what the channel plays, and makes it forget its effects.
    void clear(int channel)
    {
        Mix_HaltChannel(channel);
        Mix_UnregisterAllEffects(channel);
    }

    // The loudness begins at the level and goes to the goal. Returns the new id.
    int start(int channel, Mix_Chunk* sound, bool loop, int level, int goal)
    {
        Fader& fader = faders[std::size_t(channel)];
        fader.level = level;
        fader.goal = goal;
        Mix_RegisterEffect(channel, fade, nullptr, &fader);
        if (Mix_PlayChannel(channel, sound, loop ? -1 : 0) != channel)
            return invalidId;
        return voices[std::size_t(channel)] = ++lastId;
    }

    void fadeOut(int channel)
    {
        faders[std::size_t(channel)].goal = 0;
        Mix_ExpireChannel(channel, millisecondsOfFade);
        voices[std::size_t(channel)] = invalidId;
    }

    // Waits until nothing is heard any more, which takes about a frame.
    void fadeOutAll()
    {
        wholeMix.goal = 0;
        for (int i = 0; i < millisecondsOfFade && wholeMix.level > 0; ++i)
            SDL_Delay(1);
    }

    // Broken and missing files are remembered too, so that nobody reads them again in every frame.
    Mix_Chunk* sound(const std::string& path)
    {
        const auto [place, isNew] = sounds.try_emplace(path);
        if (isNew) {
            const std::string file = files::read(path);
            if (isSafeToDecode(file))
                place->second.reset(Mix_LoadWAV_RW(streamOf(file), 1));
            if (!place->second)
                log(LogPriority::warning, "audio", "missing or broken sound: " + path);
        }
        return place->second.get();
    }
};

// Without a sound card the dummy driver is used, because the game waits for some sounds to end.
Audio::Audio(bool silent) : silent(silent), mixer(std::make_unique<Mixer>())
{
    if ((silent || !canOpenDevice() || !openDevice(nullptr)) && !openDevice("dummy"))
        log(LogPriority::error, "audio", std::string("no sound: ") + SDL_GetError());
    Mix_AllocateChannels(channelCount);
    Mix_RegisterEffect(MIX_CHANNEL_POST, fade, nullptr, &mixer->wholeMix);
    mixer->silentChunk.reset(
        Mix_QuickLoad_RAW(mixer->silence.data(), Uint32(mixer->silence.size())));
}

// The game has saved by now. A sound server that no longer answers would hold its end for ever, so the
// alarm then ends it.
Audio::~Audio()
{
    if (!silent) {
        ::alarm(secondsToAnswer);
        mixer->fadeOutAll();
    }
    Mix_HaltChannel(-1);
    Mix_UnregisterAllEffects(MIX_CHANNEL_POST);
    mixer.reset();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    ::alarm(0);
}

bool Audio::preload(const std::string& path)
{
    return mixer->sound(path) != nullptr;
}

int Audio::play(const std::string& path, bool loop, float volume)
{
    Mix_Chunk* const sound = mixer->sound(path);
    const int channel = mixer->freeChannel();
    if (!sound || channel < 0)
        return invalidId;

    mixer->clear(channel);
    mixer->secondsLeft[std::size_t(channel)] = silent && !loop ? length(path) : 0;
    return mixer->start(channel, sound, loop || silent, levelOf(volume), levelOf(volume));
}

int Audio::playSong(const std::string& path, bool loop, float volume)
{
    stop(mixer->voices[std::size_t(soundCount + mixer->lastSong)]);
    std::string file = files::read(path);
    std::unique_ptr<Song> song = isSafeToDecode(file) ? Song::open(std::move(file), loop) : nullptr;
    if (!song) {
        log(LogPriority::warning, "audio", "missing or broken song: " + path);
        return invalidId;
    }

    mixer->lastSong = (mixer->lastSong + 1) % songCount;
    const int channel = soundCount + mixer->lastSong;
    mixer->clear(channel);
    Mix_RegisterEffect(channel, readSong, nullptr, song.get());
    mixer->secondsLeft[std::size_t(channel)] = silent && !loop ? song->seconds() : 0;
    const int id = mixer->start(channel, mixer->silentChunk.get(), true, 0, levelOf(volume));
    if (!loop && !silent)
        Mix_ExpireChannel(channel, int(song->seconds() * 1000));
    mixer->songs[std::size_t(mixer->lastSong)] = std::move(song);
    return id;
}

void Audio::stop(int id)
{
    const int channel = mixer->channelOf(id);
    if (channel >= 0 && silent)
        Mix_HaltChannel(channel);
    else if (channel >= 0)
        mixer->fadeOut(channel);
}

void Audio::setVolume(int id, float volume)
{
    if (const int channel = mixer->channelOf(id); channel >= 0)
        mixer->faders[std::size_t(channel)].goal = levelOf(volume);
}

Audio::State Audio::state(int id) const
{
    const int channel = mixer->channelOf(id);
    if (channel < 0 || !Mix_Playing(channel))
        return State::none;
    return Mix_Paused(channel) ? State::paused : State::playing;
}

double Audio::length(const std::string& path)
{
    int frequency = 0;
    Uint16 format = 0;
    int channels = 0;
    const Mix_Chunk* const sound = mixer->sound(path);
    if (!sound || !Mix_QuerySpec(&frequency, &format, &channels))
        return 0;
    return double(sound->alen) / (frequency * channels * (SDL_AUDIO_BITSIZE(format) / 8));
}

// The mixer repeats a silent sound until it is halted here.
void Audio::advance(double seconds)
{
    for (int channel = 0; channel < channelCount; ++channel) {
        double& left = mixer->secondsLeft[std::size_t(channel)];
        if (left > 0 && !Mix_Paused(channel) && (left -= seconds) <= 0)
            Mix_HaltChannel(channel);
    }
}

void Audio::pauseAll()
{
    if (!silent)
        mixer->fadeOutAll();
    Mix_Pause(-1);
}

void Audio::resumeAll()
{
    Mix_Resume(-1);
    mixer->wholeMix.goal = Fader::full;
}

}
