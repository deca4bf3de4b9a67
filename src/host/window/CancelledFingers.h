#pragma once

struct SDL_Window;

namespace host {

// A Wayland desktop takes all fingers away from a window when it finds a gesture of its own in them. SDL
// ignores that, and they would stay down. This makes an SDL_FINGERUP for each. It does nothing under
// another window system.
void watchForCancelledFingers(SDL_Window* window);

}
