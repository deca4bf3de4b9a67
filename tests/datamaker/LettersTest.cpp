/*
 * Runs the font maker on short lists and checks the files that it writes. A test writes fonts.txt,
 * makes the fonts and then looks at the results: a picture with a table of its letters, a copied
 * outline font, or the one fault that was found. The real font at `comicNeue` has to be installed
 * for the tests that expect a result.
 */
#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"
#include "datamaker/Surface.h"

#include <sstream>

namespace datamaker {
namespace {

constexpr const char* comicNeue = "/usr/share/fonts/opentype/comic-neue/ComicNeue-Bold.otf";

class Letters : public GameDataFolder {
protected:
    void make(const std::string& fonts)
    {
        write("letters/fonts.txt", fonts);
        // A test may call this several times, and onlyFaultIsIn() must not count the faults of an
        // earlier call.
        problems = {};
        makeLetters(gamedata, data, problems);
    }

    // Makes the font "small", 20 pixels high, and returns its picture.
    Surface makeSmallFont()
    {
        // The remark and the empty line have to be skipped. "all" stands for the 95 characters
        // from the space to '~'.
        make("# a remark\n\npicture small 20 1 2 " + std::string(comicNeue) + " all\n");
        EXPECT_TRUE(problems.none());
        return Surface(cairo_image_surface_create_from_png(
            (data / "game/editabledirect/fonts/small.png").c_str()));
    }

    // One row of the table, with its columns in this order. x2 and y2 are the last pixels that
    // belong to the letter, so its width is x2 - x1 + 1.
    struct Letter {
        int code, x1, y1, x2, y2, advance, height, xOffset, yOffset;
    };
    std::vector<Letter> letters() const
    {
        std::istringstream table(read("game/editabledirect/fonts/small.glyphs"));
        std::string remark;
        // The first line is no row.
        std::getline(table, remark);
        std::vector<Letter> all;
        for (Letter l; table >> l.code >> l.x1 >> l.y1 >> l.x2 >> l.y2 >> l.advance >> l.height >>
                       l.xOffset >> l.yOffset;)
            all.push_back(l);
        return all;
    }
};

// A picture font is one picture with all its letters, and a list that tells where each of them is.
TEST_F(Letters, listsEveryLetterOfAPictureFont)
{
    const Surface page = makeSmallFont();
    int expected = ' ';
    for (const Letter& letter : letters()) {
        EXPECT_EQ(letter.code, expected++);
        EXPECT_GT(letter.advance, 0) << letter.code;
        EXPECT_LT(letter.x2, cairo_image_surface_get_width(page.get())) << letter.code;
        EXPECT_LT(letter.y2, cairo_image_surface_get_height(page.get())) << letter.code;
    }
    EXPECT_EQ(expected, '~' + 1) << "some letters are missing";
}

TEST_F(Letters, ofAPictureFontStandInTheMiddleOfTheirWidth)
{
    const Surface page = makeSmallFont();
    for (const Letter& letter : letters()) {
        if (letter.code < 'A' || letter.code > 'Z' || letter.code == 'Q' || letter.code == 'J')
            continue; // no capital, or one that reaches below the line

        const int width = letter.x2 - letter.x1 + 1, height = letter.y2 - letter.y1 + 1;
        EXPECT_NEAR(height, 24, 2) << letter.code; // 20 pixels and what surrounds them
        EXPECT_NEAR(letter.yOffset, -2, 1) << char(letter.code) << " is too high or too low";

        const Surface picture = makeSurface(width, height);
        // In a picture of its own, the letter's ink can be measured without its neighbours.
        copyWithMargin(page.get(), {letter.x1, letter.y1, width, height}, picture.get(), 0, 0, 0);
        const Area ink = visibleArea(picture.get());
        // With an advance of 14, an offset of -1 and ink 10 wide that begins at 3, left is 2 and
        // right is 14 - 2 - 10 = 2.
        const int left = letter.xOffset + ink.x, right = letter.advance - left - ink.width;
        EXPECT_NEAR(left, right, 3) << letter.code;
    }
}

TEST_F(Letters, copiesTheOutlineFont)
{
    make("outline ar.ttf " + std::string(comicNeue));
    EXPECT_TRUE(problems.none());
    EXPECT_EQ(std::filesystem::file_size(data / "game/editabledirect/fonts/ar.ttf"),
              std::filesystem::file_size(comicNeue));
}

TEST_F(Letters, namesWhatStopsTheBuild)
{
    make("outline ar.ttf /no/such/font.otf");
    EXPECT_TRUE(onlyFaultIsIn("/no/such/font.otf"));
    make("picture small 20 1 2 /no/such/font.otf all");
    EXPECT_TRUE(onlyFaultIsIn("/no/such/font.otf"));
    make("picture small twenty");
    EXPECT_TRUE(onlyFaultIsIn("fonts.txt"));
    // Each line is right by itself, but the second would make the same font again.
    const std::string outline = std::string("outline ar.ttf ") + comicNeue + "\n";
    make(outline + outline);
    EXPECT_TRUE(onlyFaultIsIn("fonts.txt:2"));
    const std::string picture = std::string("picture small 20 1 2 ") + comicNeue + " abc\n";
    make(picture + picture);
    EXPECT_TRUE(onlyFaultIsIn("fonts.txt:2"));

    std::filesystem::remove(gamedata / "letters/fonts.txt");
    // make() would write the list again, so the maker is called directly here.
    problems = {};
    makeLetters(gamedata, data, problems);
    EXPECT_TRUE(onlyFaultIsIn("fonts.txt"));
}

}
}
