/*
 * Requests a Wayland frame callback before a frame is shown and takes an answer that is long
 * overdue as the sign of a hidden window.
 */
#include "host/window/Visibility.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <wayland-client.h>

#include <utility>

namespace host {

Visibility::~Visibility()
{
    // A pending callback holds the address of this object's member and must not fire once that is
    // gone.
    if (nextFrame)
        wl_callback_destroy(nextFrame);
}

void Visibility::beforeFrame(SDL_Window* window)
{
    static constexpr wl_callback_listener listener = {
        .done =
            [](void* nextFrame, wl_callback* callback, uint32_t) {
                *static_cast<wl_callback**>(nextFrame) = nullptr;
                wl_callback_destroy(callback);
            },
    };

    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (nextFrame || !SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_WAYLAND)
        return;
    // The request takes effect with the surface's next commit, so it has to precede the frame's
    // presentation.
    nextFrame = wl_surface_frame(system.info.wl.surface);
    wl_callback_add_listener(nextFrame, &listener, &nextFrame);
    waitingSince = Clock::now();
}

// A desktop that is only slow asks within this time.
bool Visibility::isSeen() const
{
    using namespace std::chrono_literals;
    return !nextFrame || Clock::now() - waitingSince < 250ms;
}

}
