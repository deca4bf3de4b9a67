/*
 * Renders an outline font and checks it at three levels: the static map of characters, the glyph
 * page that a face saves, and the vertices that reach the stage. The fixture fills the map before
 * a test body runs, because a face takes from it the characters to render. A test then makes a
 * face, sets its height, and measures or draws. Drawing happens inside stage.draw, and the
 * vertices are read afterwards.
 */
#include "platform/text/KTrueText.h"

#include "host/Files.h"
#include "platform/text/KText.h"
#include "support/AssetRoot.h"
#include "support/Stage.h"

#include <gtest/gtest.h>

#include <functional>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

namespace {

// The fixture makes this folder the asset root, so the faces are given the bare file name.
constexpr const char* fontFolder = "/usr/share/fonts/opentype/comic-neue/";
constexpr const char* fontFile = "ComicNeue-Regular.otf";

// Those of ASCII, the two others in the texts, and the one that stands for all that are missing.
constexpr int charactersInUse = 96 + 2 + 1;

class OutlineText : public testing::Test {
protected:
    // The map is static and outlives a test, so it is filled anew here: one test below clears it
    // and another fills it with Chinese.
    OutlineText()
    {
        // E2 82 AC is the code 20AC, and C3 A9 is E9. The null among the texts must do no harm,
        // and the tab must stay out of the map. ASCII from 20 to 7F gets in although the texts
        // hold few of its characters.
        const char* texts[] = {"ASCII \xe2\x82\xac", nullptr, "\xc3\xa9\t"};
        EXPECT_TRUE(KTrueText::initializeAsUnicode(3, texts, KTextFace::encodingUtf8));
    }

    // The left edges of the glyphs of the frame last drawn.
    std::vector<float> edges()
    {
        std::vector<float> xs;
        const std::vector<host::Vertex> vertices = stage.vertices();
        // A glyph has four vertices and the first is a left corner, so the number of edges is also
        // the number of glyphs drawn.
        for (std::size_t i = 0; i < vertices.size(); i += 4)
            xs.push_back(vertices[i].x);
        return xs;
    }

