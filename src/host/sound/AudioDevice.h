#pragma once

#include <SDL_audio.h>

#include <future>
#include <string>

namespace host {

// The sound card, or the server in front of it, which asks for samples on a thread of its own. One that is
// lost, as when the server starts anew, is opened again. One that is missing is waited for.
class AudioDevice {
public:
    AudioDevice(int rate, SDL_AudioCallback fill, void* data); // 16 bits and two sides
    ~AudioDevice();

    AudioDevice(const AudioDevice&) = delete;
    AudioDevice& operator=(const AudioDevice&) = delete;

    // Once a frame, with the time at which it last asked for samples, in SDL's milliseconds.
    void update(Uint32 lastAsked);

private:
    struct Opened {
        SDL_AudioDeviceID id = 0; // 0 if that failed
        std::string driver;
        bool isListed = false;
        std::string error;
    };
    void startOpening();
    void finishOpening();
    static Opened open(SDL_AudioSpec format, const std::string& driver, bool mustBeListed);
    bool isLost(Uint32 lastAsked) const;

    SDL_AudioSpec format{};
    std::future<Opened> opening;
    SDL_AudioDeviceID id = 0;
    std::string driver;    // that worked once
    Uint32 lastChange = 0; // when it was last opened, missing or lost, in SDL's milliseconds
    bool mustBeListed = false;
};

}
