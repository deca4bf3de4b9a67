#pragma once

#include <chrono>

struct SDL_Window;
struct wl_callback;

namespace host {

// Tells whether anybody can see the window's frames. A Wayland desktop asks a window for its next frame only
// while somebody can: not behind other windows or on a screen that is off. SDL then waits for it in vain, a
// while in each frame. Under another window system, all frames count as seen.
class Visibility {
public:
    Visibility() = default;
    ~Visibility();

    Visibility(const Visibility&) = delete;
    Visibility& operator=(const Visibility&) = delete;

    void beforeFrame(SDL_Window* window); // before each that is shown
    bool isSeen() const;

private:
    using Clock = std::chrono::steady_clock;

    wl_callback* nextFrame = nullptr; // null once the desktop has asked for it
    Clock::time_point waitingSince;
};

}
