#include "host/AudioDevice.h"

#include "host/Log.h"

#include <SDL.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <csignal>
#include <mutex>
#include <thread>
#include <type_traits>
#include <utility>

namespace host {

namespace {

using namespace std::chrono_literals;

// With fewer, sound breaks up while the computer is busy. With more, a bite is heard too late.
constexpr Uint16 framesAtOnce = 1536;

constexpr auto patience = 1s;
constexpr Uint32 millisecondsBetweenTries = 1000;

std::mutex turn; // SDL can't close its sound and open it at once

// SDL may wait for ever for a sound server that doesn't answer, or whose output is suspended. So it does
// that on another thread, which is left behind if it takes too long.
template <class Work>
auto runAside(Work work)
{
    std::packaged_task<std::invoke_result_t<Work>()> task([work = std::move(work)] {
        const std::lock_guard lock(turn);
        return work();
    });
    auto result = task.get_future();
    std::thread(std::move(task)).detach();
    return result;
}

// SDL crashes when it starts at a sound server that has no output. Another process finds that out, which
// ends with this one at the latest. It must come before the first start, since the server's library fails
// in a process that was forked after using it.
bool wouldCrash()
{
    const pid_t trial = ::fork();
    if (trial == 0) {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        std::signal(SIGSEGV, [](int) { ::_exit(1); });
        SDL_AudioInit(nullptr);
        ::_exit(0);
    }
    int status = 0;
    while (trial > 0 && ::waitpid(trial, &status, 0) < 0 && errno == EINTR)
        continue;
    return status != 0;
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

    startOpening();
    if (opening.wait_for(patience) == std::future_status::ready)
        finishOpening();
    else
        log(LogPriority::warning, "audio", "no sound until the sound server answers");
}

AudioDevice::~AudioDevice()
{
    if (!id)
        return;
    SDL_PauseAudioDevice(id, 1); // from now on it asks for nothing
    runAside(SDL_AudioQuit).wait_for(patience);
}

void AudioDevice::update()
{
    if (opening.valid()) {
        if (opening.wait_for(0s) == std::future_status::ready)
            finishOpening();
        return;
    }

    const bool worked = !driver.empty();
    if (!worked || SDL_GetAudioDeviceStatus(id) != SDL_AUDIO_STOPPED)
        return;
    if (id) {
        log(LogPriority::warning, "audio", "the sound device is lost; waiting for another");
        SDL_PauseAudioDevice(std::exchange(id, 0), 1); // a lost one still asks for samples
        lastTry = SDL_GetTicks(); // SDL needs a moment to notice that the output is gone
    }

    // SDL crashes when it starts anew at a server that has no output left.
    const bool hasNoOutput = SDL_GetNumAudioDevices(0) == 0;
    if (!hasNoOutput && SDL_GetTicks() - lastTry >= millisecondsBetweenTries)
        startOpening();
}

void AudioDevice::startOpening()
{
    lastTry = SDL_GetTicks();
    opening = runAside([format = format, driver = driver] { return open(format, driver); });
}

void AudioDevice::finishOpening()
{
    const Opened opened = opening.get();
    id = opened.id;
    if (id) {
        driver = opened.driver;
        SDL_PauseAudioDevice(id, 0);
    } else if (driver.empty()) {
        log(LogPriority::warning, "audio", "no sound: " + opened.error);
    }
}

// SDL stays connected to a server that has ended, so its sound starts anew too. The driver stays the same,
// since another one could take the sound card from a server that is about to start.
AudioDevice::Opened AudioDevice::open(const SDL_AudioSpec& format, const std::string& driver)
{
    Opened opened;
    if (driver.empty() && wouldCrash()) {
        opened.error = "the sound server has no output";
        return opened;
    }
    if (SDL_AudioInit(driver.empty() ? nullptr : driver.c_str()) == 0) {
        opened.id =
            SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, SDL_AUDIO_ALLOW_SAMPLES_CHANGE);
        opened.driver = SDL_GetCurrentAudioDriver();
    }
    if (!opened.id) {
        opened.error = SDL_GetError();
        SDL_AudioQuit();
    }
    SDL_TLSCleanup(); // frees the thread's error message
    return opened;
}

}
