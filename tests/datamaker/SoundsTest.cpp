/*
 * Writes short recipes, lets makeSounds turn them into WAV files and a list of effects, and checks
 * the samples, the list or the fault reported. make() replaces the whole recipe file and empties
 * the problems, so one test can try many recipes in turn. Most checks measure the samples (peak,
 * power, largest step) instead of comparing them with stored sounds, so a recipe may sound
 * different as long as these limits hold.
 */
#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <vector>

namespace datamaker {
namespace {

class Sounds : public GameDataFolder {
protected:
    void make(const std::string& recipes)
    {
        write("sounds/all.txt", recipes);
        problems = {};
        makeSounds(gamedata, data, problems);
    }
};

// The greatest distance from zero to either side, 0 if there are no samples.
float peak(const std::vector<float>& samples)
{
    float highest = 0;
    for (const float sample : samples)
        highest = std::max(highest, std::abs(sample));
    return highest;
}

TEST_F(Sounds, namesAreEscapedInTheirList)
{
    // The name of an effect and that of a sound are both written as attributes, so quotes,
    // ampersands and angle brackets in either would break the XML.
    make("sound silence length 0.1\n"
         "effect \"r&b\"\n"
         "sound a<b length 0.1\n"
         "  sine loud 1 pitch 100\n");
    const std::string list = read("game/built/sounds/soundeffects.xml");
    EXPECT_NE(list.find("name=\"&quot;r&amp;b&quot;\""), std::string::npos) << list;
    EXPECT_NE(list.find("filename=\"a&lt;b\""), std::string::npos) << list;
}

TEST_F(Sounds, leaveRoomForOthersAndBeginAndEndInSilence)
{
    // The recipes ask for very different loudness, from 0.1 for the voice to 3 and 2 together for
    // the boom, yet all three must end between the same limits. Silence has a peak of 0 and must
    // stay silent, though no factor could raise it to that level.
    make("sound silence length 0.1\n"
         "effect boom\n"
         "sound boom length 0.5\n"
         "  sine  loud 3  pitch 100\n"
         "  noise loud 2  low 0:4000 0.4:300\n"
         "sound voice length 0.25\n"
         "  saw   loud 0.1  pitch 200\n"
         "        sing 0:a 0.2:m  tremolo 9 0.5\n"
         "sound drops length 0.25\n"
         "  sine  loud 0:0 0.01:0.2 0.02:0  pitch 900  scatter 5 0 0.2\n");
    ASSERT_TRUE(problems.none()) << problems.lines()[0];

    for (const char* name : {"boom.wav", "voice.wav", "drops.wav"}) {
        const std::vector<float> made = samples(name);
        EXPECT_GT(peak(made), 0.4) << name << " is too quiet";
        EXPECT_LT(peak(made), 0.85) << name << " leaves no room for other sounds";
        EXPECT_EQ(made.front(), 0) << name;
        EXPECT_NEAR(made.back(), 0, 0.001) << name;
    }
    EXPECT_EQ(samples("boom.wav").size(), 0.5 * 44100) << "it doesn't last half a second";
    EXPECT_EQ(peak(samples("silence.wav")), 0);
}

// An effect plays one of its takes by chance.
TEST_F(Sounds, areEquallyLoudInAllTakes)
{
    make("effect crunch\n"
         "sound one two three length 0.3\n"
         "  noise loud 0:0 0.001:1 0.01:0  scatter 6 0 0.2\n");
    ASSERT_TRUE(problems.none()) << problems.lines()[0];

    // The sum of the squared samples. The start value 0.0 makes the sum a double; with a plain 0
    // it would be cut to whole numbers.
    const auto powerOf = [this](const char* name) {
        const std::vector<float> made = samples(name);
        return std::inner_product(made.begin(), made.end(), made.begin(), 0.0);
    };
    const double power = powerOf("one.wav");
    for (const char* name : {"two.wav", "three.wav"}) {
        EXPECT_NEAR(powerOf(name) / power, 1, 0.01) << name;
        // Equal power alone would also hold for three copies of one sound, so the samples have to
        // differ.
        EXPECT_NE(samples(name), samples("one.wav"));
    }
}

TEST_F(Sounds, listsTheEffectsWithTheirTakes)
{
    make("sound silence length 0.1\n"
         "effect click always apart 0.03\n"
         "sound click1 click2 length 0.1 volume 0.5\n"
         "  sine\n");

    const std::string xml = read("game/built/sounds/soundeffects.xml");
    EXPECT_NE(xml.find("name=\"click\" alwaysneeded=\"true\" mintimeapart=\"0.03\""),
              std::string::npos);
    EXPECT_NE(xml.find("filename=\"click2\" volume=\"0.5\""), std::string::npos);
    // This sound comes before any effect, so it belongs to none and isn't listed.
    EXPECT_EQ(xml.find("silence"), std::string::npos);
}

TEST_F(Sounds, loopsLeadFromTheirEndIntoTheirBeginningWithoutAClickOrAGap)
{
    // The tone does not fit into the length: cut off plainly, it would jump by its whole height.
    make("loop hum length 1 volume 0.4\n"
         "  sine pitch 50.25\n");
    ASSERT_TRUE(problems.none()) << problems.lines()[0];

    const std::vector<float> made = samples("hum_loop.wav");
    ASSERT_EQ(made.size(), 44100u);
    float largestStep = 0;
    // The remainder sets the last sample against the first, as they meet when the loop repeats. A
    // sine of this pitch moves by at most 2 * pi * 50.25 / 44100, about 0.007 of its height, per
    // sample, so 0.01 leaves room for the tone but not for a click.
    for (std::size_t i = 0; i < made.size(); ++i)
        largestStep = std::max(largestStep, std::abs(made[(i + 1) % made.size()] - made[i]));
    EXPECT_LT(largestStep, 0.01);
    // A wave takes about 878 samples, so 450 hold more than half of one and must contain a crest.
    // A fade at either end would hide the click but leave a gap, and fail here.
    EXPECT_GT(peak({made.begin(), made.begin() + 450}), 0.5); // half a wave
    EXPECT_GT(peak({made.end() - 450, made.end()}), 0.5);

    EXPECT_NE(read("game/built/sounds/soundeffects.xml")
                  .find(R"(<loopsound name="hum" filename="hum_loop" num="2" volume="0.4")"),
              std::string::npos);
}

TEST_F(Sounds, namesTheLineThatStopsTheBuild)
{
    const char* faults[] = {
        "effect",
        "effect boom soon",
        "sound boom",
        "sound length 1",
        "sound boom length long",
        "sound boom length 1 volume",
        "sound boom length 1 loud",
        "  sine", // of no sound
        "sound boom length 1\n  sinus",
        "sound boom length 1\n  sine loud",
        "sound boom length 1\n  sine loud 0:x",
        "sound boom length 1\n  sine loud 0:0 0.5:1 0.4:0", // back in time
        "sound boom length 1\n  sine pitch 0:0 0.5:100",
        "sound boom length 1\n  saw sing 0:y",
        "sound boom length 1\n  saw sing 0.2:a 0.1:i",
        "sound boom length 1\n  sine scatter 3",
        "sound boom boom length 1",
        "effect boom\neffect boom",
        "loop hum",
        "loop hum length 1\nloop hum length 1",
        "loop hum length 1\nsound boom length 1", // a loop is one sound
    };
    // Each text is the entire recipe file, so nothing else in it can be at fault.
    for (const char* fault : faults) {
        make(fault);
        EXPECT_TRUE(onlyFaultIsIn("all.txt:")) << fault;
    }

    std::filesystem::remove_all(gamedata);
    problems = {};
    // Called directly, because make() would write the recipes again and bring the folder back.
    makeSounds(gamedata, data, problems);
    EXPECT_TRUE(onlyFaultIsIn("sounds"));
}

}
}
