/*
 * Converts between BMP files and KImage pixels. Decoding runs in stages that depend on each other:
 * the header gives size, depth and data offset, the palette uses these, and the pixel stage picks
 * a row reader or the run decoder. Reads go through a bounds-checked reader that remembers a
 * failure, so most steps need no check of their own. Encoding builds the headers and rows directly
 * in the output string.
 */
#include "platform/drawing/KImageHandlerBmp.h"

#include "platform/KTSL.h"
#include "platform/drawing/KImage.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <utility>

namespace {

constexpr std::size_t fileHeaderSize = 14;
constexpr std::size_t coreHeaderSize = 12;
constexpr std::size_t infoHeaderSize = 40;
constexpr std::int64_t maxSide = 8192; // the same limit as in the host's decoder

// Red takes the lowest byte. The arguments are not masked, so each must already be within 0 to 255
// or it spills into its neighbour.
constexpr std::uint32_t pixel(std::uint32_t r, std::uint32_t g, std::uint32_t b,
                              std::uint32_t a = 255)
{
    return r | g << 8 | b << 16 | a << 24;
}

// Reads little-endian numbers from a file. A read past the end returns 0 and marks the reader as
// failed.
class Bytes {
public:
    explicit Bytes(std::string_view data) : data(data) {}

    std::uint32_t get(std::size_t offset, int size)
    {
        // The offset is compared first, because the subtraction would wrap around for an offset
        // past the end.
        if (offset > data.size() || data.size() - offset < static_cast<std::size_t>(size)) {
            hasFailed = true;
            return 0;
        }
        std::uint32_t value = 0;
        // Starting from the last byte puts the first one lowest: 42 4D in hexadecimal becomes
        // 0x4D42. The cast keeps bytes above 127 from being sign-extended.
        for (int i = size - 1; i >= 0; --i)
            value = value << 8 | static_cast<unsigned char>(data[offset + i]);
        return value;
    }

    bool failed() const { return hasFailed; }

private:
    std::string_view data;
    bool hasFailed = false;
};

class Decoder {
public:
    explicit Decoder(std::string_view data) : file(data) {}

    // The order matters, as each stage uses fields set by the one before. The last test catches a
    // run decoder that stopped because the data ended.
    bool decode() { return readHeader() && readPalette() && readPixels() && !file.failed(); }

    std::int64_t width = 0;
    std::int64_t rows = 0;
    bool hasAlpha = false;
    KImage::Pixels pixels;

private:
    enum Compression : std::uint32_t { none, rle8, rle4, bitFields };

    bool readHeader()
    {
        if (file.get(0, 2) != ('B' | 'M' << 8))
            return false;

        dataStart = file.get(10, 4);
        headerSize = file.get(14, 4);
        std::int64_t height;
        if (headerSize == coreHeaderSize) {
            width = file.get(18, 2);
            // The short header has 16-bit sizes and no compression field, so compression keeps its
            // initial value of none.
            height = static_cast<std::int16_t>(file.get(20, 2));
            depth = file.get(24, 2);
        } else if (headerSize >= infoHeaderSize) {
            width = static_cast<std::int32_t>(file.get(18, 4));
            height = static_cast<std::int32_t>(file.get(22, 4));
            depth = file.get(28, 2);
            compression = file.get(30, 4);
        } else {
            return false;
        }
        // A negative height marks rows stored from top to bottom. The value is held in 64 bits, so
        // even the lowest 32-bit number has an absolute value here, which the limit below then
        // rejects.
        isTopDown = height < 0;
        rows = std::abs(height);
        return !file.failed() && width > 0 && width <= maxSide && rows > 0 && rows <= maxSide;
    }

