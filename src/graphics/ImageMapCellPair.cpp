/*
 * Makes the pair's cell the current one of its image map.
 */
#include "graphics/ImageMapCellPair.h"

#include "graphics/ImageMap.h"

namespace BGUI {

void ImageMapCellPair::setCell() const
{
    imageMap->setCell(cell);
}

}
