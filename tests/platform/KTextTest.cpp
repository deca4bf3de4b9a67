/*
 * Checks text drawing with bitmap fonts by recording the blits instead of showing them. An
 * artificial font has round widths and a picture laid out by character code, so a recorded source
 * can be turned back into its letter and each pen position worked out by hand. The fixture joins
 * the face and the recorder; its helpers read the record as lines or as pen positions and then
 * empty it, so a second look needs a second drawing. Further tests cover wrapping, clipping,
 * cursor places, extended tables that need global switches, and numbered file names.
 */
#include "platform/text/KText.h"

#include "support/RecordingGraphic.h"

#include <gtest/gtest.h>

#include <map>
#include <string>
#include <vector>

using support::RecordingGraphic;

namespace {

// Every letter is 8 wide and moves the pen by 10, a blank by 5; the picture has them in the order of
// their codes, so a test can read back what was drawn.
std::vector<KFont> letters()
{
    std::vector<KFont> table;
    for (short code = ' '; code <= '~'; ++code) {
        const short left = static_cast<short>((code - ' ') * 8);
        // x2 and y2 are the last pixels inside the letter, so a width of 8 gives left + 7 and a
        // height of 12 gives 11.
        table.push_back({.code = code,
                         .x1 = left,
                         .y1 = 0,
                         .x2 = static_cast<short>(left + 7),
                         .y2 = 11,
                         .advance = static_cast<short>(code == ' ' ? 5 : 10),
                         .height = 12,
                         .yOffset = 3});
    }
    table.push_back({});
    return table;
}

class BitmapText : public testing::Test {
protected:
    BitmapText()
    {
        // The temporary table lives only until the end of this statement, which is enough as the
        // face makes its own copy.
        face.setFontTable(letters().data());
        face.setKGraphic(&picture, 0);
    }

    struct Line {
        std::string text;
        float x, y;
        bool operator==(const Line&) const = default;
        friend void PrintTo(const Line& line, std::ostream* out)
        {
            *out << '"' << line.text << "\" at " << line.x << ", " << line.y;
        }
    };

    // What was drawn since the last call: the glyphs of each height as one line, without its blanks.
    std::vector<Line> drawn()
    {
        std::vector<Line> lines;
        for (const support::Blit& blit : picture.blits) {
            // Reverses the layout of letters(): a source that begins at 520 gives 32 + 65 = 97,
            // the code of an a.
            const auto code = static_cast<char>(' ' + static_cast<int>(blit.values[0]) / 8);
            // values[4] and values[5] are the place on the screen. A blank can begin a line too,
            // which then has its place but no text yet.
            if (lines.empty() || lines.back().y != blit.values[5])
                lines.push_back({"", blit.values[4], blit.values[5]});
            if (code != ' ')
                lines.back().text += code;
        }
        picture.blits.clear();
        return lines;
    }

    std::vector<float> pens()
    {
        std::vector<float> xs;
        for (const support::Blit& blit : picture.blits)
            xs.push_back(blit.values[4]);
        picture.blits.clear();
        return xs;
    }

