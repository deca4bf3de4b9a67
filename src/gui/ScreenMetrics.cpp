/*
 * Turns the measured screen size into inches and the safe-area insets into margins for the play
 * screen. The state is static, partly here and partly in the global display, so all callers share
 * it. Set the dimensions before asking for inches; until then the defaults of 1920 by 1080 at 100
 * pixels per inch apply.
 */
#include "gui/ScreenMetrics.h"

#include "core/math/Numbers.h"

#include <algorithm>
#include <cmath>

namespace BGUI {

// The sides may come in either order: 1080 and 1920 still give a width of 1920.
void ScreenMetrics::setPhysicalDimensions(int oneSide, int otherSide, int newPixelsPerInch)
{
    physicalWidthPixels = std::max(oneSide, otherSide);
    physicalHeightPixels = std::min(oneSide, otherSide);
    pixelsPerInch = newPixelsPerInch;
}

double ScreenMetrics::toInches(double pixels)
{
    // An unknown density of zero or less gives 0 inches instead of a division by zero.
    return pixelsPerInch > 0 ? pixels / pixelsPerInch : 0;
}

double ScreenMetrics::getPhysicalWidthInches()
{
    return toInches(physicalWidthPixels);
}

double ScreenMetrics::getPhysicalHeightInches()
{
    return toInches(physicalHeightPixels);
}

double ScreenMetrics::getAveragePhysicalDimInches()
{
    return toInches((physicalWidthPixels + physicalHeightPixels) * 0.5);
}

double ScreenMetrics::getPhysicalDiameterInches()
{
    return toInches(std::hypot(physicalWidthPixels, physicalHeightPixels));
}

double ScreenMetrics::getPhysicalAreaSquareInches()
{
    return getPhysicalWidthInches() * getPhysicalHeightInches();
}

void ScreenMetrics::setSafeAreaInsets(int left, int top, int right, int bottom)
{
    display.safeArea = {left, top, right, bottom};
    // Runs the setter again with the same factor to refresh the rendered insets, which would
    // otherwise keep their old values.
    setActualToRenderMult(actualToRenderMult);
}

void ScreenMetrics::setActualToRenderMult(double factor)
{
    const auto toRender = [=](int inset) { return roundToInt(factor * inset); };

    actualToRenderMult = factor;
    const Insets& actual = display.safeArea;
    display.safeAreaRender = {toRender(actual.left), toRender(actual.top), toRender(actual.right),
                              toRender(actual.bottom)};
}

int ScreenMetrics::getInGameSafeLeft()
{
    // A negative inset counts as none, so the margin is the least result: an inset of 44 gives 74,
    // one of -5 gives 30.
    return sideMargin + std::max(getSafeAreaInsetLeftRender(), 0);
}

int ScreenMetrics::getInGameSafeTop()
{
    return edgeMargin + std::max(getSafeAreaInsetTopRender(), 0);
}

int ScreenMetrics::getInGameSafeRight()
{
    return sideMargin + std::max(getSafeAreaInsetRightRender(), 0);
}

int ScreenMetrics::getInGameSafeBottom()
{
    return edgeMargin + std::max(getSafeAreaInsetBottomRender(), 0);
}

double ScreenMetrics::pixToVirtX(int x)
{
    return display.width ? static_cast<double>(x) / display.width : 0;
}

double ScreenMetrics::pixToVirtY(int y)
{
    return display.height ? static_cast<double>(y) / display.height : 0;
}

}
