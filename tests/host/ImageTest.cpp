#include "host/drawing/Image.h"

#include <gtest/gtest.h>

#include <SDL_image.h>

#include <cstring>

using host::Image;

namespace {

using Pixels = std::vector<std::uint8_t>;

std::optional<Image> decode(const std::string& file)
{
    return host::decodeImage({reinterpret_cast<const std::uint8_t*>(file.data()), file.size()});
}

TEST(Image, PngKeepsEveryLayout)
{
    const Image pictures[] = {
        {3, 2, 1, {0, 50, 100, 150, 200, 255}},
        {2, 1, 3, {255, 0, 10, 20, 30, 40}},
        {2, 1, 4, {255, 0, 10, 0, 20, 30, 40, 128}}, // hidden colours stay
    };
    for (const Image& picture : pictures) {
        const auto decoded = decode(host::encodePng(picture));
        ASSERT_TRUE(decoded) << picture.channels;
        EXPECT_EQ(decoded->width, picture.width);
        EXPECT_EQ(decoded->height, picture.height);
        EXPECT_EQ(decoded->channels, picture.channels);
        EXPECT_EQ(decoded->pixels, picture.pixels);
    }
}

TEST(Image, GreyPngsKeepTheirTransparentColour)
{
    // Two pixels at 4, 8 and 16 bits: grey 0x33, which is the transparent colour, and grey 0xCC.
    const std::string_view files[] = {
        "89504e470d0a1a0a0000000d494844520000000200000001040000000014b9cd570000000274524e530003ef9a"
        "9c820000000a49444154789c63b00100003e003d2a2e14e20000000049454e44ae426082",
        "89504e470d0a1a0a0000000d4948445200000002000000010800000000d14920560000000274524e530033c943"
        "ac2e0000000b49444154789c63303e030001350100eeb3d6710000000049454e44ae426082",
        "89504e470d0a1a0a0000000d494844520000000200000001100000000081d9fc150000000274524e5333333d28"
        "c91e0000000d49444154789c6330363e73060003ce01ff1138475b0000000049454e44ae426082",
    };
    for (const std::string_view digits : files) {
        std::string file;
        for (std::size_t i = 0; i < digits.size(); i += 2)
            file += char(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16));

        const auto image = decode(file);
        ASSERT_TRUE(image);
        EXPECT_EQ(host::premultiplied(*image).pixels, (Pixels{0, 0, 0, 0, 0xCC, 0xCC, 0xCC, 255}))
            << int(file[24]) << " bits";
    }
}

// Such a file was cut or damaged, and would show half a picture.
TEST(Image, APngWhoseChunksDoNotReachItsEndIsRefused)
{
    const std::string whole = host::encodePng({2, 1, 3, {255, 0, 10, 20, 30, 40}});
    for (std::size_t length = 0; length < whole.size(); ++length)
        EXPECT_FALSE(decode(whole.substr(0, length))) << length;

    for (const char* chunk : {"IHDR", "IDAT", "IEND"}) {
        for (int bit = 0; bit < 32; ++bit) {
            std::string damaged = whole;
            damaged[whole.find(chunk) - 4 + bit / 8] ^= char(1 << bit % 8);
            EXPECT_FALSE(decode(damaged)) << chunk << ", bit " << bit << " of its length";
        }
    }
}

// A picture of 2 x 2 in four colours, the top row first, as one of the other kinds of file.
std::string fileOf(int (*save)(SDL_Surface*, SDL_RWops*))
{
    Pixels pixels = {200, 0, 0, 0, 200, 0, 0, 0, 200, 90, 90, 90};
    SDL_Surface* const surface =
        SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), 2, 2, 24, 6, SDL_PIXELFORMAT_RGB24);
    std::string file(10000, '\0');
    SDL_RWops* const stream = SDL_RWFromMem(file.data(), int(file.size()));
    EXPECT_EQ(save(surface, stream), 0);
    file.resize(std::size_t(SDL_RWtell(stream)));
    SDL_RWclose(stream);
    SDL_FreeSurface(surface);
    return file;
}

std::string bmpFile()
{
    return fileOf(
        [](SDL_Surface* surface, SDL_RWops* to) { return SDL_SaveBMP_RW(surface, to, 0); });
}

std::string jpgFile()
{
    return fileOf(
        [](SDL_Surface* surface, SDL_RWops* to) { return IMG_SaveJPG_RW(surface, to, 0, 100); });
}

