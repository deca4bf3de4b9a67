/*
 * Copies a window's children to the end of one shared list and steps through that copy. Walks may
 * nest, but must end in the reverse order of their start, since the destructor cuts the list back
 * to the walk's first entry.
 */
#include "gui/ChildWalk.h"

#include <algorithm>

namespace BGUI {

Window::ChildWalk::ChildWalk(const Window& parent, Order order)
    : first(entries.size()),
      current(first),
      end(first + parent.children.size())
{
    const std::vector<Window*>& children = parent.children;
    if (order == Order::fromTop)
        entries.insert(entries.end(), children.begin(), children.end());
    else
        entries.insert(entries.end(), children.rbegin(), children.rend());
}

Window::ChildWalk::ChildWalk(const Window& parent, Point nearestTo)
    : ChildWalk(parent, Order::fromTop)
{
    // Sorts only this walk's part, so outer walks keep their order.
    std::ranges::sort(
        entries.begin() + static_cast<std::ptrdiff_t>(first), entries.end(), {},
        [&](const Window* child) { return child->getContainsDistance(nearestTo.x, nearestTo.y); });
}

Window* Window::ChildWalk::next()
{
    // Goes by index, as a nested walk may make the list reallocate.
    while (current < end)
        if (Window* child = entries[current++])
            return child;
    return nullptr;
}

void Window::ChildWalk::passOver(Window& child)
{
    // Blanks the child in every active walk; erasing it would shift their indices.
    std::ranges::replace(entries, &child, static_cast<Window*>(nullptr));
}

}
