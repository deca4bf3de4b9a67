#include "gui/WindowKeeper.h"

#include "gui/Window.h"

#include <utility>
#include <vector>

namespace BGUI {

namespace {

int keepers = 0;
std::vector<Window*> deleted; // in the order of their deletion

}

WindowKeeper::WindowKeeper()
{
    ++keepers;
}

WindowKeeper::~WindowKeeper()
{
    if (--keepers > 0)
        return;

    // Windows that these destructors delete are destroyed at once.
    for (Window* window : std::exchange(deleted, {}))
        Window::destroy(*window);
}

void WindowKeeper::dispose(Window& window)
{
    if (keepers > 0)
        deleted.push_back(&window);
    else
        Window::destroy(window);
}

}
