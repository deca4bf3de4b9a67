/*
 * Moves the displayed ratio towards the actual one in each update and draws a bar from the
 * displayed one. Both ratios are kept between 0 and 1.
 */
#include "gui/widgets/ProgressBar.h"

#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "gui/widgets/WidgetDrawing.h"

#include <algorithm>
#include <cmath>

namespace BGUI {

namespace {

// Each second the bar moves by a share of the remaining distance, plus a constant so that it
// arrives.
constexpr double rateOfWay = 4;
constexpr double leastRate = 0.1;

}

void ProgressBar::setActualRatioFull(double ratio)
{
    actualRatioFull = std::clamp(ratio, 0.0, 1.0);
}

void ProgressBar::setDisplayRatioFull(double ratio)
{
    displayRatioFull = std::clamp(ratio, 0.0, 1.0);
}

void ProgressBar::setActualDisplayRatioFull(double ratio)
{
    setActualRatioFull(ratio);
    setDisplayRatioFull(ratio);
}

int ProgressBar::getBarWidth() const
{
    return roundToInt(displayRatioFull * getMaxBarWidth());
}

void ProgressBar::updateSelf()
{
    const double way = actualRatioFull - displayRatioFull;
    // With 0.5 to go and 0.1 seconds passed, the step is (4 * 0.5 + 0.1) * 0.1 = 0.21.
    const double step =
        (rateOfWay * std::abs(way) + leastRate) * Timer::instance().getWindowingDeltaT();
    // A step that would reach or pass the target lands exactly on it instead, so the bar can't
    // swing around it.
    if (smooth && step < std::abs(way))
        displayRatioFull += std::copysign(step, way);
    else
        displayRatioFull = actualRatioFull;
    Window::updateSelf();
}

void ProgressBar::draw()
{
    const ClipRect area = screenRect(*this);
    fillRect(area, Colour(0, 0, 0, 1));
    fillRect({area.left + 1, area.top + 1, area.left + 1 + getBarWidth(), area.bottom - 1},
             grey(0.5, 1));
}

}
