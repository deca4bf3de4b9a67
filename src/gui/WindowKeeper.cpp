#include "gui/WindowKeeper.h"

#include "gui/Window.h"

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

    // A destructor may delete further windows; those go at once.
    for (std::size_t i = 0; i < deleted.size(); ++i)
        Window::destroy(*deleted[i]);
    deleted.clear();
}

void WindowKeeper::dispose(Window& window)
{
    if (keepers > 0)
        deleted.push_back(&window);
    else
        Window::destroy(window);
}

}
