#include "host/Audio.h"

#include "support/LogCapture.h"
#include "support/SoundFolder.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <set>
#include <thread>

using host::Audio;

namespace {

class Sounds : public testing::Test {
protected:
    support::SoundFolder folder;
    const std::string blip = folder.add("blip.wav", 0.05);
    const std::string song = folder.add("song.wav", 1);
    Audio audio{true};
};

TEST_F(Sounds, SilentOnesEndByTheGamesClock)
{
    const int once = audio.play(blip, false, 1);
    const int loop = audio.play(blip, true, 0.5f);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    audio.advance(0.04);
    EXPECT_EQ(audio.state(once), Audio::State::playing);

    audio.pauseAll();
    audio.advance(1);
    EXPECT_EQ(audio.state(once), Audio::State::paused);
    audio.resumeAll();
    audio.advance(0.02);
    EXPECT_EQ(audio.state(once), Audio::State::none);
    EXPECT_EQ(audio.state(loop), Audio::State::playing);

    audio.stop(loop);
    EXPECT_EQ(audio.state(loop), Audio::State::none);
}

TEST_F(Sounds, ThirtyTwoHaveRoomBesideASong)
{
    const int music = audio.playSong(song, true, 1);
    std::set<int> ids = {music};
    for (int i = 0; i < 32; ++i)
        ids.insert(audio.play(blip, true, 1));
    EXPECT_EQ(ids.size(), 33u);
    EXPECT_EQ(ids.count(Audio::invalidId), 0u);
    for (const int id : ids)
        EXPECT_EQ(audio.state(id), Audio::State::playing);
    EXPECT_EQ(audio.play(blip, false, 1), Audio::invalidId);

    const int nextMusic = audio.playSong(song, false, 1);
    EXPECT_EQ(audio.state(music), Audio::State::none);
    EXPECT_EQ(audio.state(nextMusic), Audio::State::playing);
    audio.stop(nextMusic);
    EXPECT_EQ(audio.state(nextMusic), Audio::State::none);
}

TEST_F(Sounds, StaleIdsTouchNobodyElse)
{
    const int old = audio.play(blip, true, 1);
    audio.stop(old);
    const int young = audio.play(blip, true, 1); // in the same place
    audio.stop(old);
    audio.setVolume(old, 0);
    audio.stop(Audio::invalidId);
    audio.setVolume(12345, 1);
    EXPECT_EQ(audio.state(young), Audio::State::playing);
    EXPECT_EQ(audio.state(Audio::invalidId), Audio::State::none);
}

TEST_F(Sounds, MissingAndBrokenFilesStaySilent)
{
    support::LogCapture log;
    const std::string broken = folder.write("broken.wav", "RIFF, or so it says");
    for (const std::string& path : {broken, std::string("missing.ogg")}) {
        EXPECT_FALSE(audio.preload(path));
        EXPECT_EQ(audio.play(path, false, 1), Audio::invalidId);
        EXPECT_EQ(audio.playSong(path, false, 1), Audio::invalidId);
        EXPECT_EQ(audio.length(path), 0);
    }
    EXPECT_EQ(log.count("missing or broken sound"), 2); // once a file
    EXPECT_TRUE(audio.preload(blip));
    EXPECT_NEAR(audio.length(blip), 0.05, 0.001);
}

TEST_F(Sounds, WildNumbersInAWaveFileAreRefused)
{
    struct Case {
        const char* name;
        std::size_t place;
        std::uint32_t number;
    };
    constexpr Case cases[] = {{"longformat.wav", 16, 0xeafee79b},
                              {"slowrate.wav", 24, 1},
                              {"longdata.wav", 40, 0x7fffffff}};

    const support::LogCapture log;
    for (const Case& c : cases) {
        std::string file = host::files::read(blip);
        std::memcpy(&file[c.place], &c.number, sizeof c.number);
        EXPECT_FALSE(audio.preload(folder.write(c.name, file))) << c.name;
    }
}

// The disk driver is a card that is there and can't be opened.
TEST(Audio, TimePassesWithoutASoundCardToo)
{
    const char* const driver = std::getenv("SDL_AUDIODRIVER");
    const std::string before = driver ? driver : "dummy";
    SDL_ResetHint(SDL_HINT_AUDIODRIVER);
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", "/proc/nowhere/sound", 1);
    {
        support::SoundFolder folder;
        Audio deaf;
        const int id = deaf.play(folder.add("blip.wav", 0.05), false, 1);
        EXPECT_NE(id, Audio::invalidId);
        for (int i = 0; i < 1000 && deaf.state(id) != Audio::State::none; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        EXPECT_EQ(deaf.state(id), Audio::State::none);
    }
    setenv("SDL_AUDIODRIVER", before.c_str(), 1);
}

}