// The game's own pictures are PNG. Whoever replaces them may use JPG too, and BMP for masks.
TEST(Image, DecodesBmpAndJpg)
{
    const auto bmp = decode(bmpFile());
    ASSERT_TRUE(bmp);
    EXPECT_EQ(bmp->channels, 3);
    EXPECT_EQ(bmp->pixels, (Pixels{200, 0, 0, 0, 200, 0, 0, 0, 200, 90, 90, 90}));

    const auto jpg = decode(jpgFile());
    ASSERT_TRUE(jpg);
    EXPECT_EQ(jpg->width, 2);
    EXPECT_EQ(jpg->channels, 3);
}

TEST(Image, BrokenFilesAreNoPictures)
{
    const Pixels noise = [] {
        Pixels pixels(64 * 64 * 3);
        unsigned state = 1;
        for (std::uint8_t& value : pixels)
            value = std::uint8_t((state = state * 1103515245 + 12345) >> 16);
        return pixels;
    }();
    for (const std::string& whole : {host::encodePng({64, 64, 3, noise}), bmpFile(), jpgFile()}) {
        for (std::size_t length = 0; length + 1 < whole.size(); length += 1 + whole.size() / 40)
            decode(whole.substr(0, length)); // no crash, whatever comes out
        EXPECT_FALSE(decode(whole.substr(0, 20)));
        EXPECT_FALSE(decode("x" + whole));
    }
    EXPECT_FALSE(decode(host::encodePng({64, 64, 3, noise}).substr(0, 4000)));
    EXPECT_FALSE(decode(""));
    EXPECT_FALSE(host::decodeImage("missing.png"));
}

// The claim stands in the header; nothing may be unpacked to find out.
TEST(Image, RefusesPicturesThatClaimTooMuch)
{
    EXPECT_TRUE(decode(host::encodePng({8192, 1, 1, Pixels(8192)})));
    EXPECT_FALSE(decode(host::encodePng({8193, 1, 1, Pixels(8193)})));

    std::string bmp = bmpFile();
    const std::int32_t sides[] = {60000, -60000};
    std::memcpy(bmp.data() + 18, sides, sizeof sides);
    EXPECT_FALSE(decode(bmp));
}

// The decoders pass over much before they come to the size, and the check must find the same one. Or a
// picture that is too large would get past it.
TEST(Image, ReadsTheSizeWhereTheDecoderDoes)
{
    const std::string jpg = jpgFile();
    const std::size_t frame = jpg.find("\xFF\xC0");
    const std::string_view before[] = {
        "\xFF",                          // a fill byte
        "words",                         // no segment at all
        "\xFF\xD0\xFF\x01",              // markers without a length
        {"\xFF\x00\xFF\xFE\x00\x00", 6}, // a comment shorter than its own length
        {"\xFF\xFE\x00\x0C\xFF\xC0\x00\x11\x08\x00\x10\x00\x10\x03", 14}, // a frame in a comment
    };
    for (const std::string_view bytes : before) {
        std::string file = jpg;
        file.insert(frame, bytes);
        EXPECT_TRUE(decode(file)) << testing::PrintToString(bytes);
        file[frame + bytes.size() + 7] = '\x2E'; // now 11,778 pixels wide
        EXPECT_FALSE(decode(file)) << testing::PrintToString(bytes);
    }

    // 16 x 16 stands where the size of most files is.
    std::string png = host::encodePng({8193, 1, 1, Pixels(8193)});
    png.insert(8, std::string("\0\0\0\x08"
                              "abCd\0\0\0\x10\0\0\0\x10\xC9\xCF\x22\x1C",
                              20));
    EXPECT_FALSE(decode(png));
}

TEST(Image, PremultipliesEveryLayout)
{
    EXPECT_EQ(host::premultiplied({1, 1, 1, {77}}).pixels, (Pixels{77, 77, 77, 255}));
    EXPECT_EQ(host::premultiplied({1, 1, 3, {1, 2, 3}}).pixels, (Pixels{1, 2, 3, 255}));
    EXPECT_EQ(
        host::premultiplied({3, 1, 4, {200, 100, 0, 255, 255, 100, 1, 128, 9, 9, 9, 0}}).pixels,
        (Pixels{200, 100, 0, 255, 128, 50, 1, 128, 0, 0, 0, 0}));
}

}
