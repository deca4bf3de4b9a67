/*
 * Finds a named picture cell on first use and draws it centred at a given width.
 */
#include "effects/EffectCell.h"

#include "graphics/images/ImageMaps.h"

EffectCell::Found EffectCell::select() const
{
    if (!name)
        return {};
    if (!pair)
        pair = BGUI::ImageMaps::instance().getPair(name);

    BGUI::ImageMap* const map = pair->imageMap;
    const BGUI::Cell* const cell = map->getCell(pair->cell);
    // The width is a divisor in drawCentred, so zero must not get through.
    if (!map->canDraw() || !cell || cell->origWidth <= 0)
        return {};
    map->setCell(pair->cell);
    return {map, cell};
}

void EffectCell::drawCentred(const BGUI::Vector2d& centre, double width, float angle,
                             const BGUI::Colour& colour, float opacity, bool additive) const
{
    if (opacity <= 0)
        return;
    const auto [map, cell] = select();
    if (!map)
        return;

    // Blending belongs to the map, which other cells may share, so it is set for each draw and put
    // back to normal afterwards.
    if (additive)
        map->setAdditiveBlending();
    else
        map->setNormalBlending();
    map->setBlitColour(colour.r, colour.g, colour.b, colour.a);
    // The scale is relative to the original width: 64 pixels from a cell 128 wide gives 0.5.
    map->blitAlphaFxFCenter(static_cast<float>(centre.x), static_cast<float>(centre.y), angle,
                            static_cast<float>(width / cell->origWidth), opacity);
    if (additive)
        map->setNormalBlending();
}
