/*
 * Decodes PNG, JPG and BMP pictures with SDL_image, prepares them for textures and writes PNGs.
 * Decoding first reads the format and size from the raw bytes, and a loader runs only if both are
 * acceptable. The surface then becomes tightly packed rows of one, three or four channels.
 * Premultiplying turns these into four channels, and decodeAside does both steps on a thread of
 * its own.
 */
#include "host/drawing/Image.h"

#include "host/Files.h"
#include "host/Log.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <memory>
#include <string_view>

namespace host {

namespace {

using Bytes = std::span<const std::uint8_t>;
using Loader = SDL_Surface* (*)(SDL_RWops*);

struct SurfaceDeleter {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, SurfaceDeleter>;

// What a file says about itself. Its size is checked before anything is unpacked: a small file may
// claim gigabytes.
struct Header {
    // Null means that the format is unknown or the file's structure is broken; decodeImage then
    // gives up.
    Loader load = nullptr;
    std::int64_t width = 0;
    std::int64_t height = 0;
};

// Bytes beyond the end count as 0. The result is 64 bits wide, so four bytes can't turn negative.
// The bytes 0x01 0x2C give 300.
std::int64_t bigEndian(Bytes file, std::size_t at, int count)
{
    std::int64_t value = 0;
    for (int i = 0; i < count; ++i)
        value = value << 8 | (at + i < file.size() ? file[at + i] : 0);
    return value;
}

// Copies the bytes as they stand, so it relies on a little-endian machine. The value is signed
// because a BMP's height may be negative.
std::int32_t littleEndian32(Bytes file, std::size_t at)
{
    std::int32_t value = 0;
    if (at + sizeof value <= file.size())
        std::memcpy(&value, file.data() + at, sizeof value);
    return value;
}

// The size stands in the first frame segment, behind others of any length. The decoder skips bytes
// between the segments, and any number of 0xFF before a marker, so both are skipped here too.
Header jpegHeader(Bytes file)
{
    // Starts behind the two bytes of the signature. The bound keeps the frame's fields, up to at +
    // 8, inside the file.
    for (std::size_t at = 2; at + 9 < file.size();) {
        if (file[at] != 0xFF || file[at + 1] == 0xFF || file[at + 1] == 0) {
            ++at;
            continue;
        }
        const int marker = file[at + 1];
        // The three exceptions lie in the range of the frame markers but start other segments,
        // such as the Huffman tables at 0xC4.
        const bool isFrame =
            marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
        if (isFrame)
            return {IMG_LoadJPG_RW, bigEndian(file, at + 7, 2), bigEndian(file, at + 5, 2)};

        const bool standsAlone = marker == 0x01 || (marker >= 0xD0 && marker <= 0xD7);
        at += 2;
        // The length includes its own two bytes. A segment at 2 with length 16 moves at to 4 and
        // then to 20. A smaller length than 2 counts as 2.
        if (!standsAlone)
            at += std::size_t(std::max<std::int64_t>(bigEndian(file, at, 2), 2));
    }
    return {};
}

// The decoder never returns if it runs past the end of a file, so the chunks must lead to "IEND". It
// also takes a header that follows unknown chunks; here the header must be the first one.
Header pngHeader(Bytes file)
{
    constexpr std::size_t chunkFrame = 12; // length, type and checksum
    const auto isChunk = [&](std::size_t at, const char* type) {
        return std::memcmp(&file[at + 4], type, 4) == 0;
    };
    // Starts behind the signature of 8 bytes. A header chunk with 13 bytes of data leads from 8 to
    // 33. Each step is at least 12 bytes long, so the loop ends even in a broken file.
    for (std::size_t at = 8; at + chunkFrame <= file.size();
         at += chunkFrame + std::size_t(bigEndian(file, at, 4))) {
        // The width and height are read from the fixed places 16 and 20, which is right only if
        // this chunk comes first.
        if (at == 8 && !isChunk(at, "IHDR"))
            break;
        if (isChunk(at, "IEND") && bigEndian(file, at, 4) == 0)
            return {IMG_LoadPNG_RW, bigEndian(file, 16, 4), bigEndian(file, 20, 4)};
    }
    return {};
}

// Goes by the first bytes, whatever the file is called.
Header headerOf(Bytes file)
{
    const auto startsWith = [&](std::string_view magic) {
        return file.size() >= magic.size() &&
               std::memcmp(file.data(), magic.data(), magic.size()) == 0;
    };
    if (startsWith("\x89PNG\r\n\x1A\n"))
        return pngHeader(file);
    if (startsWith("\xFF\xD8"))
        return jpegHeader(file);
    // A negative height means rows from top to bottom. It is widened before std::abs, since the
    // lowest 32-bit number has no positive counterpart.
    if (startsWith("BM"))
        return {IMG_LoadBMP_RW, littleEndian32(file, 18),
                std::abs(std::int64_t(littleEndian32(file, 22)))};
    return {};
}

// Grey pictures arrive as a palette that is a plain ramp.
bool isGrey(const SDL_Surface& surface)
{
    // With such a ramp each pixel's index is its grey value, so decodeImage can copy the bytes as
    // they are.
    const SDL_Palette* palette = surface.format->palette;
    if (!palette || surface.format->BitsPerPixel != 8 || palette->ncolors != 256)
        return false;
    for (int i = 0; i < 256; ++i) {
        const SDL_Color& colour = palette->colors[i];
        if (colour.r != i || colour.g != i || colour.b != i || colour.a != 255)
            return false;
    }
    return true;
}

// Transparency can come from the pixel format, from a colour key or from a single palette entry.
bool hasAlpha(SDL_Surface& surface)
{
    if (SDL_ISPIXELFORMAT_ALPHA(surface.format->format) || SDL_HasColorKey(&surface))
        return true;
    const SDL_Palette* palette = surface.format->palette;
    for (int i = 0; palette && i < palette->ncolors; ++i) {
        if (palette->colors[i].a != 255)
            return true;
    }
    return false;
}

// SDL_image labels the pixels of some grey PNGs with a transparent colour as RGB565. Each is really
// a byte of grey and a byte of alpha.
Image fromGreyAndAlpha(const SDL_Surface& surface)
{
    Image image{.width = surface.w, .height = surface.h, .channels = 4};
    image.pixels.reserve(std::size_t(surface.w) * std::size_t(surface.h) * 4);
    for (int y = 0; y < surface.h; ++y) {
        const auto* pixel = static_cast<const std::uint8_t*>(surface.pixels) + y * surface.pitch;
        for (int x = 0; x < surface.w; ++x, pixel += 2)
            image.pixels.insert(image.pixels.end(), {pixel[0], pixel[0], pixel[0], pixel[1]});
    }
    return image;
}

// For one or three channels. The result starts out filled with 255, so alpha needs no writing. A
// grey of 90 becomes 90, 90, 90, 255, because all three colours then read the same byte.
Image opaque(const Image& image)
{
    const std::size_t count = std::size_t(image.width) * std::size_t(image.height);
    Image result = {image.width, image.height, 4, std::vector<std::uint8_t>(count * 4, 255)};

    const int green = image.channels == 1 ? 0 : 1;
    const int blue = image.channels == 1 ? 0 : 2;
    for (std::size_t i = 0; i < count; ++i) {
        const std::uint8_t* const from = image.pixels.data() + i * std::size_t(image.channels);
        std::uint8_t* const to = result.pixels.data() + i * 4;
        to[0] = from[0];
        to[1] = from[green];
        to[2] = from[blue];
    }
    return result;
}

}

std::optional<Image> decodeImage(const std::string& path)
{
    const std::string file = files::read(path);
    return decodeImage(Bytes(reinterpret_cast<const std::uint8_t*>(file.data()), file.size()));
}

std::optional<Image> decodeImage(std::span<const std::uint8_t> file, int longestSide)
{
    const Header header = headerOf(file);
    // With a longest side of 8192, a header that claims 60,000 is refused here, before the loader
    // reserves any memory for it.
    if (!header.load || header.width < 1 || header.width > longestSide || header.height < 1 ||
        header.height > longestSide)
        return std::nullopt;

    // Left to the decoders, this could run on two threads at once.
    [[maybe_unused]] static const int formats = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);

