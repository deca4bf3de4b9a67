#include "host/Audio.h"

#include "host/Files.h"
#include "host/Log.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <unordered_map>

namespace host {

namespace {

constexpr int voiceCount = 32;

// A sound that is cut off in the middle of a wave clicks. The mixer changes its volume only once a
// buffer, so stopped sounds are faded sample by sample here.
constexpr int samplesOfFade = 882;         // of both sides together: 10 ms
constexpr int millisecondsUntilHalt = 100; // by then the mixer has asked for these samples

void fadeOut(int, void* buffer, int bytes, void* samplesLeft)
{
    int& left = *static_cast<int*>(samplesLeft);
    auto* const samples = static_cast<Sint16*>(buffer);
    for (std::size_t i = 0; i < std::size_t(bytes) / sizeof *samples; ++i) {
        samples[i] = Sint16(samples[i] * left / samplesOfFade);
        left = std::max(left - 1, 0);
    }
}

int mixerVolume(float volume)
{
    return int(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
}

struct ChunkDeleter {
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
};

struct SongDeleter {
    void operator()(Mix_Music* song) const { Mix_FreeMusic(song); }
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
    std::array<int, voiceCount> voices;           // the id that each channel played last
    std::array<double, voiceCount> secondsLeft{}; // of the silent sounds that don't loop; else 0
    std::array<int, voiceCount> samplesOfFadeLeft{};
    std::unordered_map<std::string, std::unique_ptr<Mix_Chunk, ChunkDeleter>> sounds;
    std::string songFile; // the song is read from it while it plays
    std::unique_ptr<Mix_Music, SongDeleter> song;
    int songId = invalidId;
    int lastId = 0;

    Mixer() { voices.fill(invalidId); }

    // Returns the channel that plays this id, or -1.
    int channelOf(int id) const
    {
        const auto found = std::find(voices.begin(), voices.end(), id);
        return id == invalidId || found == voices.end() ? -1 : int(found - voices.begin());
    }

    // Returns a channel that is free or, if there is none, one that fades out; else -1.
    int freeChannel() const
    {
        for (int channel = 0; channel < voiceCount; ++channel)
            if (!Mix_Playing(channel))
                return channel;
        const auto fading = std::find(voices.begin(), voices.end(), invalidId);
        return fading == voices.end() ? -1 : int(fading - voices.begin());
    }

    void fadeOut(int channel)
    {
        int& samplesLeft = samplesOfFadeLeft[std::size_t(channel)] = samplesOfFade;
        Mix_RegisterEffect(channel, host::fadeOut, nullptr, &samplesLeft);
        Mix_ExpireChannel(channel, millisecondsUntilHalt);
        voices[std::size_t(channel)] = invalidId;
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
    Mix_AllocateChannels(voiceCount);
}

// The game has saved by now. A sound server that no longer answers would hold its end for ever, so the
// alarm then ends it.
Audio::~Audio()
{
    if (!silent)
        ::alarm(secondsToAnswer);
    Mix_HaltChannel(-1);
    Mix_HaltMusic();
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

    Mix_HaltChannel(channel);
    Mix_UnregisterAllEffects(channel);        // a fade that came too late for the last sound
    Mix_Volume(channel, mixerVolume(volume)); // first, so that no sound begins too loud
    if (Mix_PlayChannel(channel, sound, loop || silent ? -1 : 0) != channel)
        return invalidId;
    mixer->secondsLeft[std::size_t(channel)] = silent && !loop ? length(path) : 0;
    return mixer->voices[std::size_t(channel)] = ++mixer->lastId;
}

int Audio::playSong(const std::string& path, bool loop, float volume)
{
    mixer->song.reset();
    mixer->songId = invalidId;
    mixer->songFile = files::read(path);
    mixer->song.reset(Mix_LoadMUS_RW(streamOf(mixer->songFile), 1));

    Mix_VolumeMusic(mixerVolume(volume));
    if (!mixer->song || Mix_PlayMusic(mixer->song.get(), loop ? -1 : 1) != 0) {
        log(LogPriority::warning, "audio", "missing or broken song: " + path);
        return invalidId;
    }
    return mixer->songId = ++mixer->lastId;
}

void Audio::stop(int id)
{
    const int channel = mixer->channelOf(id);
    if (channel >= 0 && silent)
        Mix_HaltChannel(channel);
    else if (channel >= 0)
        mixer->fadeOut(channel);
    else if (id != invalidId && id == mixer->songId)
        Mix_HaltMusic();
}

void Audio::setVolume(int id, float volume)
{
    if (const int channel = mixer->channelOf(id); channel >= 0)
        Mix_Volume(channel, mixerVolume(volume));
    else if (id != invalidId && id == mixer->songId)
        Mix_VolumeMusic(mixerVolume(volume));
}

Audio::State Audio::state(int id) const
{
    const auto stateFrom = [](bool isPlaying, bool isPaused) {
        return !isPlaying ? State::none : isPaused ? State::paused : State::playing;
    };
    if (const int channel = mixer->channelOf(id); channel >= 0)
        return stateFrom(Mix_Playing(channel), Mix_Paused(channel));
    if (id != invalidId && id == mixer->songId)
        return stateFrom(Mix_PlayingMusic(), Mix_PausedMusic());
    return State::none;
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
    for (int channel = 0; channel < voiceCount; ++channel) {
        double& left = mixer->secondsLeft[std::size_t(channel)];
        if (left > 0 && !Mix_Paused(channel) && (left -= seconds) <= 0)
            Mix_HaltChannel(channel);
    }
}

void Audio::pauseAll()
{
    Mix_Pause(-1);
    Mix_PauseMusic();
}

void Audio::resumeAll()
{
    Mix_Resume(-1);
    Mix_ResumeMusic();
}

}
