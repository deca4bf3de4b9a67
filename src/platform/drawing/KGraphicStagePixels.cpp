/*
 * Copies rectangles of pixels between arrays, with the alpha taken from the source or from a
 * separate mask. Both public copies can use bleed, which asks a function for the alpha of a pixel
 * index and so serves either origin. The colour key counts only inside bleed, where a matching
 * pixel is treated as clear.
 */
#include "platform/drawing/KGraphicStage.h"

#include <algorithm>

namespace {

constexpr unsigned int colourBits = 0xffffff;

// Neighbours in the order in which a clear pixel takes their colour.
constexpr struct {
    int x, y;
} neighbours[] = {{0, 1}, {0, -1}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}, {-1, 0}, {1, 0}};

}

template <class Alpha>
void KGraphicStage::bleed(const unsigned int* source, long width, long height,
                          unsigned int* destination, long pitch, const PixelArea& area,
                          Alpha alpha) const
{
    const auto isClear = [&](long pixel) {
        // The key is compared without the top byte, so a pixel matches whatever its own alpha is.
        return alpha(pixel) == 0 || (colorKeyEnabled && (source[pixel] & colourBits) == colorKey);
    };

    for (long y = area.y1; y < area.y2; ++y) {
        unsigned int* out = destination + (area.destY + y - area.y1) * pitch + area.destX;
        for (long x = area.x1; x < area.x2; ++x, ++out) {
            const long pixel = y * width + x;
            *out = source[pixel] & colourBits;
            if (!isClear(pixel)) {
                *out |= alpha(pixel) << 24;
                continue;
            }
            // A clear pixel keeps alpha 0 and takes the colour of the first neighbour that isn't
            // clear, or keeps its own if there is none. The bounds are those of the whole source
            // and not of the area, so pieces of one picture match at their seams. Since neighbours
            // are read from the source, the destination must not overlap it.
            for (const auto& step : neighbours) {
                const long column = x + step.x, row = y + step.y;
                if (column < 0 || column >= width || row < 0 || row >= height ||
                    isClear(row * width + column))
                    continue;
                *out = source[row * width + column] & colourBits;
                break;
            }
        }
    }
}

void KGraphicStage::setColorKey(bool enable, unsigned char r, unsigned char g, unsigned char b)
{
    colorKeyEnabled = enable;
    // Red is the lowest byte: (1, 2, 3) becomes 0x030201.
    colorKey = r | g << 8 | b << 16;
}

void KGraphicStage::preparePixels(const unsigned int* source, long width, long height,
                                  unsigned int* destination, long pitch,
                                  const PixelArea& area) const
{
    if (bleedEdges) {
        bleed(source, width, height, destination, pitch, area,
              [source](long pixel) { return source[pixel] >> 24; });
        return;
    }
    // Without bleeding the rows are copied unchanged, alpha included, and the colour key has no
    // effect.
    for (long y = area.y1; y < area.y2; ++y)
        std::copy(source + y * width + area.x1, source + y * width + area.x2,
                  destination + (area.destY + y - area.y1) * pitch + area.destX);
}

void KGraphicStage::preparePixelsWithMask(const unsigned int* source, const unsigned int* mask,
                                          long width, long height, unsigned int* destination,
                                          long pitch, const PixelArea& area) const
{
    // A mask goes through bleed whatever bleedEdges says. It is read with the source's index, so
    // it must have the same width and height.
    bleed(source, width, height, destination, pitch, area,
          [mask](long pixel) { return mask[pixel] >> 8 & 255; });
}
