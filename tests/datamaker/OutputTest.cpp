/*
 * Runs five makers over one small set of sources and checks that each writes its own output and
 * removes an output that no source accounts for. The table pairs each maker with a file it must
 * make and one left over from before. All leftovers are in place before the first maker runs, and
 * the checks follow the last, so a maker that deleted another's fresh file would fail here too.
 */
#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"

namespace datamaker {
namespace {

using Output = GameDataFolder;

constexpr const char* comicNeue = "/usr/share/fonts/opentype/comic-neue/ComicNeue-Bold.otf";

// Levels and skeletons have the same test beside their others.
TEST_F(Output, losesWhatHasNoSourceAnyMore)
{
    const std::string square = "<svg viewBox=\"0 0 8 8\"><path d=\"M2 2H6V6H2Z\"/></svg>";
    write("pictures/look.svg", "<svg></svg>");
    write("pictures/always/menu/button.svg", square);
    write("pictures/levels/reef/crab.svg", square);
    write("letters/fonts.txt", "outline ar.ttf " + std::string(comicNeue));
    write("strings/english.txt", "ok OK");
    write("sounds/all.txt", "effect click\nsound click length 0.1\n sine");
    write("music/instruments.txt", "instrument organ release 0.1\n sine");
    write("music/song.score", "play verse\npart tune organ c4 1 0\n"
                              "section verse\nharmony | F |\ntune | c4 |");

    const struct {
        Maker make;
        const char *made, *old;
    } kinds[] = {
        {makePictures, "game/built/graphics/reef.png", "game/built/graphics/desert.png"},
        {makeLetters, "game/editabledirect/fonts/ar.ttf", "game/editabledirect/fonts/old.png"},
        {makeStrings, "game/editabledirect/strings/english_strings.xml",
         "game/editabledirect/strings/latin_strings.xml"},
        {makeSounds, "game/built/sounds/click.wav", "game/built/sounds/clack.wav"},
        {makeMusic, "game/built/sounds/song.ogg", "game/built/sounds/march.ogg"},
    };
    // The output folder stands beside the sources, so "../data/" leads there. Without these files
    // the check for their absence would prove nothing.
    for (const auto& kind : kinds)
        write("../data/" + std::string(kind.old), "of an earlier build");
    for (const auto& kind : kinds)
        kind.make(gamedata, data, problems);

    // The message is evaluated only if the assertion fails, when there is a first line to show.
    ASSERT_TRUE(problems.none()) << problems.lines()[0];
    for (const auto& kind : kinds) {
        EXPECT_TRUE(std::filesystem::exists(data / kind.made)) << kind.made;
        EXPECT_FALSE(std::filesystem::exists(data / kind.old)) << kind.old;
    }
}

}
}
