#pragma once

#include <optional>

namespace BGUI {

// One axis of a scrollable window: how far its content is scrolled, and the bar that shows it and
// changes it. Positions are the window's own pixels along that axis.
class ScrollBar {
public:
    ScrollBar(int firstArrow, int lastArrow, int thickness)
        : firstArrow(firstArrow),
          lastArrow(lastArrow),
          thickness(thickness)
    {}

    bool isNeeded(int space) const { return contentSize > 0 && contentSize > space; }
    void layOut(bool isShown, int newViewSize);
    int getNearestOffset(int wanted) const; // clamps the offset to the content

    // Pointer handling. Each returns the new offset, or nothing if it does not change.
    std::optional<int> press(int at);
    // Returns to the start when the pointer strays.
    std::optional<int> dragThumb(int at, bool isNearBar) const;
    std::optional<int> repeatPage(int at) const; // while it is beside the thumb
    void release() { held = Part::none; }

    int contentSize = 0;
    int viewSize = 0;
    int offset = 0;

    const int firstArrow; // length of the button before the track
    const int lastArrow;
    const int thickness;

    bool isShown = false;
    int trackStart = 0; // a track of length 0 is neither drawn nor hit
    int trackEnd = 0;
    int thumbStart = 0;
    int thumbEnd = 0;

private:
    enum class Part { none, thumb, beforeThumb, afterThumb };

    Part partAt(int at) const;
    std::optional<int> page() const;

    Part held = Part::none;
    int pressedAt = 0;
    int offsetAtPress = 0;
};

}
