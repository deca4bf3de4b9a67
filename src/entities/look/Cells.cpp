/*
 * Looks up image cells by name and draws them or wraps them in sprites. Entities keep the pointer
 * from findCell, and the helpers that take a cell pointer accept its null.
 */
#include "entities/look/Cells.h"

#include "graphics/images/ImageMap.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/sprites/Sprite.h"

using BGUI::ImageMapCellPair;

const ImageMapCellPair* findCell(const std::string& name)
{
    const BGUI::ImageMaps& maps = BGUI::ImageMaps::instance();
    // The lookup runs for unknown names too, but its result is then dropped.
    const ImageMapCellPair* const pair = maps.getPair(name);
    return maps.pairExists(name) ? pair : nullptr;
}

BGUI::ImageMap& selectCell(const ImageMapCellPair& cell, const BGUI::Colour& colour)
{
    // Cell, colour and blending are state of the map, so draw before selecting another cell of the
    // same map.
    cell.setCell();
    cell.imageMap->setBlitColour(colour.r, colour.g, colour.b, colour.a);
    cell.imageMap->setNormalBlending();
    return *cell.imageMap;
}

void drawCell(const ImageMapCellPair* cell, const BGUI::Matrix2d& toScreen, BGUI::Colour colour,
              float opacity)
{
    // The colour is a copy, so the caller's alpha stays as it was.
    colour.a *= opacity;
    if (cell)
        selectCell(*cell, colour).blitAlphaRectCellSourceFxFMat(toScreen);
}

void setCellNeeded(const ImageMapCellPair* cell)
{
    if (cell)
        cell->imageMap->setNeeded(true);
}

BGUI::Sprite spriteOfCell(const ImageMapCellPair* cell)
{
    BGUI::Sprite sprite;
    if (cell) {
        sprite.setImageMap(cell->imageMap);
        sprite.setCell(cell->cell);
    }
    return sprite;
}

BGUI::Sprite spriteOfAnimation(const std::shared_ptr<BGUI::AnimationDef>& animation)
{
    BGUI::Sprite sprite;
    sprite.playAnimation(animation, 1, nullptr);
    return sprite;
}
