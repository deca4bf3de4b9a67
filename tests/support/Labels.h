#pragma once

#include "gui/widgets/Label.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace support {

// Returns the labels in sight within a window, those in front first.
inline std::vector<BGUI::Label*> labelsIn(const BGUI::Window& window)
{
    std::vector<BGUI::Label*> labels;
    for (BGUI::Window* child : window.getChildren()) {
        if (!child->isVisible())
            continue;
        if (auto* label = dynamic_cast<BGUI::Label*>(child))
            labels.push_back(label);
        std::ranges::copy(labelsIn(*child), std::back_inserter(labels));
    }
    return labels;
}

}
