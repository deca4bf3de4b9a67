#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"
#include "datamaker/Score.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace datamaker {
namespace {

const std::string band = "tempo 120\nplay verse\npart tune organ c4 0.5 0\n";
const std::string organ = "instrument organ release 0.1\n  sine loud 0:0 0.01:1\n";

class Music : public GameDataFolder {
protected:
    Score read(const std::string& song)
    {
        write("music/song.score", song);
        problems = {};
        return readScore(gamedata / "music/song.score", problems);
    }

    // The song's first part as "pitch@begin+length", in eighths of 0.25 seconds.
    std::string played(const std::string& song)
    {
        std::string text;
        for (const Note& note : read(song).notes)
            text += std::to_string(note.pitch) + "@" + std::to_string(std::lround(note.begin * 4)) +
                    "+" + std::to_string(std::lround(note.seconds * 4)) + " ";
        return text;
    }
};

// A word is a note, several at once, a step of the bar's chord (1), the whole chord (x), a stroke of the drum (o), a
// rest (.) or the last note held on (-). A bar of four beats has eight eighths.
TEST_F(Music, sharesABarBetweenItsWords)
{
    const struct {
        const char *bars, *expected;
    } cases[] = {
        {"harmony | F |\ntune | c4 - e4 . |", "60@0+4 64@4+2 "},
        {"harmony | F | F |\ntune | c5 |", "72@0+8 72@8+8 "},          // it begins anew
        {"harmony | F | F |\ntune | c4 | - e4 |", "60@0+12 64@12+4 "}, // held over the bar
        {"harmony | F Gm7 |\ntune | 1 3 |", "65@0+4 70@4+4 "},         // from c4 upwards
        {"harmony | Bb |\ntune | x |", "70@0+8 62@0+8 65@0+8 "},       // within the octave
        {"harmony | F |\ntune | f#4+bb4 |", "66@0+8 70@0+8 "},
        {"harmony | F |\ntune | o |", "-1@0+8 "},
        {"harmony | F | F |\ntune | c4 |\ntune | d4 |", "60@0+8 62@8+8 "}, // one line goes on
    };
    for (const auto& [bars, expected] : cases) {
        EXPECT_EQ(played(band + "section verse\n" + bars), expected) << bars;
        EXPECT_TRUE(problems.none()) << bars;
    }
}

// A score can begin with all that another one says, and then change its pitch, its tempo or a part.
TEST_F(Music, arrangesAnotherScore)
{
    write("music/first.score", band + "section verse\nharmony | F |\ntune | c4 c4 |\n");
    EXPECT_EQ(played("like first\ntranspose 2"), "62@0+4 62@4+4 ");
    EXPECT_EQ(played("like first\ntempo 60\nsection verse\ntune | e4 |"), "64@0+16 ");
}

TEST_F(Music, loopsWithoutASeam)
{
    write("music/instruments.txt", organ);
    write("music/song.score",
          band + "section verse\nharmony | F |\ntune | . c5 . a4 |\n"); // rings on into the start
    makeMusic(gamedata, data, problems);
    ASSERT_TRUE(problems.none()) << problems.lines()[0];

    const std::vector<float> song = samples("song.ogg");
    constexpr std::size_t channels = 2, seconds = 2, samplesPerSecond = 44100;
    ASSERT_EQ(song.size(), channels * seconds * samplesPerSecond)
        << "the beat stumbles when it begins anew";
    float largestStep = 0;
    for (std::size_t i = 2; i < song.size(); ++i)
        largestStep = std::max(largestStep, std::abs(song[i] - song[i - 2]));
    EXPECT_GT(*std::max_element(song.begin(), song.begin() + 2000), 0.02f)
        << "the last notes don't ring on when the song begins anew";
    EXPECT_LE(std::abs(song[0] - song[song.size() - 2]), largestStep)
        << "it clicks when it begins anew";
    EXPECT_LT(largestStep, 0.1f * *std::ranges::max_element(song)) << "a note clicks at its end";
}

TEST_F(Music, namesTheLineThatStopsTheBuild)
{
    const std::string verse = "section verse\nharmony | F |\n";
    const std::string faults[] = {
        band,                                // no section
        band + "section verse\ntune | c4 |", // no harmony
        band + verse,                        // no notes
        band + verse + "tune | h4 |",
        band + "play verse verse\n" + verse + "tune | h4 |",
        band + verse + "tune | 0 |",
        band + verse + "tune | c4 | | c4 |",
        band + verse + "tune |",
        band + verse + "tuna | c4 |",
        band + "section verse\nharmony | H |\ntune | c4 |",
        "tempo 0\n" + band + verse + "tune | c4 |",
        "part tune organ 4 1 0\n" + band + verse + "tune | c4 |",
        "louder\n" + band + verse + "tune | c4 |",
        "like song\n" + band + verse + "tune | c4 |",
        "like nothing\n" + band + verse + "tune | c4 |",
    };
    write("music/instruments.txt", organ);
    for (const std::string& fault : faults) {
        write("music/song.score", fault);
        problems = {};
        makeMusic(gamedata, data, problems);
        EXPECT_TRUE(onlyFaultIsIn(".score")) << fault;
    }

    write("music/instruments.txt", organ + organ);
    write("music/song.score", band + verse + "tune | c4 |");
    problems = {};
    makeMusic(gamedata, data, problems);
    EXPECT_TRUE(onlyFaultIsIn("instruments.txt:3"));

    write("music/instruments.txt", "instrument trumpet release 0.1");
    write("music/song.score", band + verse + "tune | c4 |");
    problems = {};
    makeMusic(gamedata, data, problems);
    EXPECT_TRUE(onlyFaultIsIn("song.score"));
}

}
}
