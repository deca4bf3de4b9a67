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
        problems = {};
        makeLetters(gamedata, data, problems);
    }
};

TEST_F(Letters, listsEveryLetterOfAPictureFont)
{
    make("# a remark\n\npicture small 20 1 2 " + std::string(comicNeue) + " all\n");
    ASSERT_TRUE(problems.none());

    const Surface page(cairo_image_surface_create_from_png(
        (data / "game/editabledirect/fonts/small.png").c_str()));
    std::istringstream table(read("game/editabledirect/fonts/small.glyphs"));
    std::string remark;
    std::getline(table, remark);

    int count = 0;
    for (int code, x1, y1, x2, y2, advance, height, xOffset, yOffset;
         table >> code >> x1 >> y1 >> x2 >> y2 >> advance >> height >> xOffset >> yOffset;
         ++count) {
        EXPECT_EQ(code, 32 + count);
        EXPECT_GT(advance, 0) << code;
        EXPECT_LT(x2, cairo_image_surface_get_width(page.get())) << code;
        EXPECT_LT(y2, cairo_image_surface_get_height(page.get())) << code;
        if (code >= 'A' && code <= 'Z' && code != 'Q' && code != 'J') {
            EXPECT_NEAR(y2 - y1 + 1, 24, 2) << code; // 20 pixels and what surrounds them
            EXPECT_NEAR(yOffset, -2, 1) << code;

            // The letter stands in the middle of the width that the game measures.
            const Surface letter = makeSurface(x2 - x1 + 1, y2 - y1 + 1);
            copyWithMargin(page.get(), {x1, y1, x2 - x1 + 1, y2 - y1 + 1}, letter.get(), 0, 0, 0);
            const Area ink = visibleArea(letter.get());
            const int left = xOffset + ink.x;
            EXPECT_NEAR(left, advance - left - ink.width, 3) << code;
        }
    }
    EXPECT_EQ(count, 95);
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
    const std::string outline = std::string("outline ar.ttf ") + comicNeue + "\n";
    make(outline + outline);
    EXPECT_TRUE(onlyFaultIsIn("fonts.txt:2"));
    const std::string picture = std::string("picture small 20 1 2 ") + comicNeue + " abc\n";
    make(picture + picture);
    EXPECT_TRUE(onlyFaultIsIn("fonts.txt:2"));

    std::filesystem::remove(gamedata / "letters/fonts.txt");
    problems = {};
    makeLetters(gamedata, data, problems);
    EXPECT_TRUE(onlyFaultIsIn("fonts.txt"));
}

}
}
