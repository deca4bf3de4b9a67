/*
 * Computes the visible world rectangle of a camera or of the plain screen, and from it the scales
 * and the matrix. setToCamera and setToScreen both go through set, which writes all the geometry.
 * Opacity, the editor flag and the hidden elements are copied by setToCamera and stay as they are
 * through a later set or setToScreen.
 */
#include "graphics/SpriteToScreen.h"

#include "graphics/SpriteCamera.h"
#include "profile/Options.h"

#include <algorithm>

void SpriteToScreen::setToCamera(const SpriteCamera& camera, double parallaxX, double parallaxY,
                                 int displayLeft, int displayTop, int displayWidth,
                                 int displayHeight, bool horizonLocked,
                                 const TransferLevelInfo& transfer)
{
    opacity = camera.getOpacity();
    isLevelEditor = camera.getIsLevelEditor();
    dontDrawElements = camera.getDontDrawElements();

    // Zoom 2 on 1000 pixels shows 2000 units, so a camera at x 500 with parallax 0.5 sees -750 to
    // 1250.
    const double halfWidth = camera.getZoom() * displayWidth * 0.5;
    const double halfHeight = camera.getZoom() * displayHeight * 0.5;
    const double x = camera.getPos().x * parallaxX;
    const double y = camera.getPos().y * parallaxY;
    set(x - halfWidth, y - halfHeight, x + halfWidth, y + halfHeight, displayLeft, displayTop,
        displayWidth, displayHeight);

    // The waterline is computed from the view before the horizon lock is applied.
    if (horizonLocked && camera.getLevel()) {
        // Moving the view up makes the layer appear lower by the same amount. getHorizonY reads
        // the matrix that the first set has built, so that call must stay before it.
        const double lockedY = y - camera.getLevel()->getHorizonY(matrix, transfer);
        set(x - halfWidth, lockedY - halfHeight, x + halfWidth, lockedY + halfHeight, displayLeft,
            displayTop, displayWidth, displayHeight);
    }
}

void SpriteToScreen::set(double left, double top, double right, double bottom, int newDisplayLeft,
                         int newDisplayTop, int newDisplayWidth, int newDisplayHeight)
{
    spriteLeft = left;
    spriteTop = top;
    spriteRight = right;
    spriteBottom = bottom;
    displayLeft = newDisplayLeft;
    displayTop = newDisplayTop;
    displayWidth = newDisplayWidth;
    displayHeight = newDisplayHeight;

    // A rectangle without a size has no scale; 1 keeps the conversions finite.
    const auto scaleOf = [](int pixels, double units) {
        return pixels != 0 && units != 0 ? pixels / units : 1;
    };
    scaleX = scaleOf(displayWidth, right - left);
    scaleY = scaleOf(displayHeight, bottom - top);

    // The middle of the view lies in the middle of the game's screen, whatever the display rectangle.
    const Options& options = Options::instance();
    // A point is taken relative to the view's centre, scaled, then moved to the screen's centre.
    // For a view from 0 to 2000 on 1000 pixels, x 1500 gives 500 * 0.5 + 500 = 750. scaleX serves
    // both axes here.
    matrix.setTranslate(options.getGameWidth() * 0.5, options.getGameHeight() * 0.5);
    matrix.scale(scaleX);
    matrix.translate(-(left + right) * 0.5, -(top + bottom) * 0.5);
}

void SpriteToScreen::setToScreen()
{
    const int width = Options::instance().getGameWidth();
    const int height = Options::instance().getGameHeight();
    set(0, 0, width, height, 0, 0, width, height);
}

bool SpriteToScreen::isHidden(const Element* element) const
{
    return std::ranges::any_of(dontDrawElements,
                               [element](const auto& hidden) { return hidden.get() == element; });
}
