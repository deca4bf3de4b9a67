#pragma once

#include "core/math/Vector2d.h"
#include "profile/Options.h"

// The promotion screen is designed for a tablet of 1024 by 768 pixels. A phone shows it smaller, in
// the middle of its title screen.
namespace PromotionLayout {

inline double getScale()
{
    return Options::isIPad() ? 1 : 5.0 / 6;
}

// Returns pixels from the screen's top left corner.
inline BGUI::Vector2d convertPosition(double x, double y)
{
    constexpr double designWidth = 1024;
    const double margin = (Options::getTitleScreenWidth() - designWidth * getScale()) / 2;
    return {margin + x * getScale(), y * getScale()};
}

}
