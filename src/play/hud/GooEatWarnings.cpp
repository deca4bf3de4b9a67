/*
 * Collects the positions of dangerous entities and turns each into a sign for the view being
 * drawn. The list is shared by all views: one near camera is enough to add a position, and getSign
 * decides for each view whether it lies outside.
 */
#include "play/hud/GooEatWarnings.h"

#include "core/math/Numbers.h"
#include "graphics/SpriteCamera.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMap.h"
#include "world/elements/Element.h"

#include <algorithm>

using BGUI::Vector2d;

void GooEatWarnings::add(const Element& entity, std::span<const SpriteCamera* const> cameras)
{
    constexpr double farthest = 2000;

    const Vector2d pos = entity.getPos();
    const auto isNear = [&](const SpriteCamera* camera) {
        return (pos - camera->getPos()).getR() < farthest;
    };
    if (std::ranges::any_of(cameras, isNear))
        positions.push_back(pos);
}

std::optional<GooEatWarnings::Sign> GooEatWarnings::getSign(const Vector2d& pos,
                                                            const SpriteToScreen& view) const
{
    constexpr double fadeInDistance = 50;
    constexpr double fadeOutDistance = 800;
    constexpr int marginX = 8;
    constexpr int marginY = 3;

    const Vector2d corner(view.getSpriteRight(), view.getSpriteBottom());
    const Vector2d centre = (Vector2d(view.getSpriteLeft(), view.getSpriteTop()) + corner) / 2;
    const Vector2d half = corner - centre;
    const Vector2d way = pos - centre;
    // With a half size of 400 by 300, an offset of (800, 150) gives max(2, 0.5) = 2. Dividing the
    // offset by 2 then puts the sign at (400, 75) from the centre, on the right edge.
    const double beyond = std::max(std::abs(way.x) / half.x, std::abs(way.y) / half.y);
    // The negated test also returns nothing for a NaN, which 0 / 0 gives in a view without width.
    if (!(beyond >= 1))
        return std::nullopt;

    const Vector2d edge = centre + way / beyond;
    const double distance = (pos - edge).getR();
    // The alpha is 0.5 at a distance of 25, 1 at 50, 0.5 again at 450, and 0 from 850 on.
    Sign sign = {static_cast<int>(view.spriteToScreenX(edge.x)) - image.getWidth() / 2,
                 static_cast<int>(view.spriteToScreenY(edge.y)) - image.getHeight() / 2,
                 distance < fadeInDistance
                     ? distance / fadeInDistance
                     : std::max(1 - (distance - fadeInDistance) / fadeOutDistance, 0.0)};
    // The edge point is the centre of the picture, so half of it would hang outside the view
    // without these limits.
    BGUI::clampInt(sign.left, marginX, view.getDisplayRight() - marginX - image.getWidth());
    BGUI::clampInt(sign.top, marginY, view.getDisplayBottom() - marginY - image.getHeight());
    return sign;
}

// This blit follows the world matrix, so the signs land in their half of a split screen.
void GooEatWarnings::draw(const SpriteToScreen& view) const
{
    if (image.isMissing())
        return;

    for (const Vector2d& pos : positions) {
        if (const std::optional<Sign> sign = getSign(pos, view))
            image.select({})->blitAlphaFxFTopLeft(sign->left, sign->top, 0, 1, sign->alpha);
    }
}
