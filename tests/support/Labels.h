#pragma once

#include "gui/widgets/Label.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace support {

// Returns the widgets of a class that are in sight within a window, those in front first.
template <class Widget>
std::vector<Widget*> widgetsIn(const BGUI::Window& window)
{
    std::vector<Widget*> widgets;
    for (BGUI::Window* child : window.getChildren()) {
        if (!child->isVisible())
            continue;
        if (auto* widget = dynamic_cast<Widget*>(child))
            widgets.push_back(widget);
        std::ranges::copy(widgetsIn<Widget>(*child), std::back_inserter(widgets));
    }
    return widgets;
}

inline std::vector<BGUI::Label*> labelsIn(const BGUI::Window& window)
{
    return widgetsIn<BGUI::Label>(window);
}

}