    // The palette fills the space between header and pixels, so it may be shorter than the depth
    // allows.
    bool readPalette()
    {
        // Deeper pixels carry their own colours. For the rest, 1 << depth is at most 256, the size
        // of the palette array.
        if (depth > 8)
            return true;

        const std::size_t entrySize = headerSize == coreHeaderSize ? 3 : 4;
        const std::size_t start = fileHeaderSize + headerSize;
        // At least one entry must fit. This also rejects a data offset inside the headers, for
        // which the subtraction below would wrap.
        if (dataStart < start + entrySize)
            return false;

        // With a 40-byte header and data at 118, (118 - 54) / 4 gives 16 colours, even at 8 bits a
        // pixel where 256 would be possible.
        colours = std::min<std::size_t>(std::size_t(1) << depth, (dataStart - start) / entrySize);
        for (std::size_t i = 0; i < colours; ++i) {
            // Entries store blue first, so red ends up in the top of the three bytes. The fourth
            // byte of a long entry is skipped.
            const std::uint32_t bgr = file.get(start + i * entrySize, 3);
            palette[i] = pixel(bgr >> 16, bgr >> 8 & 255, bgr & 255);
        }
        return !file.failed();
    }

    bool readPixels()
    {
        switch (compression) {
        case none:
            return readPlain();
        case rle8:
        case rle4:
            return readRuns();
        case bitFields:
            return readBitFields();
        }
        KTSL::logMessage("BMP: unsupported compression method %d", static_cast<int>(compression));
        return false;
    }

    bool unsupportedDepth(const char* method)
    {
        KTSL::logMessage("BMP: unsupported bit depth of %d for %s", static_cast<int>(depth),
                         method);
        return false;
    }

    std::uint32_t coloured(std::uint32_t index)
    {
        // A bad index is noted here and makes the whole decode fail once the pixels are done. The
        // lookup stays inside the array because callers pass at most 255.
        isWithinPalette &= index < colours;
        return palette[index];
    }

    std::size_t imageRow(std::int64_t storedRow) const
    {
        // Files usually store the bottom row first: of 3 rows, stored row 0 belongs at 2 * width.
        return (isTopDown ? storedRow : rows - 1 - storedRow) * width;
    }

    // Calls `read` with the offset of each row and a column. Rows begin at multiples of 4 bytes.
    template <class Read>
    bool readRows(Read read)
    {
        // Three pixels of 24 bits take 72 bits, and (72 + 31) / 32 * 4 gives 12 bytes: 9 used and
        // 3 of padding.
        const std::size_t rowSize = (width * depth + 31) / 32 * 4;
        // Counts just the used bytes of the last row, so a file may leave out its final padding.
        // With 2 such rows and data at 54, this is 54 + 12 + 9 - 1 = 74.
        const std::size_t lastByte = dataStart + (rows - 1) * rowSize + (width * depth + 7) / 8 - 1;
        file.get(lastByte, 1);
        if (file.failed()) // before anything is allocated for it
            return false;

        pixels.resize(width * rows);
        for (std::int64_t row = 0; row < rows; ++row)
            for (std::int64_t column = 0; column < width; ++column)
                pixels[imageRow(row) + column] = read(dataStart + row * rowSize, column);
        return isWithinPalette;
    }

    bool readPlain()
    {
        switch (depth) {
        case 1:
        case 4:
        case 8:
            return readRows([&](std::size_t row, std::size_t column) {
                const std::size_t bit = column * depth;
                const std::uint32_t byte = file.get(row + bit / 8, 1);
                // The leftmost pixel sits in the highest bits. At depth 4, column 2 starts at bit
                // 8 and is shifted by 4, while column 3 starts at bit 12 and is shifted by 0.
                return coloured(byte >> (8 - depth - bit % 8) & ((1u << depth) - 1));
            });
        case 16:
            return read555();
        case 24:
            return readRows([&](std::size_t row, std::size_t column) {
                const std::uint32_t bgr = file.get(row + column * 3, 3);
                return pixel(bgr >> 16, bgr >> 8 & 255, bgr & 255);
            });
        case 32:
            return readBgra();
        }
        return unsupportedDepth("uncompressed data");
    }

