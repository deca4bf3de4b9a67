#pragma once

#include "core/Singleton.h"

#include <vector>

struct BrenmoDisplayMode {
    int width = 0; // pixels
    int height = 0;
    bool supports16Bit = false;
    bool supports32Bit = false;
};

// The screen resolutions that the game may use. There is always one for the full screen.
class DisplayModes : public BGUI::Singleton<DisplayModes> {
public:
    const std::vector<BrenmoDisplayMode>& getModes(bool windowed) const
    {
        return windowed ? windowedModes : fullScreenModes;
    }
    bool isValidResolution(int width, int height, int depth, bool windowed) const; // -1: any depth
    void addDisplay(bool windowed, int width, int height, int depth);
    void makeSureADisplayModeExists();

    // The window's size at the start, in window pixels. If the game starts on the full screen, the size
    // that the window has outside of it.
    int getDesktopWidth() const { return desktopWidth; }
    int getDesktopHeight() const { return desktopHeight; }

private:
    friend class BGUI::Singleton<DisplayModes>;
    DisplayModes();
    ~DisplayModes() = default;

    int desktopWidth = 1080; // used when there is no screen
    int desktopHeight = 1920;
    std::vector<BrenmoDisplayMode> fullScreenModes;
    std::vector<BrenmoDisplayMode> windowedModes;
};
