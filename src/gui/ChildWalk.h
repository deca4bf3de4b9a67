#pragma once

#include "gui/Window.h"

#include <cstddef>

namespace BGUI {

// Goes through the children as they stood when it began, so that what a child does may add, remove,
// raise or delete any window. Each is met once; one that has left meanwhile is passed over.
class Window::ChildWalk {
public:
    enum class Order { fromTop, fromBottom };

    ChildWalk(const Window& parent, Order order);
    ChildWalk(const Window& parent, Point nearestTo); // by the distance of their hit shapes
    ~ChildWalk() { entries.resize(first); }

    ChildWalk(const ChildWalk&) = delete;
    ChildWalk& operator=(const ChildWalk&) = delete;

    Window* next();                                           // none at the end
    bool isStillHere() const { return entries[current - 1]; } // the one that next() gave last

    static void passOver(Window& child); // it leaves its parent

private:
    // Of every walk under way, the innermost one's last; kept, so that no walk allocates.
    static inline std::vector<Window*> entries;

    std::size_t first;
    std::size_t current;
    std::size_t end;
};

}
