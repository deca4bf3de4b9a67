/*
 * Fills the inherited sprite set with still pictures found by cell name and gives the box that one
 * such picture covers around its centre.
 */
#include "entities/look/VisualRepImages.h"

#include "entities/look/Cells.h"

std::unique_ptr<VisualRep> VisualRepImages::clone() const
{
    return std::make_unique<VisualRepImages>(*this);
}

void VisualRepImages::addImage(const std::string& cellName)
{
    if (const BGUI::ImageMapCellPair* const cell = findCell(cellName))
        sprites.push_back(spriteOfCell(cell));
}

void VisualRepImages::addImageLockColour(const std::string& cellName, const BGUI::Colour& colour)
{
    const BGUI::ImageMapCellPair* const cell = findCell(cellName);
    if (!cell)
        return;

    BGUI::Sprite& sprite = sprites.emplace_back(spriteOfCell(cell));
    sprite.setBlitColour(colour.r, colour.g, colour.b, colour.a);
    sprite.setLockColour(true);
}

void VisualRepImages::setMiniImage(double threshold, const std::string& cellName)
{
    // The threshold changes even when the name is unknown, so a small picture set earlier stays
    // and follows the new threshold.
    miniThreshold = threshold;
    if (const BGUI::ImageMapCellPair* const cell = findCell(cellName))
        miniSprite = spriteOfCell(cell);
}

VisualRepSprites::Extents VisualRepImages::getExtentsOf(const BGUI::Sprite& sprite) const
{
    // Adding 1 before halving rounds odd sizes up: a width of 5 gives 3, hence -3 to 3.
    const int halfWidth = (sprite.getLargestSourceWidth() + 1) / 2;
    const int halfHeight = (sprite.getLargestSourceHeight() + 1) / 2;
    return {-halfWidth, -halfHeight, halfWidth, halfHeight};
}
