#pragma once

#include "gui/buttons/Button.h"

#include <array>
#include <cstddef>

namespace BGUI {

// What a button draws in each of its states. An unknown state gets a default Look.
template <class Look>
class ButtonLooks {
public:
    Look& operator[](Button::State state) { return looks[state]; }

    const Look& of(const Button& button) const
    {
        static const Look unknown;
        const auto state = static_cast<std::size_t>(button.getState());
        return state < looks.size() ? looks[state] : unknown;
    }

    auto begin() { return looks.begin(); }
    auto end() { return looks.end(); }

private:
    std::array<Look, 4> looks;
};

}
