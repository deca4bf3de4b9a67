/*
 * Applies one set of looks to several sprites and picks what is drawn. The setters go to the set
 * and to the small picture, whichever is shown, so that a switch between them needs no catching
 * up. setMiniVars makes the choice and both draw methods follow it through getShownSprites. Sizes
 * and extents are taken from the set alone.
 */
#include "entities/look/VisualRepSprites.h"

#include <algorithm>

using BGUI::Sprite;

Sprite* VisualRepSprites::getSprite(int index)
{
    return index >= 0 && index < getNumSprites() ? &sprites[index] : nullptr;
}

std::string VisualRepSprites::getOneNeededImage() const
{
    // The first sprite that reports a name ends the search, so the small picture is asked only
    // after the whole set has reported none.
    for (const Sprite& sprite : sprites)
        if (std::string name = sprite.getOneNeededImage(); !name.empty())
            return name;
    return miniSprite ? miniSprite->getOneNeededImage() : std::string();
}

void VisualRepSprites::setNeededImages() const
{
    for (const Sprite& sprite : sprites)
        sprite.setNeededImages();
    if (miniSprite)
        miniSprite->setNeededImages();
}

void VisualRepSprites::setPos(const BGUI::Vector2d& pos)
{
    forEachSprite([&](Sprite& sprite) { sprite.setPos(pos); });
}

void VisualRepSprites::setAngle(double degrees)
{
    forEachSprite([&](Sprite& sprite) { sprite.angle = degrees; });
}

void VisualRepSprites::setClipSource(bool on, int left, int top, int right, int bottom)
{
    forEachSprite([&](Sprite& sprite) { sprite.setClipSource(on, left, top, right, bottom); });
}

void VisualRepSprites::setFlip(bool flipX, bool flipY)
{
    forEachSprite([&](Sprite& sprite) { sprite.setFlip(flipX, flipY); });
}

void VisualRepSprites::setWidth(double width)
{
    forEachSprite([&](Sprite& sprite) { sprite.setWidth(width); });
}

void VisualRepSprites::setScaleDraw(double scale)
{
    forEachSprite([&](Sprite& sprite) { sprite.setScaleDraw(scale); });
}

void VisualRepSprites::setBlitColour(float r, float g, float b, float a)
{
    forEachSprite([&](Sprite& sprite) { sprite.setBlitColour(r, g, b, a); });
}

void VisualRepSprites::setNaturalSize(bool natural)
{
    forEachSprite([&](Sprite& sprite) { sprite.setNaturalSize(natural); });
}

void VisualRepSprites::setMiniVars(double width, bool keep)
{
    // With keep set, the last choice stands whatever the width is. Otherwise a threshold of 10
    // shows the small picture at a width of 10 but not at 10.1.
    if (!keep)
        miniActive = miniSprite && width <= miniThreshold;
}

double VisualRepSprites::getLargestSourceWidth() const
{
    int largest = 0;
    for (const Sprite& sprite : sprites)
        largest = std::max(largest, sprite.getLargestSourceWidth());
    return largest;
}

double VisualRepSprites::getLargestSourceHeight() const
{
    int largest = 0;
    for (const Sprite& sprite : sprites)
        largest = std::max(largest, sprite.getLargestSourceHeight());
    return largest;
}

VisualRepSprites::Extents VisualRepSprites::getNaturalExtents() const
{
    // The box starts inside out, so the first sprite replaces all four sides. Sprites reaching -3
    // to 3 and -5 to 5 give -5 to 5.
    Extents all;
    for (const Sprite& sprite : sprites) {
        const Extents one = getExtentsOf(sprite);
        all = {std::min(all.x1, one.x1), std::min(all.y1, one.y1), std::max(all.x2, one.x2),
               std::max(all.y2, one.y2)};
    }
    return all;
}

void VisualRepSprites::update(ElementEntity& entity)
{
    forEachSprite([](Sprite& sprite) { sprite.update(); });
}

std::span<Sprite> VisualRepSprites::getShownSprites()
{
    // The dereference relies on setMiniVars, which turns miniActive on only while miniSprite holds
    // a value. Clearing miniSprite must turn miniActive off too.
    if (miniActive)
        return {&*miniSprite, 1};
    // Sorting may reorder the vector, so an index given to getSprite need not mean the same sprite
    // after a draw.
    sortSprites();
    return sprites;
}

void VisualRepSprites::draw(const SpriteToScreen& mapping)
{
    for (const Sprite& sprite : getShownSprites())
        sprite.draw(mapping);
}

void VisualRepSprites::drawForceAllColour(const SpriteToScreen& mapping, const BGUI::Colour& colour,
                                          const BGUI::Vector2d& offset)
{
    for (Sprite& sprite : getShownSprites())
        drawShadowOf(sprite, mapping, colour, offset);
}