    bool read555()
    {
        return readRows([&](std::size_t row, std::size_t column) {
            const std::uint32_t rgb = file.get(row + column * 2, 2);
            // Five bits move to the top of the byte and the low bits stay zero, so full intensity
            // becomes 248. The highest bit of the 16 is ignored.
            return pixel((rgb >> 10 & 31) << 3, (rgb >> 5 & 31) << 3, (rgb & 31) << 3);
        });
    }

    bool read565()
    {
        return readRows([&](std::size_t row, std::size_t column) {
            const std::uint32_t rgb = file.get(row + column * 2, 2);
            // Green has six bits here and reaches 252. Red needs no mask because just two bytes
            // were read.
            return pixel((rgb >> 11) << 3, (rgb >> 5 & 63) << 2, (rgb & 31) << 3);
        });
    }

    bool readBgra()
    {
        // The fourth byte is taken as real alpha, both for plain 32-bit data and for the matching
        // bit masks.
        hasAlpha = true;
        return readRows([&](std::size_t row, std::size_t column) {
            const std::uint32_t bgra = file.get(row + column * 4, 4);
            return pixel(bgra >> 16 & 255, bgra >> 8 & 255, bgra & 255, bgra >> 24);
        });
    }

    bool readXbgr()
    {
        return readRows([&](std::size_t row, std::size_t column) {
            const std::uint32_t xbgr = file.get(row + column * 4, 4);
            // The lowest byte is unused in this layout, so the pixel gets the default alpha of
            // 255.
            return pixel(xbgr >> 24, xbgr >> 16 & 255, xbgr >> 8 & 255);
        });
    }

    bool readBitFields()
    {
        using Masks = std::array<std::uint32_t, 3>; // red, green, blue
        // The masks start right after the 14 + 40 bytes of headers; in a longer info header the
        // same offsets lie within it.
        const Masks masks = {file.get(54, 4), file.get(58, 4), file.get(62, 4)};

        if (depth != 16 && depth != 32)
            return unsupportedDepth("bitfields method");
        if (depth == 16 && masks == Masks{0x7c00, 0x03e0, 0x001f})
            return read555();
        if (depth == 16 && masks == Masks{0xf800, 0x07e0, 0x001f})
            return read565();
        if (depth == 32 && masks == Masks{0x00ff0000, 0x0000ff00, 0x000000ff})
            return readBgra();
        if (depth == 32 && masks == Masks{0xff000000, 0x00ff0000, 0x0000ff00})
            return readXbgr();
        return false;
    }

    // Decodes run-length data: runs of one colour or two alternating ones, and literal stretches.
    // Skipped pixels keep the palette's first colour.
    bool readRuns()
    {
        // Both accepted depths have a palette, and readPalette guarantees it at least one colour
        // for the fill below.
        if (depth != (compression == rle8 ? 8u : 4u))
            return unsupportedDepth(compression == rle8 ? "RLE8 method" : "RLE4 method");

        pixels.assign(width * rows, palette[0]);
        std::size_t position = dataStart;
        std::int64_t column = 0, row = 0;

        // Returns the i-th palette index of those packed from the offset on.
        const auto packed = [&](std::size_t offset, std::size_t i) {
            // At depth 4 each byte holds two indices, the first of them in the high half.
            return depth == 8 ? file.get(offset + i, 1)
                              : file.get(offset + i / 2, 1) >> (i % 2 ? 0 : 4) & 15;
        };
        const auto put = [&](std::uint32_t index) {
            // The row changes when the next pixel arrives, not when the row fills up. Otherwise an
            // end-of-line code after a full row would advance twice and leave a row blank.
            if (column >= width) {
                column = 0;
                ++row;
            }
            if (row < rows)
                pixels[imageRow(row) + column++] = coloured(index);
        };

        // Past the end, reads return 0 and look like an end-of-line code, so the failure flag is
        // what ends the loop then.
        while (row < rows && !file.failed()) {
            const std::uint32_t count = file.get(position, 1);
            const std::uint32_t value = file.get(position + 1, 1);
            position += 2;

            if (count > 0) {
                // The position has already moved on, so position - 1 is the value byte. At depth 4
                // its halves alternate: a count of 5 with 0x1A gives 1, 10, 1, 10, 1.
                for (std::uint32_t i = 0; i < count && row < rows; ++i)
                    put(packed(position - 1, depth == 8 ? 0 : i % 2));
            } else if (value == 0) {
                column = 0;
                ++row;
            } else if (value == 1) {
                break;
            } else if (value == 2) {
                // Moves right and onward by two byte counts without drawing. A column beyond the
                // width wraps at the next pixel.
                column += file.get(position, 1);
                row += file.get(position + 1, 1);
                position += 2;
            } else {
                for (std::uint32_t i = 0; i < value && row < rows; ++i)
                    put(packed(position, i));
                // Literal stretches are padded to an even number of bytes: 5 pixels at depth 4
                // need 3 bytes and occupy 4.
                const std::size_t bytes = depth == 8 ? value : (value + 1) / 2;
                position += bytes + bytes % 2;
            }
        }
        return isWithinPalette;
    }

