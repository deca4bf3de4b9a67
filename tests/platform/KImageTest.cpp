/*
 * Checks a picture class and its BMP codec by building small files byte by byte and comparing
 * whole pixel lists. Helpers join headers, palettes and pixel data into strings; the tests give
 * these to a new decoder for each call, or encode an image and look at the bytes behind the
 * header. Case tables carry names that are printed on failure. Refused files count as much as
 * readable ones, since a failed decode has to leave its target as it was.
 */
#include "platform/drawing/KImage.h"
#include "platform/drawing/KImageHandlerBmp.h"
#include "support/Bytes.h"

#include <gtest/gtest.h>

#include <initializer_list>
#include <string>

// The platform's own BMP files and resizing. The game uses neither, as the host reads its pictures.

using support::little;

namespace {

// Red is in the lowest byte and alpha in the highest, so rgba(1, 2, 3, 4) is 0x04030201. The files
// store blue, green, red instead.
constexpr std::uint32_t rgba(std::uint32_t r, std::uint32_t g, std::uint32_t b,
                             std::uint32_t a = 255)
{
    return r | g << 8 | b << 16 | a << 24;
}

constexpr std::uint32_t red = rgba(255, 0, 0), green = rgba(0, 255, 0), blue = rgba(0, 0, 255),
                        white = rgba(255, 255, 255);

std::string bytes(std::initializer_list<int> values)
{
    return {values.begin(), values.end()};
}

// `extra` stands between the header and the pixels: palette or colour masks.
std::string bmp(int width, int height, int depth, int compression, const std::string& extra,
                const std::string& pixels)
{
    // The pixels start after 14 bytes of file header, 40 of info header and whatever `extra`
    // holds. The file size, picture size and colour count stay zero, so the decoder has to manage
    // without them.
    return "BM" + little(0) + little(0) + little(54 + extra.size()) + little(40) + little(width) +
           little(height) + little(1, 2) + little(depth, 2) + little(compression) + little(0) +
           little(0) + little(0) + little(0) + little(0) + extra + pixels;
}

// Each entry is blue, green, red and a zero. With three entries, index 3 and above is out of range
// even where the depth can express it.
const std::string palette = bytes({0, 0, 255, 0, 0, 255, 0, 0, 255, 0, 0, 0}); // red, green, blue

TEST(KImageHandlerBmp, WritesRowsFromTheBottomAndPadsThem)
{
    constexpr int headerSize = 54;
    KImage image;
    std::string file;

    image.setPixels(3, 1, false, {red, green, blue});
    ASSERT_TRUE(image.encodeImage(KImage::formatBmp, file));
    EXPECT_EQ(file.substr(headerSize), bytes({0, 0, 255, 0, 255, 0, 255, 0, 0, 0, 0, 0}))
        << "three pixels of blue, green and red aren't padded to 12 bytes";

    // With alpha a pixel takes 4 bytes and needs no padding. The lower row comes first in the
    // file, and its rgba(1, 2, 3, 4) is stored as 3, 2, 1, 4.
    image.setPixels(2, 2, true, {red, green, blue, rgba(1, 2, 3, 4)});
    ASSERT_TRUE(image.encodeImage(KImage::formatBmp, file));
    EXPECT_EQ(file.substr(headerSize),
              bytes({255, 0, 0, 255, 3, 2, 1, 4, 0, 0, 255, 255, 0, 255, 0, 255}));

    KImage decoded;
    ASSERT_TRUE(KImageHandlerBmp().decode(file, decoded));
    EXPECT_EQ(decoded.getPixels(), image.getPixels());
    EXPECT_TRUE(decoded.hasAlphaChannel());

    EXPECT_FALSE(image.encodeImage(1, file)) << "it claims to know another format";
}

TEST(KImageHandlerBmp, ReadsEveryLayout)
{
    const std::string pad = bytes({0, 0});
    const auto masks = [](std::uint32_t r, std::uint32_t g, std::uint32_t b) {
        return little(r) + little(g) + little(b);
    };

    // Small indices are packed with the leftmost pixel in the highest bits: 0x40 at 1 bit gives 0
    // and 1, 0x21 at 4 bits gives 2 and 1. Channels of 5 or 6 bits are shifted up with their low
    // bits left zero, so 31 becomes 248 and 63 becomes 252. A negative height means that the top
    // row is stored first.
    const struct {
        const char* name;
        std::string file;
        KImage::Pixels pixels; // two in a row
        // True for plain 32 bits and for masks that leave the top byte free, where 0x80102030 has
        // an alpha of 128. If the masks cover the top byte, the lowest one is ignored and the
        // pixels are opaque.
        bool alpha = false;
    } cases[] = {
        {"1 bit", bmp(2, 1, 1, 0, palette, bytes({0x40, 0, 0, 0})), {red, green}},
        {"4 bits", bmp(2, 1, 4, 0, palette, bytes({0x21, 0, 0, 0})), {blue, green}},
        {"8 bits", bmp(2, 1, 8, 0, palette, bytes({2, 0, 0, 0})), {blue, red}},
        {"16 bits",
         bmp(2, 1, 16, 0, "", little(0x7fff, 2) + little(0x7c00, 2)),
         {rgba(248, 248, 248), rgba(248, 0, 0)}},
        {"24 bits",
         bmp(2, 1, 24, 0, "", bytes({3, 2, 1, 6, 5, 4}) + pad),
         {rgba(1, 2, 3), rgba(4, 5, 6)}},
        {"32 bits",
         bmp(2, 1, 32, 0, "", bytes({3, 2, 1, 9, 6, 5, 4, 0})),
         {rgba(1, 2, 3, 9), rgba(4, 5, 6, 0)},
         true},
        {"two rows from the bottom",
         bmp(1, 2, 8, 0, palette, bytes({1, 0, 0, 0, 2, 0, 0, 0})),
         {blue, green}},
        {"two rows from the top",
         bmp(1, -2, 8, 0, palette, bytes({1, 0, 0, 0, 2, 0, 0, 0})),
         {green, blue}},
        {"5-6-5 masks",
         bmp(2, 1, 16, 3, masks(0xf800, 0x07e0, 0x001f), little(0xffff, 2) + little(0x07e0, 2)),
         {rgba(248, 252, 248), rgba(0, 252, 0)}},
        {"5-5-5 masks",
         bmp(2, 1, 16, 3, masks(0x7c00, 0x03e0, 0x001f), little(0x001f, 2) + little(0x03e0, 2)),
         {rgba(0, 0, 248), rgba(0, 248, 0)}},
        {"masks with alpha",
         bmp(2, 1, 32, 3, masks(0xff0000, 0xff00, 0xff), little(0x80102030) + little(0)),
         {rgba(16, 32, 48, 128), 0},
         true},
        {"masks without alpha",
         bmp(2, 1, 32, 3, masks(0xff000000, 0xff0000, 0xff00), little(0x10203040) + little(0)),
         {rgba(16, 32, 48), rgba(0, 0, 0)}},
    };
    for (const auto& test : cases) {
        KImage image;
        ASSERT_TRUE(KImageHandlerBmp().decode(test.file, image)) << test.name;
        EXPECT_EQ(image.getPixels(), test.pixels) << test.name;
        EXPECT_EQ(image.hasAlphaChannel(), test.alpha) << test.name;

        // Four bytes less cost each file its last row or a part of it. The image still holds the
        // good pixels, so the check below shows that decode writes to it only on success.
        EXPECT_FALSE(KImageHandlerBmp().decode(
            std::string_view(test.file).substr(0, test.file.size() - 4), image))
            << test.name << " cut short";
        EXPECT_EQ(image.getPixels(), test.pixels) << test.name << " changed by a failure";
    }

    // In the 12-byte header each field after the size takes 2 bytes, and palette entries are 3
    // bytes without a filler. The pixels thus start at 14 + 12 + 2 * 3 = 32.
    const std::string core = "BM" + little(0) + little(0) + little(32) + little(12) + little(2, 2) +
                             little(1, 2) + little(1, 2) + little(8, 2) +
                             bytes({0, 0, 255, 0, 255, 0}) + bytes({1, 0, 0, 0});
    KImage image;
    ASSERT_TRUE(KImageHandlerBmp().decode(core, image));
    EXPECT_EQ(image.getPixels(), (KImage::Pixels{green, red})) << "a short header was misread";
}

TEST(KImageHandlerBmp, UnpacksRunsAndRefusesBrokenOnes)
{
    // A count and a value form a run. After a count of zero, 0 ends the line, 1 ends the picture,
    // 2 is a delta and a larger number starts a literal. Skipped pixels keep index 0, which is
    // red. In the delta case one green pixel is followed by a move of 2 right and 1 up, so the
    // blue one lands at x = 3 of the upper row.
    const struct {
        const char* name;
        int depth;
        std::string stream;
        KImage::Pixels pixels; // of 4 x 2, the last stored row first; none when it must fail
    } cases[] = {
        {"runs and line ends",
         8,
         bytes({3, 1, 0, 0, 4, 2, 0, 1}),
         {blue, blue, blue, blue, green, green, green, red}},
        {"a run over the row's end",
         8,
         bytes({6, 1, 0, 1}),
         {green, green, red, red, green, green, green, green}},
        {"a delta",
         8,
         bytes({1, 1, 0, 2, 2, 1, 1, 2, 0, 1}),
         {red, red, red, blue, green, red, red, red}},
        {"a literal with padding",
         8,
         bytes({0, 3, 1, 2, 1, 0, 1, 2, 0, 1}),
         {red, red, red, red, green, blue, green, blue}},
        {"two colours in turn",
         4,
         bytes({4, 0x12, 0, 0, 0, 3, 0x12, 0x10, 0, 1}),
         {green, blue, green, red, green, blue, green, blue}},
        {"more than the picture holds",
         8,
         bytes({255, 1, 0, 1}),
         {green, green, green, green, green, green, green, green}},
        {"no end", 8, bytes({3, 1}), {}},
        {"a literal beyond the file", 8, bytes({0, 7, 1, 1}), {}},
        {"a colour beyond the palette", 8, bytes({3, 9, 0, 1}), {}},
    };
    for (const auto& test : cases) {
        KImage image;
        const std::string file =
            bmp(4, 2, test.depth, test.depth == 8 ? 1 : 2, palette, test.stream);
        EXPECT_EQ(KImageHandlerBmp().decode(file, image), !test.pixels.empty()) << test.name;
        EXPECT_EQ(image.getPixels(), test.pixels) << test.name;
    }
}

TEST(KImageHandlerBmp, RefusesHeadersThatDontFitTheFile)
{
    const std::string rows(64, 0);
    // The huge sides overflow 32 bits when multiplied, and the smallest height has no positive
    // counterpart in an int, so neither can be handled with plain int arithmetic.
    const struct {
        const char* name;
        std::string file;
    } cases[] = {
        {"empty", ""},
        {"other magic", "PM" + bmp(2, 1, 24, 0, "", rows).substr(2)},
        {"huge", bmp(0x7fffffff, 0x7fffffff, 1, 0, palette, rows)},
        {"smallest height", bmp(2, static_cast<int>(0x80000000), 24, 0, "", rows)},
        {"no width", bmp(0, 1, 24, 0, "", rows)},
        {"no palette", bmp(2, 1, 8, 0, "", rows)},
        {"odd depth", bmp(2, 1, 7, 0, palette, rows)},
        {"runs of the wrong depth", bmp(2, 1, 4, 1, palette, rows)},
        {"unknown compression", bmp(2, 1, 24, 4, "", rows)},
        {"unknown masks", bmp(2, 1, 32, 3, little(1) + little(2) + little(3), rows)},
    };
    for (const auto& test : cases) {
        KImage image;
        EXPECT_FALSE(KImageHandlerBmp().decode(test.file, image)) << test.name;
    }
}

TEST(KImage, ResamplesByAveragingNeighbours)
{
    const auto grey = [](std::initializer_list<int> levels) {
        KImage::Pixels pixels;
        for (const int level : levels)
            pixels.push_back(rgba(level, level, level));
        return pixels;
    };
    KImage image;

    // Each result averages a pixel with its right, lower and diagonal neighbours; one outside the
    // picture is replaced by the pixel itself. The first is (0 + 20 + 60 + 80) / 4 = 40, the
    // second (40 + 40 + 100 + 40) / 4 = 55.
    image.setPixels(3, 3, false, grey({0, 20, 40, 60, 80, 100, 120, 140, 160}));
    image.resampleImageHalf(2, 2);
    EXPECT_EQ(image.getPixels(), grey({40, 55, 125, 160}))
        << "the last column and row don't repeat";

    image.setPixels(2, 1, false, grey({0, 100}));
    image.resampleImage(2, 1);
    EXPECT_EQ(image.getPixels(), grey({0, 100})) << "the same size changes something";
    // The centres of the four new pixels fall at -0.25, 0.25, 0.75 and 1.25 of the old ones. The
    // outer two are held at the edges, which gives 0, 25, 75 and 100.
    image.resampleImage(4, 2);
    EXPECT_EQ(image.getImageWidth(), 4u);
    EXPECT_EQ(image.getPixels(), grey({0, 25, 75, 100, 0, 25, 75, 100}));
    image.resampleImageHalf(3, 1);
    EXPECT_EQ(image.getImageWidth(), 4u) << "more than half isn't refused";
}

}
