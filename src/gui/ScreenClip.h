#pragma once

#include "graphics/ClipRect.h"

#include <optional>

namespace BGUI {

// Clips all drawing to a rectangle of the screen while this object lives. Nested clips intersect.
class ScreenClip {
public:
    explicit ScreenClip(const ClipRect& area);
    ~ScreenClip();

    ScreenClip(const ScreenClip&) = delete;
    ScreenClip& operator=(const ScreenClip&) = delete;

private:
    static void apply(const std::optional<ClipRect>& clip);

    static inline std::optional<ClipRect> current;
    const std::optional<ClipRect> outer;
};

}
