/*
 * Draws cells of image maps singly, stretched or tiled, and builds bars and frames from them. Each
 * draw goes through select, which sets the cell, blending and colour on the image map just before
 * the blit, because that state belongs to the map and not to the CellImage. A missing cell has the
 * size 0, so the layouts need no special case for it.
 */
#include "gui/widgets/CellImage.h"

#include "graphics/ClipRect.h"
#include "graphics/images/ImageMaps.h"

namespace BGUI {

CellImage::CellImage(std::string_view cellName) : CellImage(ImageMaps::instance().getPair(cellName))
{}

CellImage::CellImage(const ImageMapCellPair* pair)
{
    if (pair)
        this->pair = *pair;
}

// The registry gives a placeholder for an unknown name; it counts as missing.
const Cell* CellImage::findCell() const
{
    const ImageMap* map = pair.imageMap;
    return map && !map->getNullPiece() ? map->getCell(pair.cell) : nullptr;
}

int CellImage::getWidth() const
{
    const Cell* cell = findCell();
    return cell ? cell->origWidth : 0;
}

int CellImage::getHeight() const
{
    const Cell* cell = findCell();
    return cell ? cell->origHeight : 0;
}

ImageMap* CellImage::select(const Colour& tint) const
{
    if (!pair.imageMap)
        return nullptr;
    pair.setCell();
    pair.imageMap->setNormalBlending();
    pair.imageMap->setBlitColour(tint.r, tint.g, tint.b, tint.a);
    return pair.imageMap;
}

void CellImage::draw(int x, int y, const Colour& tint, Flip flip) const
{
    if (ImageMap* map = select(tint))
        map->blitAlphaRectFx(x, y, 0, 1, 1, flip.x, flip.y);
}

void CellImage::drawWithin(const ClipRect& clip, int x, int y, const Colour& tint) const
{
    if (ImageMap* map = select(tint)) {
        map->setClip(true, clip.left, clip.top, clip.right, clip.bottom);
        map->blitAlphaRectFx(x, y, 0, 1, 1);
        // The clip stays on the map, so it is switched off before another cell of the map is
        // drawn.
        map->setClip(false, 0, 0, 0, 0);
    }
}

void CellImage::drawStretched(const ClipRect& area, const Colour& tint) const
{
    if (ImageMap* map = select(tint))
        map->stretchAlphaRect(area.left, area.top, area.right, area.bottom, 0, 1);
}

void CellImage::drawRow(int left, int right, int y, const Colour& tint, Flip flip) const
{
    drawTiles({left, y, right, y + getHeight()}, tint, flip);
}

void CellImage::drawColumn(int x, int top, int bottom, const Colour& tint, Flip flip) const
{
    drawTiles({x, top, x + getWidth(), bottom}, tint, flip);
}

void CellImage::drawTiles(const ClipRect& area, const Colour& tint, Flip flip) const
{
    const int width = getWidth();
    const int height = getHeight();
    // A size of 0 would keep the loops below from advancing. A positive size also proves that
    // there is an image map, which is why the result of select goes unchecked.
    if (width <= 0 || height <= 0)
        return;

    ImageMap* map = select(tint);
    map->setClip(true, area.left, area.top, area.right, area.bottom);
    // Only the start of a tile has to lie inside the area; the clip cuts the rest. Cells 32 wide
    // from 0 to 100 start at 0, 32, 64 and 96, and the last shows 4 pixels.
    for (int y = area.top; y < area.bottom; y += height)
        for (int x = area.left; x < area.right; x += width)
            map->blitAlphaRectFx(x, y, 0, 1, 1, flip.x, flip.y);
    map->setClip(false, 0, 0, 0, 0);
}

void BarImage::draw(int leftEdge, int rightEdge, int y, const Colour& tint) const
{
    // With ends 10 wide, a bar from 0 to 100 repeats its middle from 10 to 90. If the bar is too
    // narrow for both ends, the middle's range is empty and the ends overlap.
    const int middleEnd = rightEdge - right.getWidth();
    middle.drawRow(leftEdge + left.getWidth(), middleEnd, y, tint);
    left.draw(leftEdge, y, tint);
    right.draw(middleEnd, y, tint);
}

void FrameImage::draw(const ClipRect& area, const Margins& margins, const Colour& tint) const
{
    const auto& [l, t, r, b] = area;
    filling.drawTiles({l + margins.left, t + margins.top, r - margins.right, b - margins.bottom},
                      tint);

    topLeft.draw(l, t, tint);
    topRight.draw(r - topRight.getWidth(), t, tint);
    bottomRight.draw(r - bottomRight.getWidth(), b - bottomRight.getHeight(), tint);
    bottomLeft.draw(l, b - bottomLeft.getHeight(), tint);

    top.drawRow(l + topLeft.getWidth(), r - topRight.getWidth(), t, tint);
    right.drawColumn(r - right.getWidth(), t + topRight.getHeight(), b - bottomRight.getHeight(),
                     tint);
    bottom.drawRow(l + bottomLeft.getWidth(), r - bottomRight.getWidth(), b - bottom.getHeight(),
                   tint);
    left.drawColumn(l, t + topLeft.getHeight(), b - bottomLeft.getHeight(), tint);
}

}
