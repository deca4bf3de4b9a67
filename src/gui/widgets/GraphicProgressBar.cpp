/*
 * Draws the background over the whole width and then the bar on top, as wide as the base class
 * works out from the displayed ratio. Both go through the same routine, which switches to cropped
 * ends when the two end pictures don't fit side by side.
 */
#include "gui/widgets/GraphicProgressBar.h"

#include "core/math/Numbers.h"
#include "graphics/ClipRect.h"
#include "gui/widgets/WidgetDrawing.h"

#include <algorithm>

namespace BGUI {

GraphicProgressBar::GraphicProgressBar(const std::string& barLeft, const std::string& barMiddle,
                                       const std::string& barRight, const std::string& backLeft,
                                       const std::string& backMiddle, const std::string& backRight,
                                       int barOffsetX, int barOffsetY, int barWidthAdjust)
    : bar{CellImage(barLeft), CellImage(barMiddle), CellImage(barRight)},
      back{CellImage(backLeft), CellImage(backMiddle), CellImage(backRight)},
      barOffsetX(barOffsetX),
      barOffsetY(barOffsetY),
      barWidthAdjust(barWidthAdjust)
{}

int GraphicProgressBar::getMaxBarWidth() const
{
    // The bar starts barOffsetX pixels in, so that much is taken off. With a width of 200, an
    // offset of 6 and an adjustment of -6, a full bar is 188 wide and ends at 194.
    return getPixWidth() + barWidthAdjust - barOffsetX;
}

void GraphicProgressBar::draw()
{
    drawGraphicBar(getLeft(), getRight(), getTop(), back, faded(backTint, getOpacity()));
    const int left = getLeft() + barOffsetX;
    drawGraphicBar(left, left + getBarWidth(), getTop() + barOffsetY, bar,
                   faded(barTint, getOpacity()));
}

// A bar too narrow for its ends shows the outer part of each.
void GraphicProgressBar::drawGraphicBar(int left, int right, int y, const BarImage& image,
                                        const Colour& tint)
{
    if (image.left.isMissing() || image.middle.isMissing() || image.right.isMissing())
        return;

    // Positive when the ends are wider together than the bar. Two ends of 10 pixels in a bar of 14
    // overlap by 6, so each loses 3 and the seam lies at left + 7.
    const int overlap = image.left.getWidth() + image.right.getWidth() - (right - left);
    if (overlap <= 0) {
        image.draw(roundToEvenInt(left), roundToEvenInt(right), roundToEvenInt(y), tint);
        return;
    }

    const int seam = left + std::max(image.left.getWidth() - overlap / 2, 0);
    // The right end loses the odd pixel: an overlap of 7 takes 3 from the left end and 4 from this
    // one.
    const int end = seam + std::max(image.right.getWidth() - (overlap - overlap / 2), 0);
    image.left.drawWithin({left, y, seam, y + image.left.getHeight()}, left, y, tint);
    image.right.drawWithin({seam, y, end, y + image.right.getHeight()},
                           end - image.right.getWidth(), y, tint);
}

}
