#pragma once

#include "gui/Window.h"

#include <cstddef>

namespace BGUI {

// Iterates over a snapshot of a window's children, so that a child's callback may add, remove,
// raise or delete any window. Each child is visited once; one that was removed meanwhile is
// skipped.
class Window::ChildWalk {
public:
    enum class Order { fromTop, fromBottom };

    ChildWalk(const Window& parent, Order order);
    ChildWalk(const Window& parent, Point nearestTo); // sorted by the distance of their hit shapes
    ~ChildWalk() { entries.resize(first); }

    ChildWalk(const ChildWalk&) = delete;
    ChildWalk& operator=(const ChildWalk&) = delete;

    Window* next(); // none at the end
    // Asks about the child that next() returned last.
    bool isStillHere() const { return entries[current - 1]; }

    static void passOver(Window& child); // it leaves its parent

private:
    // The snapshots of all active walks, innermost last. Shared, so that a walk does not allocate.
    static inline std::vector<Window*> entries;

    std::size_t first;
    std::size_t current;
    std::size_t end;
};

}
