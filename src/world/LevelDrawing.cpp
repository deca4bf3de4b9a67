/*
 * Draws what belongs to the level's border and answers where the horizon lies, which it asks of
 * the water. The black fill works in two passes that share blackFillDrawn: the first records
 * whether it painted anything, and the second does nothing unless it did. The first pass must
 * therefore come before the second.
 */
#include "core/Display.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/TransferLevelInfo.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/LevelWater.h"

#include <algorithm>

double Level::getHorizonY(const BGUI::Matrix2d& worldToScreen,
                          const TransferLevelInfo& transfer) const
{
    // A level without water reports 0.
    return waveEngine ? waveEngine->getHorizonY(worldToScreen, transfer) : 0;
}

void Level::drawLevelEdge(const SpriteToScreen& mapping) const
{
    BGUI::Shapes::instance().drawRectEdge(&mapping, edges.left, edges.top, edges.right,
                                          edges.bottom, 0.5, 0.5, 1, 1);
}

void Level::drawFillBlackOutsideLevelEdge(const SpriteCamera& camera, bool secondPass)
{
    if (secondPass && !blackFillDrawn)
        return;

    bool drawn = false;
    const BGUI::Insets& insets = BGUI::display.safeArea;
    if (std::max({insets.left, insets.top, insets.right, insets.bottom}) > 0) {
        const SpriteToScreen view = ElementEngine::plainView(camera, {});
        const double left = view.spriteToScreenX(edges.left);
        const double top = view.spriteToScreenY(edges.top);
        const double right = view.spriteToScreenX(edges.right);
        const double bottom = view.spriteToScreenY(edges.bottom);
        const double width = BGUI::display.width;
        const double height = BGUI::display.height;

        // The black fades in over the last third of the camera's opacity.
        const double alpha = std::clamp((camera.getOpacity() - 2.0 / 3) * 3, 0.0, 1.0);
        // At a camera opacity of 5/6 alpha is 0.5. The corners are already in screen coordinates,
        // hence the null mapping.
        const auto fill = [&](double x1, double y1, double x2, double y2) {
            BGUI::Shapes::instance().drawFillRect(nullptr, x1, y1, x2, y2, 0, 0, 0, alpha);
            drawn = true;
        };
        if (left > 0)
            fill(0, 0, left, height);
        if (right < width)
            fill(right, 0, width, height);
        // The side strips take the full height, so this one and the next span only the width
        // between them. Overlapping corners would look darker while alpha is below 1.
        if (top > 0)
            fill(std::max(0.0, left), 0, std::min(width, right), top);
        if (bottom < height)
            fill(std::max(0.0, left), bottom, std::min(width, right), height);
    }
    if (!secondPass)
        blackFillDrawn = drawn;
}
