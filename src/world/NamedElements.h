#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

// The elements of one kind that a level knows by name, in the order in which they came.
template <class Kind>
class NamedElements {
public:
    using Pointer = std::shared_ptr<Kind>;

    void add(const Pointer& element) { elements.push_back(element); }
    int size() const { return static_cast<int>(elements.size()); }
    Pointer get(int i) const { return i >= 0 && i < size() ? elements[i] : nullptr; }

    // Returns the first element of that name, or null.
    Pointer get(const std::string& name) const
    {
        const auto found = std::find_if(elements.begin(), elements.end(), [&](const auto& element) {
            return element->getName() == name;
        });
        return found != elements.end() ? *found : nullptr;
    }

private:
    std::vector<Pointer> elements;
};
