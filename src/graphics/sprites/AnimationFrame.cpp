/*
 * Ties a frame to its picture: a cell name sets pair, map and cell together, and the lookups work
 * from those fields, preferring the pair.
 */
#include "graphics/sprites/AnimationFrame.h"

#include "graphics/images/ImageMaps.h"

namespace BGUI {

void AnimationFrame::setCell(std::string_view cellName)
{
    pair = ImageMaps::instance().getPair(cellName);
    imageMap = pair->imageMap;
    cell = pair->cell;
}

const ImageMapCellPair* AnimationFrame::registeredPair() const
{
    return pair ? pair : ImageMaps::instance().getPairFromImageAndCell(imageMap, cell);
}

const Cell* AnimationFrame::getCell() const
{
    return imageMap ? imageMap->getCell(cell) : nullptr;
}

}