    Bytes file;
    std::size_t dataStart = 0;
    std::size_t headerSize = 0;
    std::uint32_t depth = 0; // bits a pixel
    std::uint32_t compression = none;
    bool isTopDown = false;
    std::array<std::uint32_t, 256> palette{};
    std::size_t colours = 0; // in the palette
    bool isWithinPalette = true;
};

// Writes the lowest byte first, the counterpart of Bytes::get. A size below 4 drops the upper
// bytes.
void append(std::string& file, std::uint32_t value, int size)
{
    for (int i = 0; i < size; ++i)
        file += static_cast<char>(value >> 8 * i);
}

}

bool KImageHandlerBmp::decode(std::string_view file, KImage& image)
{
    Decoder decoder(file);
    if (!decoder.decode())
        return false;

    image.setPixels(static_cast<unsigned>(decoder.width), static_cast<unsigned>(decoder.rows),
                    decoder.hasAlpha, std::move(decoder.pixels));
    return true;
}

bool KImageHandlerBmp::encode(std::string& file, const KImage& image)
{
    const std::uint32_t width = image.getImageWidth(), height = image.getImageHeight();
    const int pixelSize = image.hasAlphaChannel() ? 4 : 3;
    // Rounds up to a multiple of 4: 5 pixels of 3 bytes take 15, which becomes 16.
    const std::size_t rowSize = (std::size_t(width) * pixelSize + 3) / 4 * 4;
    const std::uint32_t dataStart = fileHeaderSize + infoHeaderSize;
    // Returning before the clear leaves the caller's string as it was.
    if (image.getPixels().empty())
        return false;

    file.clear();
    file.reserve(dataStart + rowSize * height);
    file += "BM";
    append(file, static_cast<std::uint32_t>(dataStart + rowSize * height), 4);
    append(file, 0, 4);
    append(file, dataStart, 4);
    append(file, infoHeaderSize, 4);
    append(file, width, 4);
    // A positive height announces bottom-up rows, which is why the loop below starts from the last
    // row.
    append(file, height, 4);
    append(file, 1, 2); // planes
    append(file, 8 * pixelSize, 2);
    append(file, 0, 4); // not compressed
    append(file, 0, 4);
    append(file, 2835, 4); // pixels a metre
    append(file, 2835, 4);
    append(file, 0, 4); // all colours
    append(file, 0, 4); // and all important

    // The test comes before the decrement takes effect, so the unsigned counter handles row 0 and
    // then stops.
    for (std::uint32_t row = height; row-- > 0;) {
        for (std::uint32_t column = 0; column < width; ++column) {
            const std::uint32_t rgba = image.getPixels()[std::size_t(row) * width + column];
            // Swaps red and blue into file order. With a pixel size of 3, append leaves out the
            // alpha in the top byte.
            append(file, pixel(rgba >> 16 & 255, rgba >> 8 & 255, rgba & 255, rgba >> 24),
                   pixelSize);
        }
        // Fills the row's padding with zero bytes. After the first row written, height - row is 1.
        file.resize(dataStart + (height - row) * rowSize);
    }
    return true;
}
