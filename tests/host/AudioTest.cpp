/*
 * Plays small made-up sounds and judges them by their states, by the log and by the samples that
 * arrive in a file or pipe which takes the place of the sound card. Tests on the Sounds fixture
 * use an unheard Audio, whose sounds get older through advance() and not by the real clock. The
 * later ones choose the output first, mostly with a Recorder, then make the Audio and let real
 * time pass until something is heard, logged or over. UnreadPipe is the card that hangs or goes
 * away.
 */
#include "host/sound/Audio.h"

#include "host/sound/AudioDevice.h"
#include "host/sound/Song.h"
#include "support/LogCapture.h"
#include "support/Recorder.h"
#include "support/SoundFolder.h"

#include <gtest/gtest.h>

#include <SDL.h>
#include <fcntl.h>
#include <sndfile.h>
#include <sys/ioctl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <memory>
#include <numbers>
#include <set>
#include <thread>
#include <utility>
#include <vector>

using host::Audio;
using support::addLevel;
using support::awaitCard;
using support::playUntil;
using support::Recorder;

namespace {

// Members are made in the order written and destroyed in reverse, so the files are there before
// the Audio and outlive it.
class Sounds : public testing::Test {
protected:
    support::SoundFolder folder;
    const std::string blip = folder.add("blip.wav", 0.05);
    const std::string song = folder.add("song.wav", 1);
    Audio audio{true}; // not heard
};

// A game that runs unheard may run at any speed.
TEST_F(Sounds, SilentOnesEndByTheGamesClock)
{
    const int once = audio.play(blip, false, 1);
    const int loop = audio.play(blip, true, 0.5f);
    // Twice the length of the blip goes by in real time and must not count. After advance(0.04),
    // 0.01 s of its 0.05 s are left.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    audio.advance(0.04);
    EXPECT_EQ(audio.state(once), Audio::State::playing);

    // None of this second counts, as everything is paused. Afterwards 0.04 + 0.02 = 0.06 s is past
    // the end of the blip, while the loop starts over and goes on.
    audio.pauseAll();
    audio.advance(1);
    EXPECT_EQ(audio.state(once), Audio::State::paused);
    audio.resumeAll();
    audio.advance(0.02);
    EXPECT_EQ(audio.state(once), Audio::State::none);
    EXPECT_EQ(audio.state(loop), Audio::State::playing);

    // A loop ends only when it is stopped. Its id then reads none, just like that of a sound that
    // has run out.
    audio.stop(loop);
    EXPECT_EQ(audio.state(loop), Audio::State::none);
}

TEST_F(Sounds, ThirtyTwoHaveRoomBesideASong)
{
    // The song takes none of the 32 places for sounds, so 33 can play together, and the 33rd blip
    // is the first to be refused.
    const int music = audio.playSong(song, true, 1);
    std::set<int> ids = {music};
    for (int i = 0; i < 32; ++i)
        ids.insert(audio.play(blip, true, 1));
    // The set drops duplicates, so a size of 33 proves that no two of them share an id.
    EXPECT_EQ(ids.size(), 33u);
    EXPECT_EQ(ids.count(Audio::invalidId), 0u);
    for (const int id : ids)
        EXPECT_EQ(audio.state(id), Audio::State::playing);
    EXPECT_EQ(audio.play(blip, false, 1), Audio::invalidId);

    // A new song gets in though every place for sounds is taken, because it replaces the old song.
    // The old id is dead at once, even if the old song should still be fading.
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
    // The old id must miss the sound that has taken over its place, so an id has to tell more than
    // the number of the place.
    audio.stop(old);
    audio.setVolume(old, 0);
    audio.stop(Audio::invalidId);
    audio.setVolume(12345, 1);
    EXPECT_EQ(audio.state(young), Audio::State::playing);
    EXPECT_EQ(audio.state(Audio::invalidId), Audio::State::none);
}

TEST_F(Sounds, MissingAndBrokenFilesStaySilent)
{
    // It has to listen before the first call, since a bad file is reported at its first use and
    // not again: two files with four calls each leave two lines, not eight.
    support::LogCapture log;
    const std::string broken = folder.write("broken.wav", "RIFF, or so it says");
    for (const std::string& path : {broken, std::string("missing.ogg")}) {
        EXPECT_FALSE(audio.preload(path));
        EXPECT_EQ(audio.play(path, false, 1), Audio::invalidId);
        EXPECT_EQ(audio.playSong(path, false, 1), Audio::invalidId);
        EXPECT_EQ(audio.length(path), 0);
    }
    EXPECT_EQ(log.count("missing or broken sound"), 2); // once a file
    // The failures before it must not spoil a good file.
    EXPECT_TRUE(audio.preload(blip));
    EXPECT_NEAR(audio.length(blip), 0.05, 0.001);
}

TEST_F(Sounds, WildNumbersInAWaveFileAreNotTrusted)
{
    // The header has the length of the format at 16, the kind, sides and rates of the samples from 20 on, and
    // the length of the data at 40.
    struct Case {
        // Each case spoils one part of a good header. The first claims a format block far longer
        // than the file, the second a rate of one frame per second. The third is consistent in
        // itself, with 256 sides of one byte each, so 8000 * 256 bytes per second, and is refused
        // for the number of sides alone. The last claims about 2 GB of data, and is played for the
        // 0.05 s that are really there.
        const char* name;
        std::size_t place;
        std::vector<std::uint32_t> numbers;
        double seconds; // that are played; none of a file that is refused
    };
    const Case cases[] = {{"longformat.wav", 16, {0xeafee79b}, 0},
                          {"slowrate.wav", 24, {1}, 0},
                          {"manysides.wav", 20, {0x01000001, 8000, 8000 * 256, 0x00080100}, 0},
                          {"longdata.wav", 40, {0x7fffffff}, 0.05}};

    const support::LogCapture log;
    for (const Case& c : cases) {
        std::string file = host::files::read(blip);
        // The numbers replace bytes in place, four each, so the file keeps its length. They are
        // copied in the byte order of the machine, which has to be little-endian as in the header.
        std::memcpy(&file[c.place], c.numbers.data(), 4 * c.numbers.size());
        const std::string path = folder.write(c.name, file);
        EXPECT_NEAR(audio.length(path), c.seconds, 0.001) << c.name;
        // A length of 0 and a refused song go together: what can't be measured can't be played
        // either.
        EXPECT_EQ(audio.playSong(path, true, 1) != Audio::invalidId, c.seconds > 0) << c.name;
    }
}

TEST_F(Sounds, ASongThatIsCutBehindItsHeadersIsReported)
{
    const support::TemporaryFolder scratch;
    const std::string whole = scratch.path() + "whole.ogg";
    SF_INFO info{.samplerate = 44100, .channels = 2, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    SNDFILE* const encoder = sf_open(whole.c_str(), SFM_WRITE, &info);
    // One second of stereo silence, as the vector starts out with zeros.
    const std::vector<float> second(2 * 44100);
    sf_write_float(encoder, second.data(), sf_count_t(second.size()));
    sf_close(encoder);

    std::ifstream stream(whole, std::ios::binary);
    const std::string file{std::istreambuf_iterator<char>(stream), {}};
    // The whole file has to play first. Otherwise the cut one might be refused for some other
    // reason, such as a failed encoding.
    EXPECT_NE(audio.playSong(folder.write("whole.ogg", file), true, 1), Audio::invalidId);

    const support::LogCapture log;
    // Every Ogg page starts with these four letters, so the last hit is the start of the last
    // page. The pages before it stay whole, and this one breaks off after 40 bytes.
    const std::string cut = file.substr(0, file.rfind("OggS") + 40);
    EXPECT_EQ(audio.playSong(folder.write("cut.ogg", cut), true, 1), Audio::invalidId);
    EXPECT_EQ(log.count("missing or broken song"), 1);
}

// In a tone, each sample follows from the two before it. The first and last 10 ms don't count, since a
// tone that begins at once isn't smooth.
double largestJumpInTone(const host::Samples& samples, double frequency)
{
    // The samples of both sides alternate, so 10 ms are 2 * framesPerSecond / 100 values. The edge
    // also keeps i - 4 from falling below zero.
    constexpr std::size_t edge = 2 * host::framesPerSecond / 100;
    // For a sine of any height and phase, the next sample is 2 * cos(step) times the last one
    // minus the one before, where step is the angle between two frames.
    const double factor = 2 * std::cos(2 * std::numbers::pi * frequency / host::framesPerSecond);
    double largest = 0;
    for (std::size_t i = edge; i + edge < samples.size(); ++i) {
        // Two values back is the same side one frame earlier, four back is two frames earlier. If
        // those fit the tone and this sample is off by 500, the difference is 500.
        const double expected = factor * samples[i - 2] - samples[i - 4];
        largest = std::max(largest, std::abs(samples[i] - expected));
    }
    return largest;
}

TEST(Song, FilesOfAnyRateSoundSmoothAndKeepTheirLength)
{
    constexpr double frequency = 441; // a loop of one second then has whole waves
    constexpr double smooth = 100;    // of an amplitude of 16,384
    const support::TemporaryFolder scratch;
    const std::string path = scratch.path() + "tone.wav";
    // Besides the common rates there is 44,101, which has no simple ratio to the others, so
    // rounding errors in the conversion would add up and show.
    for (const int rate : {8000, 22'050, 44'100, 44'101, 48'000, 96'000}) {
        SF_INFO info{.samplerate = rate, .channels = 1, .format = SF_FORMAT_WAV | SF_FORMAT_FLOAT};
        SNDFILE* const encoder = sf_open(path.c_str(), SFM_WRITE, &info);
        std::vector<double> tone;
        // Half of full scale is 0.5 * 32,768 = 16,384, the amplitude that the limit is measured
        // against.
        for (int i = 0; i < rate; ++i)
            tone.push_back(0.5 * std::sin(2 * std::numbers::pi * frequency * i / rate));
        sf_write_double(encoder, tone.data(), sf_count_t(tone.size()));
        sf_close(encoder);
        std::ifstream stream(path, std::ios::binary);
        const std::string file{std::istreambuf_iterator<char>(stream), {}};

        const host::Samples sound = host::Song::open(file, false)->readAll();
        // One second at any rate has to become exactly one second of frames with two values each,
        // though the file has one side only. A frame too many or too few would shift every round
        // of a loop.
        EXPECT_EQ(sound.size(), 2u * host::framesPerSecond) << rate;
        EXPECT_LT(largestJumpInTone(sound, frequency), smooth) << rate;

        // Three rounds read in one go cross the seam twice. Only the outer edges are left out of
        // the check, so a break at a seam is found.
        host::Samples threeRounds(3 * sound.size());
        host::Song::open(file, true)->read(threeRounds);
        EXPECT_LT(largestJumpInTone(threeRounds, frequency), smooth) << rate;
    }
}

// A pipe that nobody reads. As a sound card it hangs once it is full, and is lost when the reader leaves.
class UnreadPipe {
public:
    UnreadPipe()
    {
        std::signal(SIGPIPE, SIG_IGN); // else it ends the program that writes
        EXPECT_EQ(mkfifo(path().c_str(), 0600), 0);
        // Without O_NONBLOCK, this would wait until somebody opens the pipe for writing.
        reader = open(path().c_str(), O_RDONLY | O_NONBLOCK);
    }
    ~UnreadPipe()
    {
        if (reader >= 0)
            close(reader);
    }

    std::string path() const { return folder.path() + "pipe"; }

    // Nothing is ever read from the pipe, so it stays full once it is. From then on, a write that
    // may block hangs.
    bool isFull() const { return bytes() == fcntl(reader, F_GETPIPE_SZ); }

    void leave() // after the first bytes, as nobody can open a pipe without a reader
    {
        // Waits for ten seconds at least if no byte comes, then closes the pipe all the same.
        for (int i = 0; i < 10'000 && bytes() == 0; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // With its only reader gone, the next write fails instead of blocking. The -1 keeps the
        // destructor from closing the descriptor a second time.
        close(std::exchange(reader, -1));
    }

private:
    int bytes() const
    {
        // If the call fails, as it does after leave(), the count stays 0.
        int count = 0;
        ioctl(reader, FIONREAD, &count);
        return count;
    }

    const support::TemporaryFolder folder;
    int reader = -1;
};

// The level 192 comes out as 16,384 and 64 as -16,384, so a sound that starts or stops at once
// jumps by eight times this limit.
constexpr int smallJump = 2'000;

TEST(Audio, StoppedSoundsFadeOutButMakeRoomAtOnce)
{
    const support::TemporaryFolder output;
    Recorder recorder(output.path() + "played");
    {
        support::SoundFolder folder;
        const std::string silence = folder.add("still.wav", 1);
        const std::string high = addLevel(folder, "high.wav", 192);

        Audio audio;
        awaitCard(audio, folder);
        std::vector<int> ids;
        // All 32 places are filled: 31 silent loops, and last the loud sound, which plays once. It
        // alone can be heard, so every jump comes from it.
        for (int i = 0; i < 32; ++i)
            ids.push_back(audio.play(i == 31 ? high : silence, i < 31, 1));
        recorder.listen();
        EXPECT_GT(recorder.largestJump(), 16'000) << "a new sound fades in";
        // Stopped sounds may still fade, but they must not hold their places, or the next play()
        // would be refused.
        for (const int id : ids)
            audio.stop(id);
        EXPECT_EQ(audio.state(ids.back()), Audio::State::none);
        EXPECT_NE(audio.play(high, true, 1), Audio::invalidId)
            << "there is no room after the others were stopped";
        recorder.listen();
    }
    // The Audio is gone by now, so its end is on the record too. It has to fade to 0 as well.
    EXPECT_LT(recorder.largestJump(), smallJump) << "it clicks when a sound stops or a loop starts";
    EXPECT_EQ(recorder.played().back(), 0);
}

// A sudden step from one sample to the next is heard as a click.
TEST(Audio, MusicNeverJumps)
{
    const support::TemporaryFolder output;
    Recorder recorder(output.path() + "played");
    support::SoundFolder folder;
    const std::string high = addLevel(folder, "high.wav", 192);
    const std::string low = addLevel(folder, "low.wav", 64);

    // On the heap, so that the last step can end it while the recorder is still there.
    auto audio = std::make_unique<Audio>();
    awaitCard(*audio, folder);
    int song = Audio::invalidId;
    // The steps build on each other and must run in this order. Resuming comes back to 8,192, half
    // of 16,384, since the volume set before the pause still holds. The next song then goes from
    // 8,192 to -16,384, a way of 24,576 that has to be spread over many samples. The functions
    // capture by reference, because song and audio change on the way.
    const struct {
        const char* name;
        std::function<void()> change;
        int levelAfter;
    } steps[] = {
        {"start", [&] { song = audio->playSong(high, true, 1); }, 16'384},
        {"quieter", [&] { audio->setVolume(song, 0.5f); }, 8'192},
        {"pause", [&] { audio->pauseAll(); }, 0},
        {"resumed", [&] { audio->resumeAll(); }, 8'192},
        {"next song", [&] { song = audio->playSong(low, true, 1); }, -16'384},
        {"stop", [&] { audio->stop(song); }, 0},
        {"another", [&] { audio->playSong(high, true, 1); }, 16'384},
        {"end", [&] { audio.reset(); }, 0},
    };
    for (const auto& step : steps) {
        step.change();
        // After the last step there is no Audio to listen to. What it wrote while it ended is
        // judged.
        if (audio)
            recorder.listen();
        EXPECT_NEAR(recorder.played().back(), step.levelAfter, 100) << step.name;
        EXPECT_LT(recorder.largestJump(), smallJump) << step.name;
    }
}

TEST(Audio, TimePassesWithoutASoundCardToo)
{
    const Recorder broken("/proc/nowhere/sound"); // is there, but can't be opened
    {
        support::SoundFolder folder;
        Audio deaf;
        // A sound without a card still gets an id and ends by advance(): 0.04 s is within its 0.05
        // s, 0.06 s is not.
        const int id = deaf.play(folder.add("blip.wav", 0.05), false, 1);
        EXPECT_NE(id, Audio::invalidId);
        deaf.advance(0.04);
        EXPECT_EQ(deaf.state(id), Audio::State::playing);
        deaf.advance(0.02);
        EXPECT_EQ(deaf.state(id), Audio::State::none);
    }
}

TEST(Audio, TheDummySoundCardPlaysByTheRealClock)
{
    // SDL looks at this variable when it starts its sound, so it has to be set before the Audio is
    // made.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    support::SoundFolder folder;
    Audio audio;
    awaitCard(audio, folder); // fails if a short sound doesn't end
}

TEST(Audio, ALostSoundCardIsOpenedAnew)
{
    const support::TemporaryFolder output;
    const std::string file = output.path() + "played";
    UnreadPipe card;
    const Recorder broken(card.path());
    support::SoundFolder folder;
    const std::string high = addLevel(folder, "high.wav", 192);

    support::LogCapture log;
    Audio audio;
    // Song and sound play the same level at half volume, so 8,192 + 8,192 = 16,384 is reached only
    // if both have outlived the loss of the card.
    audio.playSong(high, true, 0.5f);
    audio.play(high, true, 0.5f);
    card.leave();
    ASSERT_TRUE(playUntil(audio, [&] { return log.count("lost") == 1; }));

    // From here on, a newly opened card finds a file that can be written. The Audio isn't told and
    // has to try again by itself.
    std::ofstream(file) << "";
    const Recorder repaired(file);
    // The record is empty until the card is open, and back() needs at least one sample.
    const auto playsBoth = [&] {
        const std::vector<std::int16_t> played = repaired.played();
        return !played.empty() && std::abs(played.back() - 16'384) < 100;
    };
    EXPECT_TRUE(playUntil(audio, playsBoth));
}

TEST(Audio, ASoundCardThatComesLaterIsHeard)
{
    const support::TemporaryFolder output;
    const Recorder missing(output.path() + "later/played");
    support::SoundFolder folder;
    const support::LogCapture log;
    Audio audio;
    audio.playSong(addLevel(folder, "high.wav", 192), true, 1);
    ASSERT_TRUE(playUntil(audio, [&] { return log.count("no sound") == 1; }));

    std::filesystem::create_directory(output.path() + "later");
    // The order of the checks matters: first the file has to be there, then it needs a sample, and
    // only then can the last one be read.
    const auto isHeard = [&] {
        return std::filesystem::exists(output.path() + "later/played") &&
               !missing.played().empty() && std::abs(missing.played().back() - 16'384) < 100;
    };
    EXPECT_TRUE(playUntil(audio, isHeard));
}

// Or it would read from sounds that are gone, and the game could crash as it ends.
TEST(Audio, ALostSoundCardAsksForNothingAfterTheEnd)
{
    UnreadPipe card;
    const Recorder broken(card.path());
    const support::LogCapture log;
    // Atomic, as SDL calls fill from a thread of its own.
    std::atomic<int> asked = 0;
    const auto fill = [](void* count, Uint8*, int) { ++*static_cast<std::atomic<int>*>(count); };
    auto device = std::make_unique<host::AudioDevice>(44100, fill, &asked);
    card.leave();
    // The loss is noticed in update(), so it has to be called again and again, here for 20 seconds
    // at least.
    for (int i = 0; i < 2000 && log.count("lost") == 0; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        device->update(SDL_GetTicks());
    }
    ASSERT_EQ(log.count("lost"), 1);
    device.reset();
    // Read only after the device is gone, since calls up to that moment are allowed. Twenty
    // hundredths of a second without another one show that nothing goes on asking.
    const int askedBefore = asked;
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_EQ(asked, askedBefore);
}

TEST(Audio, NobodyWaitsForASoundCardThatHangs)
{
    const UnreadPipe card;
    const Recorder hanging(card.path());

    support::SoundFolder folder;
    const std::string blip = folder.add("blip.wav", 0.05);
    // It is made after the card and so destroyed before it, while the pipe is still full. Its end
    // must not wait for a write either.
    Audio audio;
    ASSERT_TRUE(playUntil(audio, [&] { return card.isFull(); }));
    const int id = audio.play(blip, false, 1);
    const auto hasEnded = [&] { return audio.state(id) == Audio::State::none; };
    EXPECT_TRUE(playUntil(audio, hasEnded))
        << "a sound that is over would play when the card wakes";
} // the card still hangs when the sound ends

}
