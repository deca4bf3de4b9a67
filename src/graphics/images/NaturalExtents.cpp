#include "graphics/images/NaturalExtents.h"

#include "platform/drawing/KGraphic.h"

#include <algorithm>
#include <memory>

namespace BGUI {

bool widenByNaturalExtents(KGraphic& target, const std::function<void(const Matrix2d&)>& draw,
                           int& x1, int& y1, int& x2, int& y2)
{
    constexpr int side = 4096;
    constexpr int middle = side / 2;

    if (!target.makeRenderTarget(side, side, true, false, false))
        return false;
    Matrix2d toMiddle;
    toMiddle.setTranslate(middle, middle);
    target.beginRenderToTarget();
    draw(toMiddle);
    target.endRenderToTarget();

    unsigned int* readBack = nullptr;
    target.getPixels(readBack);
    const std::unique_ptr<unsigned int[]> pixels(readBack);
    if (!pixels)
        return false;

    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            if (pixels[y * side + x] >> 24) {
                x1 = std::min(x1, x - middle);
                y1 = std::min(y1, y - middle);
                x2 = std::max(x2, x - middle);
                y2 = std::max(y2, y - middle);
            }
    return true;
}

}
