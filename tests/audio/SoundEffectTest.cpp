/*
 * Tests volumes, playing times and the choice between variants on SoundFile, SoundSample and
 * SoundEffect directly, without a table of sounds. Samples and effects have to be loaded before
 * play() does anything, and they count as playing by the game clock, which the tests move on with
 * pass(). SoundEffect::play() returns the sample that it started, or null if it dropped the
 * request. Which of the two happens depends on the volume, on the time since the last request and
 * on whether a variant is free.
 */
#include "AudioTest.h"

#include "audio/SoundEffect.h"

#include <set>
#include <vector>

namespace {

using SoundEffectTest = AudioTest;

// The player's volume, that of the file and that of the single sound are multiplied.
TEST_F(SoundEffectTest, DeviceVolumeIsCutToWholePercents)
{
    // Percents are cut, not rounded: 0.75 * 0.5 is 37.5 and gives 37, and 0.29f lies just below
    // 0.29 and gives 28. The two floats are multiplied as floats: 0.7f * 0.1f then rounds to just
    // above 0.07 and gives 7, where doubles would give 6. Products outside of 0 to 1 are clamped.
    const struct {
        float volume, fileVolume;
        double globalVolume;
        long percent;
    } cases[] = {
        {1, 1, 1, 100},    {0.75f, 1, 0.5, 37}, {1, 0.8f, 0.5, 40}, {0.7f, 0.1f, 1, 7},
        {0.29f, 1, 1, 28}, {1, 3, 1, 100},      {1, -1, 1, 0},      {1, 1, 0, 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(SoundFile::getDeviceVolume(c.volume, c.fileVolume, c.globalVolume), c.percent)
            << c.volume << " " << c.fileVolume << " " << c.globalVolume;
}

// After a victory, the song of the menu waits until the cheers no longer play.
TEST_F(SoundEffectTest, ASampleCountsAsPlayingForItsLength)
{
    sounds.add("clock.wav", 60); // the game has its own length for this one
    sounds.add("fish2.ogg", 0.5);
    const double ownLength = SoundSample::getPresetSampleLength("clock");
    EXPECT_LT(ownLength, 60) << "the file is measured";

    const struct {
        const char* name;
        double seconds;
    } cases[] = {
        {"clock", ownLength},
        {"fish2", 0.5},
        {"missing", SoundSample::getPresetSampleLength("missing")}, // has no file to measure
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        SoundSample sample(c.name, 1);
        sample.play(1, 0);
        EXPECT_FALSE(sample.isPlaying()) << "it plays without being loaded";

        sample.load();
        for (const char* time : {"first", "second"}) {
            sample.play(2, 0);
            EXPECT_EQ(sample.getEffectiveVolume(), 1) << "a volume above 1 isn't cut";
            // Looks 0.02 s before the end and 0.02 s after it: for "fish2" at 0.48 s and 0.52 s.
            // The second time shows that playing again starts the whole length anew.
            pass(c.seconds - 0.02);
            EXPECT_TRUE(sample.isPlaying()) << time;
            pass(0.04);
            EXPECT_FALSE(sample.isPlaying()) << time;
        }
    }
}

TEST_F(SoundEffectTest, EqualRequestsDoNotPileUp)
{
    sounds.add("bite.wav", 0.3);

    struct Request {
        double after; // seconds since the one before
        float volume;
        bool isHeard;
    };
    // A request at the same moment must be clearly louder than the last: after 0.5, 0.55 is
    // dropped and 0.65 is heard. While the file of 0.3 s plays, an equal request at 0.2 s is
    // dropped and 0.8 replaces it; at 0.31 s even 0.1 is heard. A request that was too quiet
    // doesn't hold back the next.
    const struct {
        const char* what;
        int variants;
        std::vector<Request> requests;
    } cases[] = {
        {"too quiet", 1, {{0, 0.01f, false}, {0, 0.1f, true}}},
        {"at once", 2, {{0, 0.5f, true}, {0, 0.55f, false}, {0, 0.65f, true}}},
        {"at once with a single variant", 1, {{0, 0.5f, true}, {0, 0.65f, true}}},
        {"a little later", 1, {{0, 0.5f, true}, {0.2, 0.5f, false}, {0, 0.8f, true}}},
        {"after the end", 1, {{0, 0.5f, true}, {0.31, 0.1f, true}, {0.2, 0.1f, false}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        SoundEffect effect("bite", c.variants);
        EXPECT_EQ(effect.play(1, 0), nullptr) << "it plays without being loaded";
        effect.loadSamples();
        for (const Request& request : c.requests) {
            pass(request.after);
            EXPECT_EQ(effect.play(request.volume, 0) != nullptr, request.isHeard) << request.volume;
        }
    }
}

TEST_F(SoundEffectTest, TheQuietestVariantGivesWay)
{
    SoundEffect effect;
    for (const char* name : {"a", "b", "c"})
        effect.addSample(name, 1);
    effect.loadSamples();
    effect.playSpecificSample(0, 0.3f, 0);
    effect.playSpecificSample(1, 0.2f, 0);
    effect.playSpecificSample(2, 0.2f, 0);
    effect.playSpecificSample(3, 1, 0); // there is none
    // Long enough for the next requests not to count as simultaneous, or 0.25 would be dropped for
    // being hardly louder than 0.2. All three variants still play.
    pass(0.15);

    EXPECT_EQ(effect.play(0.2f, 0), nullptr);
    // Louder than the quietest, so it takes that one's place. "b" and "c" are equally quiet, and
    // the first of them gives way.
    const SoundSample* sample = effect.play(0.25f, 0);
    ASSERT_NE(sample, nullptr);
    EXPECT_EQ(sample->getName(), "b");

    effect.stopAllSamples();
    EXPECT_FALSE(effect.isPlaying());
}

TEST_F(SoundEffectTest, AStoppedSampleLeavesItsPlaceToOthers)
{
    SoundEffect effect("missing", 1);
    effect.loadSamples();
    ASSERT_NE(effect.play(0.5f, 0), nullptr);
    ASSERT_NE(effect.play(1, 0), nullptr); // replaces the quieter one
    effect.stopAllSamples();
    // If the replaced or the stopped sample still held a place on the device, the last of these
    // calls would find none.
    for (int i = 0; i < 32; ++i) // as many as the device can play at once
        ASSERT_NE(engine.audio().play("game/built/sounds/silence.wav", true, 1),
                  host::Audio::invalidId);
}

TEST_F(SoundEffectTest, EveryVariantIsHeard)
{
    SoundEffect effect;
    for (const char* name : {"a", "b", "c"})
        effect.addSample(name, 1);
    effect.loadSamples();

    std::set<std::string> heard;
    for (int i = 0; i < 100; ++i) {
        heard.insert(effect.play(1, 0)->getName());
        // Makes all variants free again. Without it, the next request, as loud and at the same
        // moment, would give null, which the line above doesn't expect.
        effect.stopAllSamples();
    }
    EXPECT_EQ(heard.size(), 3u);
}

}
