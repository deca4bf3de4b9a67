/*
 * Derives a cell's sizes and offsets once, at construction, from its rectangle, crop and full
 * artwork size.
 */
#include "graphics/images/Cell.h"

namespace BGUI {

// Artwork 11 wide, cropped at 3 to 4 visible pixels, has a truncated half of 5, a drawOffsetX of 3
// - 5 = -2 and a centreShiftX of 5.5 - 3 - 2 = 0.5.
Cell::Cell(int x1, int y1, int x2, int y2, int cropOffsetX, int cropOffsetY, int origWidth,
           int origHeight, double scaleFromRaw)
    : x1(x1),
      y1(y1),
      x2(x2),
      y2(y2),
      cropOffsetX(cropOffsetX),
      cropOffsetY(cropOffsetY),
      origWidth(origWidth),
      origHeight(origHeight),
      halfIntOrigWidth(origWidth / 2),
      halfIntOrigHeight(origHeight / 2),
      drawOffsetX(cropOffsetX - origWidth / 2),
      drawOffsetY(cropOffsetY - origHeight / 2),
      centreShiftX(origWidth * 0.5f - cropOffsetX - (x2 - x1) * 0.5f),
      centreShiftY(origHeight * 0.5f - cropOffsetY - (y2 - y1) * 0.5f),
      visualWidth(x2 - x1),
      visualHeight(y2 - y1),
      scaleFromRaw(scaleFromRaw > 0 ? scaleFromRaw : 1)
{}

}
