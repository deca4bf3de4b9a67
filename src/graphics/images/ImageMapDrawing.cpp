/*
 * Turns the current cell and a position, pivot, rectangle or matrix into calls on the KGraphic.
 * Draws at whole positions go through getCoords, which applies crop, flip and clip. Draws about a
 * pivot end in blitAboutPoint, which moves the pivot from the full artwork to the trimmed part.
 * Matrix draws either convert from raw art units with fromCellPixels or take pixels directly.
 * Methods that use the cell start from drawableCell, while those given their own source
 * coordinates mostly need just a loaded picture.
 */
#include "graphics/images/ImageMap.h"

#include "core/math/Colour.h"
#include "platform/drawing/KGraphic.h"

#include <algorithm>
#include <array>

namespace BGUI {

// Combines the conditions for drawing: a loaded picture, no null piece and a current cell within
// the list. A non-null result therefore also means that graphic may be dereferenced.
const Cell* ImageMap::drawableCell() const
{
    return canDraw() ? getCell(currentCell) : nullptr;
}

// Needs a current cell but no loaded picture. Without a cell the result is all zeros, which
// isEmpty reports as empty.
ImageMap::Placement ImageMap::getCoords(int x, int y, bool flipX, bool flipY) const
{
    const Cell* cell = getCell(currentCell);
    if (!cell)
        return {};

    Placement p;
    p.srcX1 = cell->x1;
    p.srcY1 = cell->y1;
    p.srcX2 = cell->x2;
    p.srcY2 = cell->y2;
    // A flip swaps the margins around the visible part. Artwork 100 wide with 60 visible pixels
    // cropped at 10 is drawn at x + 10, or at x + 100 - 60 - 10 = x + 30 when flipped.
    p.dstX1 =
        x + (flipX ? cell->origWidth - cell->visualWidth - cell->cropOffsetX : cell->cropOffsetX);
    p.dstY1 =
        y + (flipY ? cell->origHeight - cell->visualHeight - cell->cropOffsetY : cell->cropOffsetY);
    p.dstX2 = p.dstX1 + cell->visualWidth;
    p.dstY2 = p.dstY1 + cell->visualHeight;

    // Source and destination shrink by the same amounts, so the remaining pixels keep their place
    // and scale. A destination of 10 to 70 against a clip starting at 20 loses 10 columns on the
    // left. Against a clip ending at 5 it loses 65 of its 60 columns, the source edges cross and
    // isEmpty becomes true.
    if (clip) {
        const int cutLeft = std::max(clip->left - p.dstX1, 0);
        const int cutTop = std::max(clip->top - p.dstY1, 0);
        const int cutRight = std::max(p.dstX2 - clip->right, 0);
        const int cutBottom = std::max(p.dstY2 - clip->bottom, 0);
        p.srcX1 += cutLeft;
        p.dstX1 += cutLeft;
        p.srcY1 += cutTop;
        p.dstY1 += cutTop;
        p.srcX2 -= cutRight;
        p.dstX2 -= cutRight;
        p.srcY2 -= cutBottom;
        p.dstY2 -= cutBottom;
    }
    return p;
}

void ImageMap::blitAlphaRect(int x, int y, bool flipX, bool flipY)
{
    if (!drawableCell())
        return;
    const Placement p = getCoords(x, y, flipX, flipY);
    // A cell that lies wholly outside the clip ends here and never reaches the graphic.
    if (!p.isEmpty())
        graphic->blitAlphaRect(p.srcX1, p.srcY1, p.srcX2, p.srcY2, p.dstX1, p.dstY1, flipX, flipY);
}

void ImageMap::blitAlphaRectFx(int x, int y, float angle, float zoom, float blend, bool flipX,
                               bool flipY)
{
    if (!drawableCell())
        return;
    const Placement p = getCoords(x, y, flipX, flipY);
    if (!p.isEmpty())
        graphic->blitAlphaRectFx(p.srcX1, p.srcY1, p.srcX2, p.srcY2, p.dstX1, p.dstY1, angle, zoom,
                                 blend, flipX, flipY, 0, 0);
}

// The pivot (cx, cy) is in pixels of the untrimmed artwork, so it may lie outside the visible
// part. The clip rectangle is not applied on this path.
void ImageMap::blitAlphaFxFCustomCenterStretch(float x, float y, float cx, float cy, float angle,
                                               float scaleX, float scaleY, float blend, bool flipX,
                                               bool flipY)
{
    if (const Cell* cell = drawableCell())
        blitAboutPoint(*cell, {}, x, y, cx, cy, angle, scaleX, scaleY, blend, flipX, flipY);
}

void ImageMap::blitAlphaFxFCustomCenter(float x, float y, float cx, float cy, float angle,
                                        float zoom, float blend, bool flipX, bool flipY)
{
    blitAlphaFxFCustomCenterStretch(x, y, cx, cy, angle, zoom, zoom, blend, flipX, flipY);
}

// Turns about the half size truncated to whole pixels: artwork 5 wide has its pivot at 2. At whole
// positions and zoom 1 this keeps the pixels on whole coordinates.
void ImageMap::blitAlphaFxFCenter(float x, float y, float angle, float zoom, float blend,
                                  bool flipX, bool flipY)
{
    blitAlphaFxFCustomCenterStretch(x, y, getCellHalfIntOrigWidth(), getCellHalfIntOrigHeight(),
                                    angle, zoom, zoom, blend, flipX, flipY);
}

// Uses the exact half, so artwork 5 wide has its pivot at 2.5. For odd sizes the result lies half
// a pixel away from that of blitAlphaFxFCenter.
void ImageMap::blitAlphaFxFCenterStretch(float x, float y, float angle, float scaleX, float scaleY,
                                         float blend, bool flipX, bool flipY)
{
    blitAlphaFxFCustomCenterStretch(x, y, getCellWidth() * 0.5f, getCellHeight() * 0.5f, angle,
                                    scaleX, scaleY, blend, flipX, flipY);
}

void ImageMap::blitAlphaFxFTopLeft(float x, float y, float angle, float zoom, float blend,
                                   bool flipX, bool flipY)
{
    blitAlphaFxFCustomCenterStretch(x, y, 0, 0, angle, zoom, zoom, blend, flipX, flipY);
}

void ImageMap::blitAlphaFxFCustomCenterClipSource(float x, float y, float cx, float cy, float angle,
                                                  float zoom, float blend, bool flipX, bool flipY,
                                                  const Trim& trim)
{
    if (const Cell* cell = drawableCell())
        blitAboutPoint(*cell, trim, x, y, cx, cy, angle, zoom, zoom, blend, flipX, flipY);
}

// The pivot is the exact centre of the untrimmed artwork and does not move with the trim, so
// changing the trim from frame to frame does not shift the picture.
void ImageMap::blitAlphaFxFCenterClipSource(float x, float y, float angle, float zoom, float blend,
                                            bool flipX, bool flipY, const Trim& trim)
{
    blitAlphaFxFCustomCenterClipSource(x, y, getCellWidth() * 0.5f, getCellHeight() * 0.5f, angle,
                                       zoom, blend, flipX, flipY, trim);
}

// The common end of the pivot draws. It uses graphic without a test of its own, so callers must
// have obtained the cell from drawableCell.
void ImageMap::blitAboutPoint(const Cell& cell, const Trim& trim, float x, float y, float cx,
                              float cy, float angle, float scaleX, float scaleY, float blend,
                              bool flipX, bool flipY)
{
    // The pivot is measured from the top left of the part that is drawn. A flip mirrors the cell in
    // place, so the crop and the trim change sides.
    float pivotX = cx - cell.cropOffsetX - (flipX ? trim.right : trim.left);
    float pivotY = cy - cell.cropOffsetY - (flipY ? trim.bottom : trim.top);
    // Replaces the near margin by the far one. With artwork 100 wide, 60 visible, a crop of 10 and
    // cx = 50, the pivot is 40 unflipped; flipped it loses another 100 - 20 - 60 = 20 and becomes
    // 20, which is 50 less the far margin of 30. Halving and doubling rounds an odd width down, so
    // the mirror axis is the truncated centre that blitAlphaFxFCenter uses.
    if (flipX)
        pivotX -= 2 * (cell.origWidth / 2) - 2 * cell.cropOffsetX - cell.visualWidth;
    if (flipY)
        pivotY -= 2 * (cell.origHeight / 2) - 2 * cell.cropOffsetY - cell.visualHeight;

    // The graphic gets the unturned top-left corner and the pivot's distance from the drawn part's
    // centre. With a pivot of 20 and a drawn width of 60 these are x - 20 and -10, which together
    // put the pivot back at x. Both must be based on the same trimmed size, or the cell would
    // swing about another point.
    const int drawnWidth = cell.visualWidth - trim.left - trim.right;
    const int drawnHeight = cell.visualHeight - trim.top - trim.bottom;
    graphic->blitAlphaRectFxFScale2(cell.x1 + trim.left, cell.y1 + trim.top, cell.x2 - trim.right,
                                    cell.y2 - trim.bottom, x - pivotX, y - pivotY, angle, scaleX,
                                    scaleY, blend, flipX, flipY, pivotX - drawnWidth / 2,
                                    pivotY - drawnHeight / 2);
}

void ImageMap::stretchAlphaRect(float x1, float y1, float x2, float y2, float angle, float blend,
                                bool flipX, bool flipY)
{
    // The graphic takes blend before angle, the reverse of this method's own order.
    if (const Cell* cell = drawableCell())
        graphic->stretchAlphaRect(cell->x1, cell->y1, cell->x2, cell->y2, x1, y1, x2, y2, blend,
                                  angle, flipX, flipY, 0, 0);
}

void ImageMap::blitAlphaQuad(float x1, float y1, float x2, float y2, float x3, float y3, float x4,
                             float y4)
{
    // The source corners run clockwise from the top left, in step with the destination points;
    // another order would twist or mirror the picture.
    if (const Cell* cell = drawableCell())
        graphic->blitArbitraryQuad(cell->x1, cell->y1, cell->x2, cell->y1, cell->x2, cell->y2,
                                   cell->x1, cell->y2, x1, y1, x2, y2, x3, y3, x4, y4);
}

namespace {

// Converts `m`, which maps raw art units from the artwork's centre, to a matrix that maps the
// cell's pixels.
Matrix2d fromCellPixels(const Cell& cell, Matrix2d m)
{
    // The translation is added last but acts first on a point: a cell pixel is moved to its
    // distance from the artwork's centre and then scaled to raw units. With artwork 100 wide, a
    // crop of 10 and scaleFromRaw 2, the cell's left edge goes to 10 - 50 = -40 pixels, which is
    // -20 raw units. The exact half is used here, not the truncated one.
    m.scale(1 / cell.scaleFromRaw);
    m.translate(cell.cropOffsetX - cell.origWidth * 0.5, cell.cropOffsetY - cell.origHeight * 0.5);
    return m;
}

}

void ImageMap::blitAlphaRectCellSourceFxFMat(const Matrix2d& m)
{
    const Cell* cell = drawableCell();
    if (!cell)
        return;
    const Matrix2d toScreen = fromCellPixels(*cell, m);
    graphic->blitAlphaRectFxFMat(cell->x1, cell->y1, cell->x2, cell->y2, toScreen.a, toScreen.b,
                                 toScreen.tx, toScreen.c, toScreen.d, toScreen.ty, 1);
}

void ImageMap::blitAlphaRectCellSourceFxFMat(const Matrix2d& m, const Colour& topLeft,
                                             const Colour& topRight, const Colour& bottomLeft,
                                             const Colour& bottomRight, float blend)
{
    const Cell* cell = drawableCell();
    if (!cell)
        return;
    // Blend scales the opacity alone, so an alpha of 0.5 with a blend of 0.5 is drawn at 0.25.
    const auto blended = [blend](const Colour& c) {
        return std::array<float, 4>{c.r, c.g, c.b, c.a * blend};
    };
    const Matrix2d toScreen = fromCellPixels(*cell, m);
    // The four arrays are temporaries that live until this call ends, so the pointers to them must
    // not be stored for later use.
    graphic->blitAlphaRectFxFMat(cell->x1, cell->y1, cell->x2, cell->y2, toScreen.a, toScreen.b,
                                 toScreen.tx, toScreen.c, toScreen.d, toScreen.ty, 1,
                                 blended(topLeft).data(), blended(topRight).data(),
                                 blended(bottomLeft).data(), blended(bottomRight).data());
}

// Takes the matrix as it is, without the crop or scaleFromRaw: its origin is the visible part's
// top-left corner.
void ImageMap::blitAlphaRectCellSourceFxFMat(float a, float b, float tx, float c, float d, float ty)
{
    if (const Cell* cell = drawableCell())
        blitAlphaRectFxFMat(cell->x1, cell->y1, cell->x2, cell->y2, a, b, tx, c, d, ty, 1);
}

void ImageMap::blitAlphaRectFxFMat(float srcX1, float srcY1, float srcX2, float srcY2, float a,
                                   float b, float tx, float c, float d, float ty, float)
{
    // A valid current cell is required even though the source rectangle comes from the caller.
    if (!drawableCell())
        return;
    // The rectangle's corners (0, 0), (w, 0), (w, h) and (0, h) go through the matrix, and half a
    // pixel is added to each result. A 10 by 20 source with a = d = 2, b = c = 0 and tx = ty = 100
    // covers (100.5, 100.5) to (120.5, 140.5).
    const float w = srcX2 - srcX1;
    const float h = srcY2 - srcY1;
    const float x = tx + 0.5f;
    const float y = ty + 0.5f;
    graphic->blitArbitraryQuad(srcX1, srcY1, srcX2, srcY1, srcX2, srcY2, srcX1, srcY2, x, y,
                               a * w + x, c * w + y, a * w + b * h + x, c * w + d * h + y,
                               b * h + x, d * h + y);
}

void ImageMap::blitAlphaQuadFxFMat(float srcX1, float srcY1, float srcX2, float srcY2,
                                   const Matrix2d& m, float x1, float y1, float x2, float y2,
                                   float x3, float y3, float x4, float y4, float r, float g,
                                   float b, float a)
{
    // The source is given in pixels of the picture, so no current cell is needed. The matrix is
    // passed row by row, each row followed by its translation.
    if (canDraw())
        graphic->blitAlphaQuadFxFMat(srcX1, srcY1, srcX2, srcY2, m.a, m.b, m.tx, m.c, m.d, m.ty, x1,
                                     y1, x2, y2, x3, y3, x4, y4, r, g, b, a);
}

void ImageMap::blitArbitraryQuadCustomUV(float u1, float v1, float u2, float v2, float u3, float v3,
                                         float u4, float v4, float x1, float y1, float x2, float y2,
                                         float x3, float y3, float x4, float y4)
{
    if (canDraw())
        graphic->blitArbitraryQuad(u1, v1, u2, v2, u3, v3, u4, v4, x1, y1, x2, y2, x3, y3, x4, y4);
}

// Moves the source points from the cell's top-left corner to picture coordinates: u = 8 in a cell
// with x1 = 64 reads at 72. The points are not limited to the cell, so larger values reach into
// its neighbours.
void ImageMap::blitArbitraryQuadCustomUVOffsetCell(float u1, float v1, float u2, float v2, float u3,
                                                   float v3, float u4, float v4, float x1, float y1,
                                                   float x2, float y2, float x3, float y3, float x4,
                                                   float y4)
{
    if (const Cell* cell = drawableCell())
        blitArbitraryQuadCustomUV(cell->x1 + u1, cell->y1 + v1, cell->x1 + u2, cell->y1 + v2,
                                  cell->x1 + u3, cell->y1 + v3, cell->x1 + u4, cell->y1 + v4, x1,
                                  y1, x2, y2, x3, y3, x4, y4);
}

}