    // The stream reads straight from the caller's bytes. The loaders leave it open, so it is
    // closed here whether or not they succeed.
    SDL_RWops* const stream = SDL_RWFromConstMem(file.data(), int(file.size()));
    Surface surface(header.load(stream));
    SDL_RWclose(stream);
    if (!surface)
        return std::nullopt;

    if (header.load == IMG_LoadPNG_RW && surface->format->BytesPerPixel == 2)
        return fromGreyAndAlpha(*surface);

    Image image{.width = surface->w, .height = surface->h, .channels = 1};
    // A grey picture with a transparent colour needs four channels; only an opaque one stays at
    // one.
    if (!isGrey(*surface) || hasAlpha(*surface)) {
        image.channels = hasAlpha(*surface) ? 4 : 3;
        const Uint32 format = image.channels == 4 ? SDL_PIXELFORMAT_RGBA32 : SDL_PIXELFORMAT_RGB24;
        if (surface->format->format != format)
            surface.reset(SDL_ConvertSurfaceFormat(surface.get(), format, 0));
        if (!surface)
            return std::nullopt;
    }

    // A surface may pad its rows: at a width of 5, RGB takes 15 bytes while the pitch can be 16.
    // Copying row by row drops the padding.
    const std::size_t rowLength = std::size_t(image.width) * std::size_t(image.channels);
    image.pixels.resize(rowLength * std::size_t(image.height));
    for (int y = 0; y < image.height; ++y)
        std::memcpy(image.pixels.data() + rowLength * std::size_t(y),
                    static_cast<const std::uint8_t*>(surface->pixels) + y * surface->pitch,
                    rowLength);
    return image;
}

Image premultiplied(Image image)
{
    if (image.channels != 4)
        return opaque(image);

    std::uint8_t* const end = image.pixels.data() + image.pixels.size();
    for (std::uint8_t* pixel = image.pixels.data(); pixel != end; pixel += 4) {
        if (pixel[3] == 255)
            continue;
        // Adding 127 rounds to the nearest: 200 at alpha 128 gives 25,727 / 255 = 100. Alpha 0
        // makes the colour 0.
        for (int channel = 0; channel < 3; ++channel)
            pixel[channel] = std::uint8_t((pixel[channel] * pixel[3] + 127) / 255);
    }
    return image;
}

std::future<std::optional<Image>> decodeAside(std::string file, int longestSide)
{
    // The task owns the file's bytes, so the caller needn't keep them. Destroying the future waits
    // for the thread to finish.
    return std::async(std::launch::async, [file = std::move(file), longestSide] {
        const Bytes bytes(reinterpret_cast<const std::uint8_t*>(file.data()), file.size());
        std::optional<Image> image = decodeImage(bytes, longestSide);
        SDL_TLSCleanup(); // frees the thread's error message
        if (image)
            image = premultiplied(std::move(*image));
        return image;
    });
}

std::string encodePng(const Image& image)
{
    // Indexed by the number of channels, so an image needs 1, 3 or 4.
    constexpr std::uint32_t formats[] = {0, SDL_PIXELFORMAT_INDEX8, 0, SDL_PIXELFORMAT_RGB24,
                                         SDL_PIXELFORMAT_RGBA32};
    // The surface borrows the image's pixels, and the cast is there because SDL takes no const
    // pointer.
    const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(
        const_cast<std::uint8_t*>(image.pixels.data()), image.width, image.height,
        image.channels * 8, image.width * image.channels, formats[image.channels]));
    if (!surface)
        return {};
    // One channel is stored as indices, so the palette must be the plain ramp that isGrey
    // recognises when the file is read again.
    if (SDL_Palette* const palette = surface->format->palette) {
        for (int i = 0; i < palette->ncolors; ++i)
            palette->colors[i] = {Uint8(i), Uint8(i), Uint8(i), 255};
    }

    // An upper bound for the size of the encoded file.
    std::string file(
        image.pixels.size() + image.pixels.size() / 100 + std::size_t(image.height) + 4096, '\0');
    SDL_RWops* const stream = SDL_RWFromMem(file.data(), int(file.size()));
    const bool isWhole = IMG_SavePNG_RW(surface.get(), stream, 0) == 0;
    // The stream's position is the number of bytes written, and it must be asked before the stream
    // closes. A failure leaves the string empty.
    file.resize(isWhole ? std::size_t(SDL_RWtell(stream)) : 0);
    SDL_RWclose(stream);
    return file;
}

bool savePng(const Image& image, const std::string& anywhere)
{
    const std::string bytes = encodePng(image);
    std::ofstream file(anywhere, std::ios::binary);
    file.write(bytes.data(), std::streamsize(bytes.size()));
    // Closing writes out what is still buffered, so a full disk may show only here. That is why
    // the state is checked afterwards.
    file.close();
    if (bytes.empty() || !file) {
        log(LogPriority::error, "picture", "could not write " + anywhere);
        return false;
    }
    return true;
}

}