    KText face;
    RecordingGraphic picture;
};

using Pens = std::vector<float>;

TEST_F(BitmapText, MeasuresOneLine)
{
    constexpr int space = 1; // after each letter
    EXPECT_EQ(face.getHeightPix(), 12);
    EXPECT_EQ(face.getStringWidth("ab", space), 10 + space + 10) << "the last letter has space too";
    EXPECT_EQ(face.getStringWidth("ab", space, 2), 2 * (10 + space + 10)) << "at double size";
    EXPECT_EQ(face.getStringWidth("", space), 0);
    // Unlike the width of a whole string, this counts the space after the last letter as well: 2 *
    // 11 = 22 instead of 21.
    EXPECT_EQ(face.getNCharWidth("abc", 2, space), 2 * (10 + space));
    EXPECT_EQ(face.getCharWidth('a', space), 10 + space);
    EXPECT_EQ(face.getCharWidth(0x4e2d, space), 0) << "a letter that the font lacks has a width";
}

TEST_F(BitmapText, PlacesTheLettersOfOneLine)
{
    face.drawStringFromLeft("a b", 7, 9, 1);
    EXPECT_EQ(pens(), (Pens{7, 18, 24}));
    // Widens each blank from 5 to 9. The pen keeps its fractions and is rounded only for drawing:
    // the blank at 17.5 is drawn at 18, but the b follows at 17.5 + 9 + 0.5 = 27.
    face.setSpaceAdjustment(4);
    face.drawStringFromLeft("a b", 7, 9, 0.5f);
    EXPECT_EQ(pens(), (Pens{7, 18, 27})) << "letters stand between pixels";
    face.drawStringFromLeftF("a b", 7, 9, 0, 0.5f);
    EXPECT_EQ(pens(), (Pens{7, 12, 16.5f}));
    // From the right the b is drawn first and the adjustment of blanks doesn't count: 100 - 11 =
    // 89, then 89 - 6 = 83 for the blank and 83 - 11 = 72 for the a.
    face.drawStringFromRight("a b", 100, 9, 1);
    EXPECT_EQ(pens(), (Pens{89, 83, 72})) << "the blank has another width";
    face.drawStringFromRightF("ab", 99.5f, 9, 0);
    EXPECT_EQ(pens(), (Pens{89.5f, 79.5f}));
    face.drawStringCentered("ab", 0, 100, 9, 1);
    EXPECT_EQ(pens(), (Pens{39, 50})) << "it was rounded up";
    face.drawStringCenteredF("ab", 0, 100, 9, 1);
    EXPECT_EQ(pens(), (Pens{39.5f, 50.5f}));
}

// The game makes texts of its numbers first.
TEST_F(BitmapText, WritesNumbersToo)
{
    face.drawStringFromLeft(-1234567890123456789L, 0, 9, 0);
    EXPECT_EQ(drawn(), (std::vector<Line>{{"-1234567890123456789", 0, 9}}));
}

TEST_F(BitmapText, ALetterIsCutOutOfItsPictureTintedAndZoomed)
{
    face.setBlend(0.5f);
    face.setColor(1, 0.5f, 0, 1);
    face.setAlphaMode(0);
    face.drawStringFromLeftF("!", 20, 30, 0, 2);
    ASSERT_EQ(picture.blits.size(), 1u);
    // The source, the place, no angle, the zoom and the blend, no flips, and the top left as its centre.
    const support::Blit expected{
        "blitAlphaRectFxF", {8, 0, 16, 12, 20, 30, 0, 2, 0.5f, 0, 0, -4, -6}, {1, 0.5f, 0, 1}, 0};
    // The source runs from 8 to 16, one past the x2 of 15 in the table. The centre is half the
    // letter's size of 8 x 12, negated.
    EXPECT_EQ(picture.blits[0], expected);
}

TEST_F(BitmapText, LettersMoveDownAndApartByTheOffsetsOfTheirPicture)
{
    constexpr int down = 2, apart = 6, zoom = 2;
    face.setUseYOffset(true); // that of each letter, which is 3, counts too
    face.setYOffset(0, down);
    face.setGlobalKerning(0, apart);

    face.drawStringFromLeftF("ab", 0, 30, 0, zoom);
    // The zoom applies to both offsets but not to the place itself: 30 + 2 * (3 + 2) = 40.
    EXPECT_EQ(drawn(), (std::vector<Line>{{"ab", 0, 30 + zoom * (3 + down)}}));
    face.drawStringFromLeftF("ab", 0, 30, 0, zoom);
    EXPECT_EQ(pens(), (Pens{0, zoom * (10 + apart)}));
}

TEST_F(BitmapText, IsMeasuredEvenWithoutItsPicture)
{
    face.setKGraphic(nullptr, 0);
    face.drawStringFromLeft("ab", 0, 30, 0); // draws nothing, and doesn't crash
    EXPECT_EQ(face.getStringWidth("ab", 0), 10 + 10);
}

TEST_F(BitmapText, TablesKeepTheFirstRecordOfACode)
{
    std::vector<KFont> table = {{.code = 'A', .advance = 1},
                                {.code = 0x4e2d, .advance = 2},
                                {.code = 'A', .advance = 3},
                                {}};
    face.setFontTable(table.data());
    table[0].advance = 9; // the face has its own copy
    EXPECT_EQ(face.getCharWidth('A', 0), 1);
    EXPECT_EQ(face.getCharWidth(0x4e2d, 0), 2);
    EXPECT_EQ(face.getCharTableIndex(0x4e2d), 1);
    EXPECT_EQ(face.getCharTableIndex('B'), -1);

    face.setFontTable(nullptr);
    EXPECT_FALSE(face.doesCharExist('A'));
    EXPECT_EQ(face.getMultilineHeight("A", 0, 100, 0, 0, 0, 20), 0);
    EXPECT_FALSE(face.loadFontBitmap("font.png", 8));
    EXPECT_EQ(face.getKGraphicPtr(8), nullptr);
}

// Style 0 is left, 1 right and 2 centred.
TEST_F(BitmapText, WrapsLines)
{
    // With letters of 10 and a blank of 5, "ab cd" is 45 wide and fits into 45 but not into 44.
    // Blanks at such a break vanish, while a line feed adds a line even if nothing stands on it. A
    // word wider than the column is split, a line takes at least one character however narrow the
    // column is, and a column of no width doesn't wrap.
    const struct {
        const char* name;
        const char* text;
        // Centred lines are rounded up, whereas drawStringCentered rounds down: (35 - 30) / 2 =
        // 2.5 gives 3 here.
        long x1, x2, style;
        std::vector<Line> lines;
        long height; // at 20 a line
    } cases[] = {
        {"fits", "ab cd", 0, 45, 0, {{"abcd", 0, 0}}, 20},
        {"blanks at the break go", "ab   cd", 0, 44, 0, {{"ab", 0, 0}, {"cd", 0, 20}}, 40},
        {"right", "abc d", 10, 45, 1, {{"abc", 15, 0}, {"d", 35, 20}}, 40},
        {"centred, rounded up", "abc  d", 0, 35, 2, {{"abc", 3, 0}, {"d", 13, 20}}, 40},
        {"paragraphs", "a\n\nb\n", 0, 99, 0, {{"a", 0, 0}, {"b", 0, 40}}, 80},
        {"no text is a line", "", 0, 99, 0, {}, 20},
        {"control characters go", "a\r\tb", 0, 99, 0, {{"ab", 0, 0}}, 20},
        {"a word that is too wide",
         "a bcdef g",
         0,
         30,
         0,
         {{"a", 0, 0}, {"bcd", 0, 20}, {"ef", 0, 40}, {"g", 0, 60}},
         80},
        {"a blank before a word that fits alone",
         " abc d",
         0,
         30,
         0,
         {{"abc", 0, 20}, {"d", 0, 40}},
         60},
        {"a column for less than a letter", "ab", 0, 3, 0, {{"a", 0, 0}, {"b", 0, 20}}, 40},
        {"no column", "ab cd", 50, 50, 0, {{"abcd", 50, 0}}, 20},
        {"anywhere", "ab cd", 0, 30, 4, {{"ab", 0, 0}, {"cd", 0, 20}}, 40},
        {"anywhere in narrow columns",
         "ab cd",
         0,
         1,
         5,
         {{"a", 0, 0}, {"b", 0, 20}, {"", 0, 40}, {"c", 0, 60}, {"d", 0, 80}},
         100},
    };
    for (const auto& test : cases) {
        face.drawMultiline(test.text, test.x1, test.x2, 0, test.style, 0, 20);
        EXPECT_EQ(drawn(), test.lines) << test.name;
        // The top is 7 here and 0 above, as the result is a height and must not depend on it.
        EXPECT_EQ(face.getMultilineHeight(test.text, test.x1, test.x2, 7, test.style, 0, 20),
                  test.height)
            << test.name;
    }

    EXPECT_EQ(face.getMultilineWidth("abc d", 0, 35, 0, 0, 0, 20), 3 * 10) << "not the widest line";
}

TEST_F(BitmapText, TheSpaceBetweenLettersDecidesWhatFitsIntoALine)
{
    constexpr long lineHeight = 20;
    const auto justWide = static_cast<long>(face.getStringWidth("abc", 4));
    EXPECT_EQ(face.getMultilineHeight("abc", 0, justWide, 0, 0, 4, lineHeight), lineHeight);
    EXPECT_EQ(face.getMultilineHeight("abc", 0, justWide - 1, 0, 0, 4, lineHeight), 2 * lineHeight);
    // A negative space counts after the last letter too: 3 * (10 - 2) = 24 is enough, although 10
    // - 2 + 10 - 2 + 10 makes 26.
    EXPECT_EQ(face.getMultilineHeight("abc", 0, 3 * 8, 0, 0, -2, lineHeight), lineHeight)
        << "letters that overlap were wrapped";
}

TEST_F(BitmapText, TheSpaceBetweenLinesCountsInTheirHeight)
{
    face.setYSpacing(3);
    // A line height of -1 stands for the font's own 12. The spacing of 3 lies between lines and
    // isn't added after the last.
    EXPECT_EQ(face.getMultilineHeight("a b c", 0, 10, 50, 0, 0, -1), 3 * 12 + 2 * 3);
}

TEST_F(BitmapText, AnEndlessParagraphIsCut)
{
    constexpr unsigned longestParagraph = 4093;
    const std::string endless(5000, 'a');
    // The column has room for all 5000 letters, so the lower count comes from the limit and not
    // from wrapping.
    face.drawMultiline(endless.c_str(), 0, 100000, 0, 0, 0, 20);
    EXPECT_EQ(picture.blits.size(), longestParagraph);
}

TEST_F(BitmapText, JustifiedLinesFillTheColumnButForTheLast)
{
    // The two blanks share the 10 pixels left over and grow from 5 to 10 each. The last line, ddd,
    // keeps its natural places.
    face.drawMultiline("a b c ddd", 0, 50, 0, 3, 0, 20); // 40 of 50 pixels, with two blanks
    EXPECT_EQ(pens(), (Pens{0, 10, 20, 30, 40, 0, 10, 20}));

    // Without blanks the letters themselves move apart: 9 pixels over three gaps give steps of 13.
    face.drawMultiline("abcdef", 0, 49, 0, 4, 0, 20); // 40 of 49, with three gaps
    EXPECT_EQ(pens(), (Pens{0, 13, 26, 39, 0, 10}));

    face.drawStringFromLeft("a b", 0, 0, 0);
    EXPECT_EQ(pens(), (Pens{0, 10, 15})) << "a later text has the blanks of the justified one";
}

struct CursorCalls {
    std::vector<std::vector<float>> calls;
    static void record(KTextFace*, void* data, long phase, float left, float top, float right,
                       float bottom)
    {
        static_cast<CursorCalls*>(data)->calls.push_back(
            {static_cast<float>(phase), left, top, right, bottom});
    }
};

TEST_F(BitmapText, ClipsGlyphsAtTheRectangle)
{
    // From -5 on in a rectangle of 20 x 8: half of the a, the b whole, some of the c, nothing else.
    face.drawStringClipped("abcd", 100, 50, 120, 58, -5, -2, 0, -1, nullptr, nullptr);
    // The a covers 95 to 103 and loses 5 pixels on the left; the c covers 115 to 123 and loses 3
    // on the right. The letters begin at a height of 48, so 2 rows go at the top and 2 at the
    // bottom. What is cut from the source also moves the place, or the rest of the letter would
    // jump.
    ASSERT_EQ(picture.blits.size(), 3u);
    const auto cut = [&](int i) {
        const std::vector<float>& v = picture.blits[i].values;
        return std::vector<float>(v.begin(), v.begin() + 6);
    };
    const float a = ('a' - ' ') * 8, b = a + 8, c = b + 8;
    EXPECT_EQ(cut(0), (std::vector<float>{a + 5, 2, a + 8, 10, 100, 50}));
    EXPECT_EQ(cut(1), (std::vector<float>{b, 2, b + 8, 10, 105, 50}));
    EXPECT_EQ(cut(2), (std::vector<float>{c, 2, c + 5, 10, 115, 50}));
}

// The cursor is told before and after its letter is drawn, and after the whole text.
TEST_F(BitmapText, TheCursorHasAPlaceAtEachLetterAndAtTheEnd)
{
    CursorCalls cursor;
    face.drawStringClipped("ab", 100, 50, 200, 90, 0, 0, 0, 1, CursorCalls::record, &cursor);
    // The box is that of the letter's picture, 8 x 12 from the pen at 110, and not its advance of
    // 10. The first number is the phase.
    const std::vector<std::vector<float>> onB = {
        {0, 110, 50, 118, 62}, {1, 110, 50, 118, 62}, {2, 110, 50, 118, 62}};
    EXPECT_EQ(cursor.calls, onB);

    cursor.calls.clear();
    face.drawStringClipped("ab", 100, 50, 200, 90, 0, 0, 0, 2, CursorCalls::record, &cursor);
    ASSERT_EQ(cursor.calls.size(), 3u) << "the end of the text has no place for the cursor";
    EXPECT_EQ(cursor.calls[0][1], 120);
}

// The text begins at 100 + 3, with 2 pixels of space after each letter.
TEST_F(BitmapText, FindsThePlaceOfACharacter)
{
    long left, right;
    EXPECT_TRUE(face.getClippedCharCoord("ab", 100, 0, 3, 2, 1, left, right));
    EXPECT_EQ(left, 100 + 3 + 10 + 2);
    EXPECT_EQ(right, left + 10);
    EXPECT_TRUE(face.getClippedCharCoord("ab", 100, 0, 3, 2, 2, left, right))
        << "the end of the text has no place";
    EXPECT_FALSE(face.getClippedCharCoord("ab", 100, 0, 3, 2, 3, left, right));
    // A failed search still writes left, namely the edge that was passed in, so only the return
    // value tells that there is no such place.
    EXPECT_EQ(left, 100);
}

// The text begins at 100 + 3, with 2 pixels of space after each letter. Beside the letters there is no
// character, unless the nearest is asked for.
TEST_F(BitmapText, FindsTheCharacterAtAPlace)
{
    // The a covers 103 up to but not including 113 and the b begins at 115, so 113 lies in the
    // gap. The end of the text is at 103 + 2 * 12 = 127 and counts as place 2 even when the exact
    // character is asked for.
    const struct {
        long x, nearest, exact;
    } cases[] = {{0, 0, -1}, {103, 0, 0}, {113, 1, -1}, {115, 1, 1}, {127, 2, 2}, {500, 2, -1}};
    for (const auto& test : cases) {
        EXPECT_EQ(face.getClippedCharPos("ab", 100, 0, 3, 2, test.x, true), test.nearest) << test.x;
        EXPECT_EQ(face.getClippedCharPos("ab", 100, 0, 3, 2, test.x, false), test.exact) << test.x;
    }
}

// "ab" and "cd" stand in two lines of 20, 5 pixels into the column.
TEST_F(BitmapText, FindsCharactersInSeveralLines)
{
    long x1, y1, x2, y2;
    // Index 4 is the d, as the blank dropped by the wrap still counts. It stands at 5 + 10 = 15 in
    // the second line.
    EXPECT_TRUE(face.getMultilineClippedCharCoord("ab cd", 0, 0, 30, 99, 0, 5, 0, 0, 4, x1, y1, x2,
                                                  y2, 20));
    EXPECT_EQ((std::vector<long>{x1, y1, x2, y2}), (std::vector<long>{15, 20, 25, 40}));
    // Row 39 is the last of the second line, and row 40 is already below the text.
    EXPECT_EQ(face.getMultilineClippedCharPos("ab cd", 0, 0, 30, 99, 0, 5, 0, 0, 16, 39, 20), 4);
    EXPECT_EQ(face.getMultilineClippedCharPos("ab cd", 0, 0, 30, 99, 0, 5, 0, 0, 16, 40, 20), -1);
}

TEST_F(BitmapText, LeavesOutTheLinesAboveTheRectangle)
{
    // The offset of -20 moves the first line out above the rectangle and the second to its top.
    face.drawMultilineClipped("ab cd ef", 0, 0, 30, 39, 0, 0, -20, 0, -1, nullptr, nullptr, 20);
    EXPECT_EQ(drawn(), (std::vector<Line>{{"cd", 0, 0}, {"ef", 0, 20}}));
}

// An extended table says for each letter on which picture it is, and how far the pen moves before each but
// the first. No font of the game has one.
TEST_F(BitmapText, ExtendedTablesChoosePicturesAndShiftThePen)
{
    // Changes settings that all faces share. The end of the test sets them back, since the other
    // tests expect 8-bit text and plain tables.
    KText::initializeAsUnicode(KTextFace::encodingUtf8);
    KText unicode;
    constexpr short width = 10, shift = 3, noPicture = 9;
    const KFont table[] = {{.code = 0xe9, .advance = width, .picture = 1, .xOffset = shift},
                           {.code = 'a', .advance = width, .picture = noPicture},
                           {}};
    unicode.setFontTable(table);
    unicode.setKGraphic(&picture, 1);
    unicode.setColor(1, 0.5f, 0, 1);

    const char* twoLetters = "éé";
    unicode.drawStringFromLeft(twoLetters, 0, 0, 0);
    EXPECT_EQ(picture.blits.at(0).colour, (std::array{1.0f, 0.5f, 0.0f, 1.0f}))
        << "the colour doesn't reach the second picture";
    EXPECT_EQ(pens(), (Pens{0, width + shift}));
    unicode.drawStringFromRight(twoLetters, 50, 0, 0);
    // Going left, the shift comes off together with the next letter's width: 40 - 3 - 10 = 27.
    EXPECT_EQ(pens(), (Pens{50 - width, 50 - width - shift - width}));
    EXPECT_EQ(unicode.getStringWidth(twoLetters, 0), width + shift + width);
    EXPECT_FALSE(unicode.doesCharExist('a')) << "a letter without a picture exists";

    KText::g_nKTextEncoding = KTextFace::encoding8Bit;
    KText::g_bExtendedCharData = false;
}

// The pages of a font are saved under such names.
TEST(KText, RaisesTheNumberInAFileName)
{
    // A name without a number counts as the first, so it gets a 2. Leading zeros are lost, and the
    // number before the dot is the one raised: 12.3 becomes 13.3.
    const std::map<std::string, std::string> cases = {
        {"page.png", "page2.png"},     {"page2.png", "page3.png"}, {"page9.png", "page10.png"},
        {"page009.png", "page10.png"}, {"page", "page2"},          {"12.3", "13.3"},
    };
    for (const auto& [name, next] : cases) {
        std::string raised = name;
        EXPECT_TRUE(KText::incrementIndexInName(raised));
        EXPECT_EQ(raised, next);
    }
    std::string longest(254, 'a');
    // The added 2 would make 255 characters. That is refused, and the name must stay as it was.
    EXPECT_FALSE(KText::incrementIndexInName(longest));
    EXPECT_EQ(longest.size(), 254u);
}

}
