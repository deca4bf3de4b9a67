#pragma once

#include "host/Files.h"
#include "host/sound/Audio.h"
#include "support/SoundFolder.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>
#include <vector>

namespace support {

// A sound card that writes all it plays to a file.
class Recorder {
public:
    explicit Recorder(const std::string& file) : file(file)
    {
        SDL_ResetHint(SDL_HINT_AUDIODRIVER);
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    }
    ~Recorder() { setenv("SDL_AUDIODRIVER", driverBefore.c_str(), 1); }

    void listen() const // for a tenth of a second or, on a busy machine, until that much was played
    {
        const auto target = std::filesystem::file_size(file) + 16'384;
        for (int i = 0; i < 10'000 && std::filesystem::file_size(file) < target; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    std::vector<std::int16_t> played() const
    {
        std::vector<std::int16_t> samples(std::filesystem::file_size(file) / 2);
        std::ifstream(file, std::ios::binary)
            .read(reinterpret_cast<char*>(samples.data()), std::streamsize(2 * samples.size()));
        return samples;
    }

    // The largest step from one sample to the next since this was last asked. A cut shows as one. Before the
    // first sample there was silence.
    int largestJump()
    {
        const std::vector<std::int16_t> samples = played();
        int largest = 0;
        for (; heard < samples.size(); ++heard) {
            largest = std::max(largest, std::abs(samples[heard] - lastHeard));
            lastHeard = samples[heard];
        }
        return largest;
    }

private:
    static std::string driver()
    {
        const char* const name = std::getenv("SDL_AUDIODRIVER");
        return name ? name : "dummy";
    }

    const std::string file;
    const std::string driverBefore = driver();
    std::size_t heard = 0;
    int lastHeard = 0;
};

// Runs frames of a length in the game's seconds until the condition holds.
template <class Condition>
bool playUntil(host::Audio& audio, Condition condition, double frame = 0.01)
{
    for (int i = 0; i < 2000 && !condition(); ++i) {
        audio.advance(frame);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return condition();
}

// Waits until the sound card plays. On a busy machine, it opens late.
inline void awaitCard(host::Audio& audio, SoundFolder& folder)
{
    const int id = audio.play(folder.add("first.wav", 0.01), false, 1);
    const auto hasEnded = [&] { return audio.state(id) == host::Audio::State::none; };
    ASSERT_TRUE(playUntil(audio, hasEnded, 0));
}

// One value, of 0 to 255, which is the middle of a slow wave. 128 is silence. It is so long that no sound comes to
// its end during a test, however busy the machine is.
inline std::string addLevel(SoundFolder& folder, const std::string& name, int value)
{
    std::string bytes = host::files::read(folder.add(name, 30));
    std::fill(bytes.begin() + 44, bytes.end(), char(value));
    return folder.write(name, bytes);
}

}
