/*
 * Plays sounds through KSound and background music through KMiscTools, and checks what starts,
 * what ends and how loud it is. The tests on the Sound fixture move time by hand, through the
 * KMiscTools clock or the engine's own advance, so a sound of 5 seconds ends without a wait. The
 * volume test instead builds its own engine, records the output and reads both gains off the last
 * value played.
 */
#include "platform/KMiscTools.h"
#include "platform/KSound.h"
#include "support/HeadlessEngine.h"
#include "support/LogCapture.h"
#include "support/Recorder.h"
#include "support/SoundFolder.h"

#include <gtest/gtest.h>

#include <optional>

namespace {

// The order of the members matters: the folder has to exist before the file is added to it. The
// file lasts 5 seconds, which the tests below count on.
class Sound : public testing::Test {
protected:
    support::HeadlessEngine headless;
    support::SoundFolder sounds;
    std::string file = sounds.add("splash1.wav", 5);
};

TEST_F(Sound, LoadingAnswersWhetherTheFileExists)
{
    KSound sound;
    EXPECT_TRUE(sound.loadSample(file, 1, false, 0));
    EXPECT_TRUE(sound.loadStream(file));
    EXPECT_FALSE(sound.loadSample("game/built/sounds/none.wav", 1, false, 0));

    // Capturing starts after the loads, so the one line counted comes from playSample, which finds
    // nothing to play after the failed load.
    support::LogCapture log;
    sound.playSample();
    EXPECT_EQ(log.count("KSound function:playSample line:"), 1);
    EXPECT_FALSE(sound.isPlaying());
}

TEST_F(Sound, PlaysUntilItIsStoppedOrOver)
{
    KSound sound;
    sound.loadSample(file, 1, false, 0);
    sound.playSample();
    EXPECT_TRUE(sound.isPlaying());
    sound.stopSample();
    EXPECT_FALSE(sound.isPlaying());

    sound.playSample();
    KMiscTools::incrementMillisecondsBySeconds(5); // without a sound card, this clock ends it
    EXPECT_FALSE(sound.isPlaying());
}

// With 32 sounds at most, what still plays shows in how many more can start.
int countFreeVoices(const std::string& file)
{
    host::Audio& audio = host::Engine::current()->audio();
    std::vector<int> ids;
    for (int id; (id = audio.play(file, true, 1)) != host::Audio::invalidId;)
        ids.push_back(id);
    // Stopping them gives the voices back, so counting twice in a row gives the same number.
    for (const int id : ids)
        audio.stop(id);
    return static_cast<int>(ids.size());
}

TEST_F(Sound, LoopsRestartAndEndWithTheirObject)
{
    const int all = countFreeVoices(file);
    std::optional<KSound> sound;
    sound.emplace().loadSample(file, 1, true, 0);
    sound->playSample();
    sound->playSample();
    // The second playSample restarted the loop instead of adding one: with 32 free voices at
    // first, 31 are left, not 30.
    EXPECT_EQ(countFreeVoices(file), all - 1);
    sound.reset();
    EXPECT_EQ(countFreeVoices(file), all);

    sound.emplace().loadSample(file, 1, false, 0);
    sound->playSample();
    sound->playSample();
    sound.reset();
    // A plain sound takes a new voice at each playSample, and both play on without their object:
    // 30 of 32 are left.
    EXPECT_EQ(countFreeVoices(file), all - 2) << "a sound that plays once was cut off";
}

// This length is only declared. A sound plays as long as its file.
TEST(KSound, HasALengthBeforeOneIsSet)
{
    EXPECT_DOUBLE_EQ(KSound().getSampleLength(), 0.3);
}

TEST(KSound, VolumesStayBetweenSilenceAndFull)
{
    // A volume is a percentage, cut to the range from 0 to 100 and divided by 100.
    EXPECT_EQ(KSound::volumeToGain(150), 1.0f);
    EXPECT_EQ(KSound::volumeToGain(-20), 0.0f);
    EXPECT_EQ(KSound::volumeToGain(55), 0.55f);
}

TEST(KSound, VolumesCountFromTheStartAndChangeWhatIsPlaying)
{
    const support::TemporaryFolder folder;
    const support::Recorder recorder(folder.path() + "played");
    support::SoundFolder sounds;
    constexpr int fullVolume = 16'384; // of this level
    const std::string file = support::addLevel(sounds, "high.wav", 192);
    support::HeadlessEngine::closeKept();
    host::Engine engine({.prefsFolder = folder.path()});
    support::awaitCard(engine.audio(), sounds);

    KSound sound;
    sound.loadSample(file, 1, true, 0);
    sound.setVolume(75);
    sound.playSample();
    KMiscTools::playBackgroundMusic(file, 12, true);
    recorder.listen();
    // The file holds one constant level, so the gains of sample and music simply add up: 0.75 +
    // 0.12 gives 0.87, or about 14254.
    EXPECT_NEAR(recorder.played().back(), fullVolume * (0.75 + 0.12), 100);

    sound.setVolume(25);
    KMiscTools::setBackgroundMusicVolume(50);
    recorder.listen();
    EXPECT_NEAR(recorder.played().back(), fullVolume * (0.25 + 0.5), 100);
}

TEST_F(Sound, MusicPlaysUntilItIsStopped)
{
    KMiscTools::setBackgroundMusicVolume(50); // before any music: no effect
    KMiscTools::stopBackgroundMusic();

    EXPECT_EQ(KMiscTools::playBackgroundMusic("game/built/sounds/none.ogg", 100, true),
              host::Audio::invalidId);
    const int id = KMiscTools::playBackgroundMusic(file, 100, true);
    ASSERT_NE(id, host::Audio::invalidId);
    // The file would have ended twelve times by now, so only a loop can still be playing.
    headless.engine.audio().advance(60); // far beyond the file's end
    EXPECT_EQ(headless.engine.audio().state(id), host::Audio::State::playing);
    KMiscTools::stopBackgroundMusic();
    EXPECT_EQ(headless.engine.audio().state(id), host::Audio::State::none);
}

}
