/*
 * Turns content size, view size and offset into track and thumb positions, and pointer positions
 * back into offsets. layOut must run before the pointer methods, which use its results. press
 * remembers the part hit and the offset at that moment for dragThumb and repeatPage; the offsets
 * returned are not clamped, so the caller has to do that and store them.
 */
#include "gui/scrolling/ScrollBar.h"

#include "core/math/Numbers.h"

#include <algorithm>

namespace BGUI {

void ScrollBar::layOut(bool shown, int newViewSize)
{
    isShown = shown;
    viewSize = newViewSize;
    offset = getNearestOffset(offset); // the content may have shrunk

    trackStart = firstArrow;
    trackEnd = std::max(viewSize - lastArrow, trackStart);
    // A hidden bar may have a content size of 0, by which the next step would divide.
    if (!isShown)
        return;

    // With content 400, view 200 and buttons of 20, the track of 160 gives 0.4 per pixel, so
    // offset 100 puts the thumb from 60 to 140.
    const double perPixel = static_cast<double>(trackEnd - trackStart) / contentSize;
    thumbStart = trackStart + roundToInt(offset * perPixel);
    thumbEnd = thumbStart + std::max(roundToInt(viewSize * perPixel), 0);
}

int ScrollBar::getNearestOffset(int wanted) const
{
    return std::clamp(wanted, 0, std::max(contentSize - viewSize, 0));
}

ScrollBar::Part ScrollBar::partAt(int at) const
{
    if (at < trackStart || at >= trackEnd)
        return Part::none;
    if (at < thumbStart)
        return Part::beforeThumb;
    return at < thumbEnd ? Part::thumb : Part::afterThumb;
}

std::optional<int> ScrollBar::press(int at)
{
    held = partAt(at);
    pressedAt = at;
    offsetAtPress = offset;
    return page();
}

std::optional<int> ScrollBar::page() const
{
    if (held == Part::beforeThumb)
        return offset - viewSize;
    if (held == Part::afterThumb)
        return offset + viewSize;
    return std::nullopt;
}

std::optional<int> ScrollBar::dragThumb(int at, bool isNearBar) const
{
    if (held != Part::thumb || !isShown || trackEnd <= trackStart)
        return std::nullopt;
    if (!isNearBar)
        return offsetAtPress;

    const double perPixel = static_cast<double>(contentSize) / (trackEnd - trackStart);
    // Counts from the press and not from the previous drag, so that rounding doesn't add up.
    return offsetAtPress + roundToInt((at - pressedAt) * perPixel);
}

std::optional<int> ScrollBar::repeatPage(int at) const
{
    const bool isBeyondThumb = held == Part::beforeThumb ? at < thumbStart : at >= thumbEnd;
    return isBeyondThumb ? page() : std::nullopt;
}

}
