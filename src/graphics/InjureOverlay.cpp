/*
 * Times the flash after a hit and draws it as one tinted quad. takeDamage() restarts the clock,
 * update() moves it on, and draw() derives the opacity from the clock and the last strength.
 */
#include "graphics/InjureOverlay.h"

#include "core/time/Timer.h"
#include "graphics/images/ImageMaps.h"

#include <algorithm>

void InjureOverlay::takeDamage(double newStrength)
{
    sinceDamage = 0;
    strength = newStrength;
    picture = BGUI::ImageMaps::instance().getPair("injureclear");
}

void InjureOverlay::update()
{
    sinceDamage += BGUI::Timer::dt;
}

// Rises until 0.06 s, holds until 0.12 s, then fades. A strength of 0.1 peaks at 1.5 and ends at
// 0.52 s; 0.01 peaks at 0.5 and ends at 0.32 s.
double InjureOverlay::getOpacity() const
{
    constexpr double fadeInEnd = 0.06;
    constexpr double holdEnd = 0.12;

    const double heaviness = std::clamp((strength - 0.01) / 0.09, 0.0, 1.0);
    const double fadeOut = 0.2 + 0.2 * heaviness;

    double opacity = 1;
    if (sinceDamage < fadeInEnd)
        opacity = sinceDamage / fadeInEnd;
    else if (sinceDamage >= holdEnd)
        opacity = std::max(1 - (sinceDamage - holdEnd) / fadeOut, 0.0);
    return opacity * (heaviness + 0.5);
}

void InjureOverlay::draw(int x1, int y1, int x2, int y2) const
{
    const double opacity = getOpacity();
    if (!picture || opacity <= 0)
        return;

    BGUI::ImageMap& map = *picture->imageMap;
    picture->setCell();
    map.setNormalBlending();
    map.setBlitColour(0.7f, 0.1f, 0.3f, opacity);
    map.blitAlphaQuad(x1, y1, x2, y1, x2, y2, x1, y2);
    // Other drawing from this map must not inherit the tint.
    map.setBlitColour(1, 1, 1, 1);
}
