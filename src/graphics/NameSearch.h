#pragma once

#include <string_view>
#include <vector>

namespace BGUI {

// Searches a map by name for the editors' lists. Appends the items whose name begins with the text,
// then those whose name contains it, each in name order. Stops as soon as the list is longer than
// maxCount.
template <class Registry, class Item, class ToItem>
void appendByName(const Registry& registry, std::string_view search, int maxCount,
                  std::vector<Item>& found, ToItem toItem)
{
    for (const bool atBeginning : {true, false})
        for (const auto& [name, entry] : registry) {
            const std::size_t position = name.find(search);
            if (position == std::string_view::npos || (position == 0) != atBeginning)
                continue;
            found.push_back(toItem(entry));
            if (static_cast<int>(found.size()) > maxCount)
                return;
        }
}

}