    support::Stage stage{{400, 200}};
    const support::AssetRoot root{fontFolder};
};

// Fonts render only the characters on this map, which are those of the game's texts.
TEST_F(OutlineText, TheMapHoldsEachCharacterOnce)
{
    EXPECT_EQ(KTrueText::g_nCharMap.size(), std::size_t(charactersInUse));
    EXPECT_EQ(KTrueText::g_nMaxCharPages, 3) << "each of the codes E9, 20AC and FFFD has a page";
    const std::string list = KTrueText::getListOfUnicodeChars();
    // The count comes first, in decimal, and then the codes in hexadecimal, one a line, from the
    // space at 20.
    EXPECT_EQ(list.substr(0, 9), "99\n20\n21\n");
    EXPECT_TRUE(list.ends_with("\nE9\n20AC\nFFFD\n"));
}

TEST_F(OutlineText, TheMapTakes2048CharactersAtMost)
{
    constexpr unsigned long firstChinese = 0x4e00, count = 3000;
    // These codes take three bytes each in UTF-8, so 9000 of the 12000 bytes are written and the
    // zeros left over end the text.
    std::string everything(4 * count, '\0');
    long position = 0;
    for (unsigned long code = firstChinese; code < firstChinese + count; ++code)
        KTextFace::encodeChar(KTextFace::encodingUtf8, everything.data(), position, code);
    const char* text = everything.c_str();
    // Too many characters make the call report failure, yet the map stays filled up to its limit.
    EXPECT_FALSE(KTrueText::initializeAsUnicode(1, &text, KTextFace::encodingUtf8));
    EXPECT_EQ(KTrueText::g_nCharMap.size(), 2048u);
}

// Or the rim of a letter would show beside its neighbour. This reads back what the face rendered: its table,
// and the page with a clear pixel around each glyph.
TEST_F(OutlineText, GlyphsStandApartOnTheirPages)
{
    const std::string folder = host::files::writableFolder();
    for (const long height : {9, 20, 47}) {
        KTrueText face(fontFile);
        // The height has to be set before the page is saved, as the glyphs are rendered for it.
        face.setHeightPix(height);
        const std::string name = folder + "page.bmp";
        ASSERT_TRUE(face.saveFontTableAndBitmap(folder + "table", name, 0));

        std::istringstream table(host::files::read(folder + "table"));
        std::string mark;
        int version, pages, count;
        table >> mark >> version >> pages >> count;
        EXPECT_EQ(mark, "%ktext");
        EXPECT_EQ(pages, 1);
        EXPECT_EQ(count, charactersInUse);

        const std::string page = host::files::read(name);
        // The width stands in the bytes 18 and 19 of a BMP file, and the pixels begin with byte 54.
        const int side = static_cast<unsigned char>(page[18]) | static_cast<unsigned char>(page[19])
                                                                    << 8;
        // A pixel has four bytes with alpha as the last, and the page is square, so side serves
        // for both directions. On a page 256 wide, (1, 0) lies at 54 + (255 * 256 + 1) * 4 + 3.
        const auto alpha = [&](int x, int y) { // rows are stored from the bottom
            return page[54 + ((side - 1 - y) * side + x) * 4 + 3];
        };
        int code, x1, y1, x2, y2, advance, rows, picture, xOffset, yOffset, inked = 0;
        // A row has ten numbers, and the loop ends when no further row can be read. The box of a
        // glyph runs from x1 and y1 up to, but not including, x2 and y2.
        while (table >> code >> x1 >> y1 >> x2 >> y2 >> advance >> rows >> picture >> xOffset >>
               yOffset) {
            // The rows just above and below the box, corners included, then the columns beside it.
            for (int x = x1 - 1; x <= x2; ++x)
                EXPECT_TRUE(alpha(x, y1 - 1) == 0 && alpha(x, y2) == 0) << code << " at " << height;
            for (int y = y1; y < y2; ++y)
                EXPECT_TRUE(alpha(x1 - 1, y) == 0 && alpha(x2, y) == 0) << code << " at " << height;
            // An empty page would pass the checks above, so glyphs with ink in their first or last
            // column are counted. A box without width has no such column and is left out.
            bool hasInk = false;
            for (int y = y1; y < y2; ++y)
                hasInk |= x2 > x1 && (alpha(x1, y) != 0 || alpha(x2 - 1, y) != 0);
            inked += hasInk;
        }
        // Not all 99 can be asked for, since a space has no ink.
        EXPECT_GT(inked, 90);
    }
}

// Other devices have half or twice the resolution.
TEST_F(OutlineText, ResolutionChangesThePixelsButNotTheMeasures)
{
    KTrueText normal(fontFile), half(fontFile), doubled(fontFile);
    // The resolution is chosen before the height, so that the glyphs are rendered once the scale
    // is known.
    half.setHalfResolution(true);
    doubled.setDoubleResolution(true);
    for (KTrueText* face : {&normal, &half, &doubled})
        face->setHeightPix(40);

    // Heights are whole pixels at the face's own resolution, so scaling them back can miss by a
    // little.
    EXPECT_NEAR(half.getHeightPix(), normal.getHeightPix(), 2);
    EXPECT_NEAR(doubled.getHeightPix(), normal.getHeightPix(), 2);
    EXPECT_EQ(half.getHeightPix(), 2 * half.getHeightPixNatural());
    // Seven letters, each rounded to whole pixels, may add up to a difference of several.
    EXPECT_NEAR(half.getStringWidth("Measure", 0), normal.getStringWidth("Measure", 0), 8);
    EXPECT_NEAR(doubled.getStringWidth("Measure", 0), normal.getStringWidth("Measure", 0), 8);

    // Vertices are in pixels of the device while the position is given in measures of the game, so
    // x = 100 lands near 50 at half and near 200 at double resolution. The tolerance leaves room
    // for the gap before the letter and scales too.
    const auto firstEdge = [&](KTrueText& face) {
        stage.draw([&] { face.drawStringFromLeft("I", 100, 50, 0); });
        return edges().at(0);
    };
    EXPECT_NEAR(firstEdge(normal), 100, 5);
    EXPECT_NEAR(firstEdge(half), 50, 3);
    EXPECT_NEAR(firstEdge(doubled), 200, 10);
}

TEST_F(OutlineText, AClipThatCutsNothingMovesNothingAtAnyResolution)
{
    KTrueText normal(fontFile), half(fontFile), doubled(fontFile);
    half.setHalfResolution(true);
    doubled.setDoubleResolution(true);

    for (KTrueText* face : {&normal, &half, &doubled}) {
        face->setHeightPix(20);
        const auto corners = [&](const std::function<void()>& drawing) {
            stage.draw(drawing);
            std::vector<std::pair<float, float>> points;
            for (const host::Vertex& vertex : stage.vertices())
                points.emplace_back(vertex.x, vertex.y);
            return points;
        };
        const auto plain = corners([&] { face->drawStringFromLeft("Sea bed", 100, 50, 2); });
        // The clip box spans 40 to 400 and 20 to 200, and the text starts 60 and 30 inside it.
        // That is 40 + 60 = 100 and 20 + 30 = 50, the place of the plain text.
        const auto clipped = corners([&] {
            face->drawStringClipped("Sea bed", 40, 20, 400, 200, 60, 30, 2, -1, nullptr, nullptr);
        });
        // The space has a quad as well, so seven characters make 28 vertices.
        EXPECT_EQ(plain.size(), 4u * 7);
        EXPECT_EQ(clipped, plain) << face->getHeightPixNatural();

        long left, right;
        // Character 4 is the b, whose left edge lies behind the width of the first four
        // characters, the space among them.
        EXPECT_TRUE(face->getClippedCharCoord("Sea bed", 40, 400, 60, 2, 4, left, right));
        EXPECT_NEAR(left, 100 + face->getNCharWidth("Sea bed", 4, 2), 1);
        // The way back: a point one pixel inside the b gives its index again.
        EXPECT_EQ(face->getClippedCharPos("Sea bed", 40, 400, 60, 2, left + 1, false), 4);
    }
}

// 4E2D is a Chinese character that the font lacks, and FFFD the replacement. FEFF is a mark at the start of
// some texts that is never drawn.
TEST_F(OutlineText, UnknownCharactersDrawTheReplacement)
{
    KTrueText face(fontFile);
    face.setHeightPix(20);
    // A character of the map that the font lacks counts as existing, because the replacement is
    // drawn for it.
    EXPECT_TRUE(face.doesCharExist(0x4e2d));
    EXPECT_FALSE(face.doesCharExist(0xfeff));
    EXPECT_EQ(face.getCharWidth(0x4e2d, 0), face.getCharWidth(0xfffd, 0));
    // EF BB BF is FEFF in UTF-8. The literal is split because the a would otherwise be read as a
    // further hexadecimal digit of the escape. The mark must add neither its width nor the spacing
    // of 2.
    EXPECT_EQ(face.getStringWidth("\xef\xbb\xbf"
                                  "a",
                                  2),
              face.getCharWidth('a', 2));
}

TEST_F(OutlineText, LettersMoveWithTheirOffsetAndGrowWithTheHeight)
{
    KTrueText face(fontFile);
    face.setHeightPix(20);

    const float before = face.getStringWidth("size", 0);
    stage.draw([&] { face.drawStringFromLeft("a", 0, 0, 0); });
    const float top = stage.vertices().at(0).y;
    face.addToYOffset('a', 3);
    // This code is not in the map, and the call must leave other letters alone: the a moves by
    // exactly 3.
    face.addToYOffset(0x4e2d, 3);
    stage.draw([&] { face.drawStringFromLeft("a", 0, 0, 0); });
    EXPECT_EQ(stage.vertices().at(0).y, top + 3);
    face.setHeightPix(40);
    // Twice the height should give about twice the width; 1.8 leaves room for rounding.
    EXPECT_GT(face.getStringWidth("size", 0), 1.8f * before);
}

TEST_F(OutlineText, LettersStandOnOneLineAndTailsHangBelow)
{
    KTrueText face(fontFile);
    face.setHeightPix(40);
    stage.draw([&] { face.drawStringFromLeft("Hxp", 0, 0, 0); });
    const std::vector<host::Vertex> corners = stage.vertices(); // four a letter, the lower two last
    // The vertices 2, 6 and 10 are lower corners of H, x and p. As y grows downwards, the tail of
    // the p has the greater value.
    EXPECT_NEAR(corners.at(2).y, corners.at(6).y, 1);
    EXPECT_GT(corners.at(10).y, corners.at(6).y + 3);
}

TEST_F(OutlineText, PointsAreThoseOfAScreenWith96Dots)
{
    KTrueText face(fontFile), other(fontFile);
    // A point is 1/72 inch, so 30 points are 30 * 96 / 72 = 40 pixels.
    face.setHeightPt(30);
    other.setHeightPix(40);
    EXPECT_EQ(face.getStringWidth("Measure", 0), other.getStringWidth("Measure", 0));
}

// A safeguard: the game tells which characters its texts have before it makes a face.
TEST_F(OutlineText, AFaceWithoutTextsKnowsTheFirst256Characters)
{
    // Undoes what the fixture did, so that the face below finds an empty map and has to fill it
    // itself.
    KTrueText::g_nCharMap.clear();
    const KTrueText early(fontFile);
    EXPECT_EQ(KTrueText::g_nCharMap.size(), 256u - 32 + 1)
        << "without control characters, and with the replacement";
}

// A font has eight pages for its letters, and such large ones need more.
TEST_F(OutlineText, LettersThatFindNoPageAreMissing)
{
    KTrueText face(fontFile);
    face.setHeightPix(250);
    EXPECT_TRUE(std::string(KTSL::lastMessage.data())
                    .ends_with("some characters will be missing, WARNING."));
    EXPECT_GT(face.getCharWidth('A', 0), 50);
    // The letter that got no room has no width, and with FFFD missing too there is no replacement
    // to stand in for it.
    EXPECT_EQ(face.getCharWidth(0x20ac, 0), 0);
    EXPECT_FALSE(face.doesCharExist(0xfffd)) << "a letter exists that had no room";
    stage.draw([&] { face.drawStringFromLeft("A\xe2\x82\xac", 0, 0, 0); });
    // The A is drawn and the missing letter leaves no quad behind.
    EXPECT_EQ(edges().size(), 1u);
}

TEST_F(OutlineText, WithoutAFontThereIsNothing)
{
    KTrueText face("missing.otf");
    EXPECT_FALSE(face.loadFontFile("missing.otf"));
    // Setting a height, measuring and drawing must all be harmless without a font, and give zero
    // or nothing.
    face.setHeightPix(20);
    EXPECT_EQ(face.getHeightPix(), 0);
    EXPECT_EQ(face.getStringWidth("a", 0), 0);
    EXPECT_EQ(face.getMultilineHeight("a", 0, 9, 0, 0, 0, 20), 0);
    stage.draw([&] { face.drawStringFromLeft("a", 0, 0, 0); });
    EXPECT_TRUE(edges().empty());

    // The same face can load a font afterwards and measures at once, with no second call of
    // setHeightPix.
    EXPECT_TRUE(face.loadFontFile(fontFile)) << "no font can come later";
    EXPECT_GT(face.getStringWidth("a", 0), 0);
}

}
