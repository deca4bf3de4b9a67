/*
 * A pair must have its map before setCell selects the cell.
 */
#include "graphics/images/ImageMapCellPair.h"

#include "graphics/images/ImageMap.h"

namespace BGUI {

void ImageMapCellPair::setCell() const
{
    imageMap->setCell(cell);
}

}
