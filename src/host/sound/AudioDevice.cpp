#include "host/sound/AudioDevice.h"

#include "host/Log.h"

#include <SDL.h>
#include <pulse/simple.h>

#include <algorithm>
#include <atomic>
#include <bit>
#include <chrono>
#include <thread>
#include <type_traits>
#include <utility>

namespace host {

namespace {

using namespace std::chrono_literals;

// With fewer, sound breaks up while the computer is busy. With more, a bite is heard too late.
constexpr Uint16 framesAtOnce = 1536;

constexpr auto patience = 1s;

// Milliseconds between two tries. They cost some work, perhaps in vain for ever if none has succeeded yet.
constexpr Uint32 shortPause = 1000;
constexpr Uint32 longPause = 3000;

constexpr Uint32 longestSilence = 3000; // milliseconds in which a working device asks for samples

// SDL can't close its sound and open it at once. On a busy computer a thread may begin late, so a mutex would not
// do: the one that closes a lost device could close the next one.
class Turn {
public:
    explicit Turn(int number)
    {
        for (int now = current; now != number; now = current)
            current.wait(now);
    }
    ~Turn()
    {
        ++current;
        current.notify_all();
    }
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

    static inline int next = 0;

private:
    static inline std::atomic<int> current = 0;
};

// SDL may wait for ever for a sound server that doesn't answer, or whose output is suspended. So it does
// that on another thread, which is left behind if it takes too long.
template <class Work>
auto runAside(Work work)
{
    std::packaged_task<std::invoke_result_t<Work>()> task(
        [work = std::move(work), number = Turn::next++] {
            const Turn turn(number);
            return work();
        });
    auto result = task.get_future();
    std::thread(std::move(task)).detach();
    return result;
}

// SDL crashes when it starts at a PulseAudio server that has no output. That server's library is loaded only
// when it is wanted, as SDL does.
bool isServerWithoutOutput()
{
    void* const library = SDL_LoadObject("libpulse-simple.so.0");
    if (!library)
        return false;
    const auto open = decltype(&pa_simple_new)(SDL_LoadFunction(library, "pa_simple_new"));
    const auto close = decltype(&pa_simple_free)(SDL_LoadFunction(library, "pa_simple_free"));

    constexpr pa_sample_spec format = {PA_SAMPLE_S16LE, 44'100, 2};
    int error = PA_OK;
    if (pa_simple* const stream = open(nullptr, "Morvimarine", PA_STREAM_PLAYBACK, nullptr, "trial",
                                       &format, nullptr, nullptr, &error))
        close(stream);
    SDL_UnloadObject(library);
    return error == PA_ERR_NOENTITY;
}

}

AudioDevice::AudioDevice(int rate, SDL_AudioCallback fill, void* data)
{
    format.freq = rate;
    format.format = AUDIO_S16SYS;
    format.channels = 2;
    format.samples = framesAtOnce;
    format.callback = fill;
    format.userdata = data;

    SDL_SetHint(SDL_HINT_APP_NAME, "Morvimarine"); // for the desktop's volume controls
    startOpening();
    if (opening.wait_for(patience) == std::future_status::ready)
        finishOpening();
    else
        log(LogPriority::warning, "audio", "no sound until the sound server answers");
}

AudioDevice::~AudioDevice()
{
    if (id)
        SDL_PauseAudioDevice(id, 1); // from now on it asks for nothing
    runAside(SDL_AudioQuit).wait_for(patience);
}

void AudioDevice::update(Uint32 lastAsked)
{
    if (opening.valid()) {
        if (opening.wait_for(0s) == std::future_status::ready)
            finishOpening();
        return;
    }

    if (id) {
        if (!isLost(lastAsked))
            return;
        log(LogPriority::warning, "audio", "the sound device is lost; waiting for another");
        SDL_PauseAudioDevice(std::exchange(id, 0), 1); // a lost one still asks for samples
        lastChange = SDL_GetTicks();                   // a server needs a moment to start anew
        // SDL stays connected to a server that has ended, and also crashes at one that loses its output.
        runAside(SDL_AudioQuit);
    }
    if (SDL_GetTicks() - lastChange >= (driver.empty() ? longPause : shortPause))
        startOpening();
}

// SDL doesn't notice the end of a PipeWire server.
bool AudioDevice::isLost(Uint32 lastAsked) const
{
    const Uint32 now = SDL_GetTicks();
    const bool isSilent = std::min(now - lastAsked, now - lastChange) > longestSilence;
    return SDL_GetAudioDeviceStatus(id) == SDL_AUDIO_STOPPED || (driver == "pipewire" && isSilent);
}

void AudioDevice::startOpening()
{
    opening = runAside([format = format, driver = driver, mustBeListed = mustBeListed] {
        return open(format, driver, mustBeListed);
    });
}

// ALSA writes many lines about a sound card that isn't there. So after the first failure, and after the loss of
// a card that was listed, it is opened only once it is listed.
void AudioDevice::finishOpening()
{
    const Opened opened = opening.get();
    lastChange = SDL_GetTicks();
    id = opened.id;
    if (id) {
        driver = opened.driver;
        mustBeListed = opened.isListed;
        SDL_PauseAudioDevice(id, 0);
    } else if (driver.empty() && !std::exchange(mustBeListed, true)) {
        log(LogPriority::warning, "audio", "no sound: " + opened.error);
    }
}

// The driver stays the same, since another one could take the sound card from a server that is about to start.
AudioDevice::Opened AudioDevice::open(SDL_AudioSpec format, const std::string& driver,
                                      bool mustBeListed)
{
    const char* const given = SDL_GetHint(SDL_HINT_AUDIODRIVER);
    const std::string wanted = driver.empty() && given ? given : driver;
    const bool triesPulseAudio = wanted.empty() || wanted.find("pulse") != std::string::npos;

    Opened opened;
    if (triesPulseAudio && isServerWithoutOutput()) {
        SDL_SetError("the sound server has no output");
    } else if (SDL_AudioInit(wanted.empty() ? nullptr : wanted.c_str()) == 0) {
        opened.driver = SDL_GetCurrentAudioDriver();
        // At any other size, SDL's dummy driver asks for more frames than it has room for.
        if (opened.driver == "dummy")
            format.samples = std::bit_ceil(format.samples);
        opened.isListed = SDL_GetNumAudioDevices(0) > 0;
        if (opened.isListed || !mustBeListed)
            opened.id =
                SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, SDL_AUDIO_ALLOW_SAMPLES_CHANGE);
    }
    if (!opened.id) {
        opened.error = SDL_GetError();
        SDL_AudioQuit();
    }
    SDL_TLSCleanup(); // frees the thread's error message
    return opened;
}

}
