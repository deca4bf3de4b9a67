#pragma once

#include "graphics/ClipRect.h"

#include <optional>

namespace BGUI {

// Cuts everything that is drawn while it lives to a rectangle of the screen, and to those of the clips
// around it.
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
