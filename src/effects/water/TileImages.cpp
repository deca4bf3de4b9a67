/*
 * Loads the water tiles and the white tile once, at construction, and hands out water tiles by
 * number.
 */
#include "effects/water/TileImages.h"

namespace {

void load(BGUI::ImageMap& tile)
{
    tile.loadAllGraphics();
    tile.addFullImageCell();
    tile.setCell(0);
    // Repeating lets texture coordinates beyond 0..1 continue the pattern.
    tile.setTextureWrapRepeat();
}

}

TileImages::TileImages()
{
    for (BGUI::ImageMap& tile : waterTiles)
        load(tile);
    load(whiteTile);
}

BGUI::ImageMap* TileImages::getWaterTile(int waterType)
{
    // A negative type becomes a huge unsigned index, so one comparison rejects both ends: -1 gives
    // null.
    const auto index = static_cast<std::size_t>(waterType);
    return index < waterTiles.size() ? &waterTiles[index] : nullptr;
}
