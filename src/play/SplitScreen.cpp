/*
 * Divides the screen into views and converts points between the screen and a view.
 * setUpForSplitScreen settles the layout and sizes once; the conversions, the hit test and the
 * drawing all follow from them. To draw, beginView turns and clips the window for one view, and
 * endViews restores the whole screen.
 */
#include "play/SplitScreen.h"

#include "gui/Manager.h"
#include "gui/widgets/WidgetDrawing.h"
#include "platform/KWindow.h"
#include "platform/drawing/KMatrix.h"
#include "profile/Options.h"

#include <algorithm>

using BGUI::Vector2d;

namespace {

KMatrix translation(double x, double y)
{
    KMatrix matrix;
    matrix.translation(static_cast<float>(x), static_cast<float>(y), 0);
    return matrix;
}

KMatrix quarterTurn(bool clockwise)
{
    KMatrix matrix;
    matrix.rotationZ(clockwise ? -1.5707964f : 1.5707964f);
    return matrix;
}

}

SplitScreen SplitScreen::setUpForSplitScreen(int numPlayers)
{
    Options& options = Options::instance();
    // Must come before the split options are read below.
    options.setInGameSplitScreenOptionsFromSave();

    const host::Size screen = {options.getWidth(), options.getHeight()};
    host::Size view = screen;
    Layout layout = oneView;
    if (numPlayers >= 2 && options.isSplitScreen()) {
        layout = options.isSplitScreenVertical() ? vertical : horizontal;
        (layout == vertical ? view.width : view.height) /= 2;
        // The screen is halved first and the sides are swapped after that: 1024 by 768, split
        // vertically, gives 512 by 768 and then a turned view of 768 by 512.
        if (options.isSplitScreenUpsideDown()) {
            layout = upsideDown;
            std::swap(view.width, view.height);
        }
    }

    options.setGameWidth(view.width);
    options.setGameHeight(view.height);
    return {layout, screen, view};
}

Vector2d SplitScreen::convertSplitScreenToScreenPoint(int index, const Vector2d& point) const
{
    // Both turned views have their top at the divider and their bottom at an outer edge. With
    // views of 768 by 512, the origin of view 0 is at (512, 0) and that of view 1 at (512, 768).
    if (layout == upsideDown)
        return index == 0 ? Vector2d(view.height - point.y, point.x)
                          : Vector2d(view.height + point.y, view.width - point.x);
    // In the vertical layout view 0 is the right half; getViewAt must agree with this.
    if (layout == vertical && index == 0)
        return point + Vector2d(view.width, 0);
    if (layout == horizontal && index == 1)
        return point + Vector2d(0, view.height);
    return point;
}

Vector2d SplitScreen::convertScreenToSplitScreenPoint(int index, const Vector2d& point) const
{
    if (layout == upsideDown)
        return index == 0 ? Vector2d(point.y, view.height - point.x)
                          : Vector2d(view.width - point.y, point.x - view.height);
    // Without a turn the two systems differ only by the view's origin.
    return point - convertSplitScreenToScreenPoint(index, {});
}

int SplitScreen::getViewAt(const Vector2d& screenPoint) const
{
    const bool isOnLeft = screenPoint.x < screen.width / 2;
    switch (layout) {
    case upsideDown:
        return isOnLeft ? 0 : 1;
    case vertical:
        return isOnLeft ? 1 : 0;
    case horizontal:
        return screenPoint.y < screen.height / 2 ? 0 : 1;
    default:
        return 0;
    }
}

Vector2d SplitScreen::getPixelInView(int index, Vector2d screenPixel) const
{
    double& across = isSideBySide() ? screenPixel.x : screenPixel.y;
    const int length = isSideBySide() ? screen.width : screen.height;
    const int line = length / 2;
    // A pixel in the other view moves to the nearest one across the divider. At a width of 1024 in
    // the vertical layout, x = 300 becomes 512 for view 0, and x = 700 becomes 511 for view 1.
    if (isSplit() && getViewAt(screenPixel) != index)
        across = across < line ? line : line - 1;
    else if (isSplit() && across == length - 1)
        across = 2 * line - 1; // no view shows the last pixel of an odd number

    // Pixels are turned about their middles. Their corners would leave the view.
    const Vector2d middle(0.5, 0.5);
    // In turned view 0 with a height of 512, screen x = 0 gives 511 this way; turned by its corner
    // it would give 512, one beyond the last row.
    return convertScreenToSplitScreenPoint(index, screenPixel + middle) - middle;
}

// The platform's world matrix has y growing upward.
void SplitScreen::beginView(int index) const
{
    const Vector2d origin = convertSplitScreenToScreenPoint(index, {});
    const Vector2d opposite =
        convertSplitScreenToScreenPoint(index, Vector2d(view.width, view.height));
    const KMatrix turn = layout == upsideDown ? quarterTurn(index == 0) : KMatrix();
    const KMatrix matrix = turn * translation(origin.x, -origin.y);

    KWindow& window = *BGUI::Manager::instance().getWindow();
    // A turned view's origin is not its top left corner on the screen, so the edges have to be
    // sorted before clipping.
    const auto [left, right] = std::minmax(origin.x, opposite.x);
    const auto [top, bottom] = std::minmax(origin.y, opposite.y);
    window.setWorldMatrix(&matrix);
    window.setClipRect(true, left, top, right, bottom);
}

void SplitScreen::endViews() const
{
    KWindow& window = *BGUI::Manager::instance().getWindow();
    window.setDefaultWorldView();
    window.setClipRect(false, 0, 0, screen.width, screen.height);
}

void SplitScreen::drawDivider() const
{
    // These are whole-screen coordinates, so the divider belongs after endViews. The layout is not
    // checked for a split, so a call with one view would still draw a line.
    const int middleX = screen.width / 2;
    const int middleY = screen.height / 2;
    if (isSideBySide())
        BGUI::fillRect({middleX - 1, 0, middleX + 1, screen.height}, {0.4f, 0.463f, 0.545f, 1});
    else
        BGUI::fillRect({0, middleY - 1, screen.width, middleY + 1}, {0.79f, 0.38f, 0.01f, 1});
}
