#pragma once

namespace BGUI {

class Window;

// Delays the destruction of windows. While a keeper exists, a deleted window only leaves the tree;
// when the last keeper ends, those windows are destroyed in the order of their deletion. The window
// manager holds one during every update, draw and event, so that a callback may delete its callers.
class WindowKeeper {
public:
    WindowKeeper();
    ~WindowKeeper();

    WindowKeeper(const WindowKeeper&) = delete;
    WindowKeeper& operator=(const WindowKeeper&) = delete;

private:
    friend class Window;
    static void dispose(Window& window); // at once when there is no keeper
};

}
