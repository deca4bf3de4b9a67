/*
 * Keeps the clip in force in one static value, while each object remembers the one before it, so
 * destruction restores what construction narrowed. Objects must therefore end in reverse order of
 * creation, as local variables do.
 */
#include "gui/ScreenClip.h"

#include "core/Display.h"
#include "platform/KWindow.h"

#include <algorithm>

namespace BGUI {

ScreenClip::ScreenClip(const ClipRect& area) : outer(current)
{
    ClipRect inner = area;
    if (outer) {
        inner.left = std::max(inner.left, outer->left);
        inner.top = std::max(inner.top, outer->top);
        inner.right = std::min(inner.right, outer->right);
        inner.bottom = std::min(inner.bottom, outer->bottom);
    }
    apply(inner);
}

ScreenClip::~ScreenClip()
{
    apply(outer);
}

void ScreenClip::apply(const std::optional<ClipRect>& clip)
{
    current = clip;
    if (!display.window)
        return;
    // Without a clip the four sides are mere fillers beside a false first argument.
    const ClipRect area = clip.value_or(ClipRect());
    display.window->setClipRect(clip.has_value(), area.left, area.top, area.right, area.bottom);
}

}
