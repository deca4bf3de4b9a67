#pragma once

namespace BGUI {

// The fonts of the game, by what they are used for. Several slots may share one font.
enum class FontSlot {
    comic = 0,
    menu = 1, // menus and the developer's displays; the same font as `smaller`
    normal = 2,
    smaller = 3,
    bigger = 4, // holds no font, and draws nothing
    tiny = 5,
    title = 6,
    subtitle = 7,
    smallButton = 8, // the same font as `smaller`
    button = 9,
};

}
