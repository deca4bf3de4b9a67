/*
 * Listens to touch events on SDL's own Wayland connection and answers a cancellation with
 * SDL_FINGERUP events. One listener leads to the next: the registry announces a seat, the seat
 * tells that it has a touch screen, and the touch object reports the cancel. Nothing here waits or
 * dispatches, so the callbacks run when the display's events are dispatched elsewhere.
 */
#include "host/window/CancelledFingers.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <wayland-client.h>

#include <string_view>

namespace host {

namespace {

// Wayland's cancel names no finger, so each one that SDL lists is lifted where it was last.
// Pushing only queues the events and leaves SDL's list alone, so the index skips none.
void liftFingers(void*, wl_touch*)
{
    for (int device = 0; device < SDL_GetNumTouchDevices(); ++device) {
        const SDL_TouchID screen = SDL_GetTouchDevice(device);
        for (int i = 0; i < SDL_GetNumTouchFingers(screen); ++i) {
            const SDL_Finger& finger = *SDL_GetTouchFinger(screen, i);
            SDL_Event event = {};
            event.type = SDL_FINGERUP;
            event.tfinger.touchId = screen;
            event.tfinger.fingerId = finger.id;
            event.tfinger.x = finger.x;
            event.tfinger.y = finger.y;
            SDL_PushEvent(&event);
        }
    }
}

// SDL hears the other events of a touch screen itself.
constexpr wl_touch_listener touchListener = {
    .down = [](void*, wl_touch*, uint32_t, uint32_t, wl_surface*, int32_t, wl_fixed_t,
               wl_fixed_t) {},
    .up = [](void*, wl_touch*, uint32_t, uint32_t, int32_t) {},
    .motion = [](void*, wl_touch*, uint32_t, int32_t, wl_fixed_t, wl_fixed_t) {},
    .frame = [](void*, wl_touch*) {},
    .cancel = liftFingers,
    .shape = nullptr,
    .orientation = nullptr,
};

void seatChanged(void*, wl_seat* seat, uint32_t capabilities)
{
    // Wayland treats it as a protocol error to ask for the touch object of a seat that never had
    // one.
    if (capabilities & WL_SEAT_CAPABILITY_TOUCH)
        wl_touch_add_listener(wl_seat_get_touch(seat), &touchListener, nullptr);
}
constexpr wl_seat_listener seatListener = {.capabilities = seatChanged, .name = nullptr};

void globalAdded(void*, wl_registry* registry, uint32_t name, const char* interface, uint32_t)
{
    constexpr int version = 1; // which knows all events above, and no others
    // A string_view compares the characters; two plain pointers would be compared by address.
    if (interface != std::string_view(wl_seat_interface.name))
        return;
    void* const seat = wl_registry_bind(registry, name, &wl_seat_interface, version);
    wl_seat_add_listener(static_cast<wl_seat*>(seat), &seatListener, nullptr);
}
constexpr wl_registry_listener registryListener = {
    .global = globalAdded,
    .global_remove = [](void*, wl_registry*, uint32_t) {},
};

}

void watchForCancelledFingers(SDL_Window* window)
{
    SDL_SysWMinfo system;
    // SDL_GetWindowWMInfo needs the version filled in beforehand, and fails without it.
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_WAYLAND)
        return;
    wl_registry* const registry = wl_display_get_registry(system.info.wl.display);
    wl_registry_add_listener(registry, &registryListener, nullptr);
}

}
