/*
 * Measures drawings by rendering them into a picture and looking at the alpha of the pixels that
 * come back. Both public functions go through one helper and treat its null result as failure.
 */
#include "graphics/images/NaturalExtents.h"

#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"

#include <algorithm>
#include <memory>

namespace BGUI {

namespace {

// Returns null on failure. The alpha is the highest byte of a pixel.
std::unique_ptr<unsigned int[]> drawAndReadBack(KGraphic& target, int width, int height,
                                                const std::function<void()>& draw)
{
    // When this fails, the drawing function is never called.
    if (!target.makeRenderTarget(width, height, true, false, false))
        return nullptr;
    target.beginRenderToTarget();
    draw();
    target.endRenderToTarget();

    // Starts as null, so that a read-back that delivers nothing counts as failure. The caller owns
    // the array through the returned pointer.
    unsigned int* pixels = nullptr;
    target.getPixels(pixels);
    return std::unique_ptr<unsigned int[]>(pixels);
}

}

bool widenByNaturalExtents(KGraphic& target, const std::function<void(const Matrix2d&)>& draw,
                           int& x1, int& y1, int& x2, int& y2)
{
    // The picture reaches from -2048 to 2047 around the origin on both axes. What is drawn beyond
    // that is not measured.
    constexpr int side = 4096;
    constexpr int middle = side / 2;

    Matrix2d toMiddle;
    toMiddle.setTranslate(middle, middle);
    const auto pixels = drawAndReadBack(target, side, side, [&] { draw(toMiddle); });
    if (!pixels)
        return false;

    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            if (pixels[y * side + x] >> 24) {
                // Any alpha above 0 counts. A pixel at x = 2100 is 52 right of the origin, so x2
                // becomes at least 52; x2 and y2 name the last covered pixel itself. The box never
                // shrinks, and an empty drawing leaves it alone.
                x1 = std::min(x1, x - middle);
                y1 = std::min(y1, y - middle);
                x2 = std::max(x2, x - middle);
                y2 = std::max(y2, y - middle);
            }
    return true;
}

std::optional<int> countCoveredPixels(int width, int height, int faintestAlpha,
                                      const std::function<void()>& draw)
{
    const std::unique_ptr<KGraphic> target = KTSL::createKGraphic();
    const auto pixels = target ? drawAndReadBack(*target, width, height, draw) : nullptr;
    if (!pixels)
        return std::nullopt;

    return static_cast<int>(
        std::count_if(pixels.get(), pixels.get() + width * height, [&](unsigned int pixel) {
            // A pixel of 0x80FFFFFF has alpha 128, which counts for a limit of 127 but not for
            // 128.
            return static_cast<int>(pixel >> 24) > faintestAlpha;
        }));
}

}
