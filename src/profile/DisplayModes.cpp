/*
 * Keeps two lists of resolutions, for the full screen and for windows, with one entry per size
 * that notes its colour depths. The constructor takes the desktop's size from the window and then
 * adds a fallback mode that depends on it. Later calls of addDisplay add sizes or depths, which
 * isValidResolution looks up.
 */
#include "profile/DisplayModes.h"

#include "core/Display.h"
#include "platform/KWindow.h"
#include "profile/Options.h"

#include <algorithm>

DisplayModes::DisplayModes()
{
    KWindow* window = BGUI::display.window;
    // Without a window, or with a size of zero, the default desktop size stays.
    if (window && window->getDesktopWidth() > 0 && window->getDesktopHeight() > 0) {
        desktopWidth = static_cast<int>(window->getDesktopWidth());
        desktopHeight = static_cast<int>(window->getDesktopHeight());
    }
    makeSureADisplayModeExists();
}

void DisplayModes::makeSureADisplayModeExists()
{
    if (!fullScreenModes.empty())
        return;
    const bool isLarge = desktopWidth >= 1024 && desktopHeight >= 768;
    // The default desktop of 1080 by 1920 gives 1024 by 768, in 32 bits only.
    fullScreenModes.push_back({isLarge ? 1024 : 800, isLarge ? 768 : 600, false, true});
}

bool DisplayModes::isValidResolution(int width, int height, int depth, bool windowed) const
{
    return std::ranges::any_of(getModes(windowed), [&](const BrenmoDisplayMode& mode) {
        return mode.width == width && mode.height == height &&
               ((depth == 16 && mode.supports16Bit) || (depth == 32 && mode.supports32Bit) ||
                (depth == -1 && (mode.supports16Bit || mode.supports32Bit)));
    });
}

void DisplayModes::addDisplay(bool windowed, int width, int height, int depth)
{
    constexpr std::size_t mostModes = 100;
    if (depth != 16 && depth != 32)
        return;

    std::vector<BrenmoDisplayMode>& modes = windowed ? windowedModes : fullScreenModes;
    auto mode = std::ranges::find_if(modes, [&](const BrenmoDisplayMode& known) {
        return known.width == width && known.height == height;
    });
    // A known size only gains a depth, even when the list is full.
    if (mode == modes.end()) {
        if (modes.size() >= mostModes || !Options::validDisplayResolution(width, height, windowed))
            return;
        // insert may move the list's memory, so the old iterator can't be used afterwards.
        mode = modes.insert(mode, {width, height, false, false});
    }
    (depth == 16 ? mode->supports16Bit : mode->supports32Bit) = true;
}
