#pragma once

namespace BGUI {

class Window;

// While one exists, a deleted window only leaves the tree; when the last one goes, the windows deleted
// meanwhile are destroyed, in the order of their deletion. The window manager holds one through every
// update, draw and event, so that the callers of a callback may finish, whatever it deleted.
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
