/*
 * Stores pictures, scales them and hands them to the BMP encoder. Both scalers pass a lambda to
 * one shared loop, which asks it for each new pixel and installs the result through setPixels at
 * the end. The lambdas read the old pixels and size, so neither may change before that loop is
 * done.
 */
#include "platform/drawing/KImage.h"

#include "platform/drawing/KImageHandlerBmp.h"

#include <utility>

namespace {

std::uint32_t average(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d)
{
    // Each byte is summed apart, since four of them can reach 1020 and would spill into the next
    // channel. The division rounds down.
    std::uint32_t mean = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        const auto channel = [shift](std::uint32_t pixel) { return pixel >> shift & 255; };
        mean |= (channel(a) + channel(b) + channel(c) + channel(d)) / 4 << shift;
    }
    return mean;
}

}

void KImage::setPixels(unsigned width, unsigned height, bool alpha, Pixels newPixels)
{
    const bool isWhole = newPixels.size() == std::size_t(width) * height;
    imageWidth = isWhole ? width : 0;
    imageHeight = isWhole ? height : 0;
    alphaChannel = alpha;
    pixels = isWhole ? std::move(newPixels) : Pixels{};
}

bool KImage::encodeImage(long format, std::string& file) const
{
    return format == formatBmp && KImageHandlerBmp().encode(file, *this);
}

template <class Sample>
void KImage::resample(unsigned width, unsigned height, Sample sample)
{
    // The test for pixels also covers freeImage, after which width and height are still set.
    if (width == 0 || height == 0 || pixels.empty() ||
        (width == imageWidth && height == imageHeight))
        return;

    Pixels result;
    result.reserve(std::size_t(width) * height);
    for (unsigned y = 0; y < height; ++y)
        for (unsigned x = 0; x < width; ++x)
            result.push_back(sample(x, y));
    setPixels(width, height, alphaChannel, std::move(result));
}

void KImage::resampleImage(unsigned width, unsigned height)
{
    constexpr std::int64_t one = 65536, half = one / 2; // 16.16 fixed point

    resample(width, height, [&](std::int64_t x, std::int64_t y) {
        // From 4 columns to 2 the step is 131072. For x = 1 the samples lie at 98304 and 163840,
        // which are columns 1 and 2.
        const std::int64_t sourceX = x * (imageWidth * one / width);
        const std::int64_t sourceY = y * (imageHeight * one / height);
        const auto at = [&](std::int64_t dx, std::int64_t dy) {
            std::int64_t column = (sourceX + dx) >> 16;
            std::int64_t row = (sourceY + dy) >> 16;
            // At x = 0 the left sample would be column -1, so the unshifted position is used
            // instead.
            if (column < 0 || column >= imageWidth || row < 0 || row >= imageHeight) {
                column = sourceX >> 16;
                row = sourceY >> 16;
            }
            return pixels[row * imageWidth + column];
        };
        return average(at(-half, -half), at(half, -half), at(-half, half), at(half, half));
    });
}

void KImage::resampleImageHalf(unsigned width, unsigned height)
{
    // These limits keep 2 * x and 2 * y inside the image: 5 columns allow a width of 3, and x = 2
    // reads column 4, which then stands in for its absent right neighbour.
    if (width > (imageWidth + 1) / 2 || height > (imageHeight + 1) / 2)
        return;

    resample(width, height, [&](std::size_t x, std::size_t y) {
        const std::size_t left = 2 * x, top = 2 * y;
        const bool hasRight = left + 1 < imageWidth, hasBottom = top + 1 < imageHeight;
        const auto at = [&](std::size_t column, std::size_t row) {
            return pixels[row * imageWidth + column];
        };
        return average(at(left, top), at(left + hasRight, top), at(left, top + hasBottom),
                       hasRight && hasBottom ? at(left + 1, top + 1) : at(left, top));
    });
}
