#pragma once

class KWindow;

namespace BGUI {

struct Insets {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;
};

// The game's window, for the modules below the window manager. Only the manager writes it.
struct Display {
    KWindow* window = nullptr; // the world matrix is set on it
    int width = 0;             // screen pixels
    int height = 0;
    Insets safeArea;
    Insets safeAreaRender;   // safeArea times a factor, which the game leaves at 1
    bool isHalfSize = false; // size classes of other devices; the game never sets them
    bool isDoubleSize = false;
};

inline Display display;

}
