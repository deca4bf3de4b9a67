#pragma once

#include "core/math/Vector2d.h"
#include "platform/KInput.h"

#include <optional>

// The toolkit's number of a letter key, from 'A' to 'Z'.
constexpr int letterKey(char letter)
{
    return keyA + (letter - 'A');
}

// The unit step that W, A, S or D stands for; nothing for other keys.
constexpr std::optional<BGUI::Vector2d> nudgeDirection(int key)
{
    switch (key) {
    case letterKey('W'):
        return BGUI::Vector2d(0, -1);
    case letterKey('A'):
        return BGUI::Vector2d(-1, 0);
    case letterKey('S'):
        return BGUI::Vector2d(0, 1);
    case letterKey('D'):
        return BGUI::Vector2d(1, 0);
    default:
        return std::nullopt;
    }
}
