/*
 * Advances or snaps the slider at each update, and converts between times and screen positions.
 * The slider itself holds the current time, so playing and dragging work on one value.
 * getFramePosOnSlider and getFrameMarkerPos use the same two ends, and undo each other within
 * them.
 */
#include "tools/skeleton/Timeline.h"

#include "core/time/Timer.h"
#include "graphics/Shapes.h"

#include <algorithm>

using namespace BGUI;

void Timeline::togglePlaying()
{
    playing = !playing;
    // A finished pass leaves the slider at 1, where playing would stop again at the next update.
    if (!controls.looping.getSelected() && controls.slider.getSliderValue() >= 1)
        controls.slider.setSliderValue(0);
}

void Timeline::update(const Times& keyTimes)
{
    double time = controls.slider.getSliderValue();
    if (!playing)
        return controls.slider.setSliderValue(getSnapPos(time, keyTimes));

    // The clamp also prevents a division by zero. With a length of 2 s, a dt of 0.02 s adds 0.01.
    time += Timer::dt / std::clamp(controls.length.getTextDouble(), 0.05, 100.0);
    if (time > 1) {
        playing = controls.looping.getSelected();
        // A loop keeps the overshoot, so 1.004 becomes 0.004.
        time = playing ? time - 1 : 1;
    }
    controls.slider.setSliderValue(time);
}

double Timeline::getSnapPos(double time, const Times& keyTimes) const
{
    if (!controls.snap.getSelected())
        return time;

    const double step = std::clamp(controls.increment.getTextDouble(), 0.005, 1.0);
    // With a step of 0.25, 0.375 gives ceil(1.0) and so 0.25, while 0.4 gives ceil(1.1) and so
    // 0.5.
    double best = step * std::ceil(time / step - 0.5); // halfway between two, the earlier one
    for (const double key : keyTimes)
        if (std::abs(time - key) < std::abs(time - best))
            best = key;
    // A multiple can lie past the end: 0.97 with a step of 0.6 gives 1.2, which is cut to 1.
    return best > 0 ? std::min(best, 1.0) : 0;
}

double Timeline::getFramePosOnSlider(double x) const
{
    const int left = controls.slider.getSliderButtonLeftMost();
    const int right = controls.slider.getSliderButtonRightMost();
    return std::clamp((x - left) / (right - left), 0.0, 1.0);
}

Vector2d Timeline::getFrameMarkerPos(double time, bool active) const
{
    const int left = controls.slider.getSliderButtonLeftMost();
    const int right = controls.slider.getSliderButtonRightMost();
    return {left + (right - left) * time, controls.slider.getTop() - (active ? 20.0 : 30.0)};
}

void Timeline::drawMarkers(Times active, const Times& others) const
{
    constexpr double sameTime = 0.01;
    constexpr double square = 5, cross = 15; // pixels from the middle to the edge

    Shapes& shapes = Shapes::instance();
    std::ranges::sort(active);
    double lastDistinct = -1;
    for (const double time : active) {
        const auto [x, y] = getFrameMarkerPos(time, true);
        // Measured from the last square, not the last marker: 0.2, 0.205 and 0.212 give a square,
        // a cross and a square.
        if (time - lastDistinct > sameTime) {
            lastDistinct = time;
            shapes.drawFillRect(nullptr, x - square, y - square, x + square, y + square, 1, 0, 0,
                                1);
        } else {
            shapes.drawLine(nullptr, x - cross, y - cross, x + cross, y + cross, 0.5, 0, 0, 1);
            shapes.drawLine(nullptr, x + cross, y - cross, x - cross, y + cross, 0.5, 0, 0, 1);
        }
    }
    for (const double time : others) {
        const auto [x, y] = getFrameMarkerPos(time, false);
        shapes.drawFillRect(nullptr, x - square, y - square, x + square, y + square, 1, 0.4, 0.4,
                            0.3);
    }
}
