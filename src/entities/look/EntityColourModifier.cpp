/*
 * Blends the effect colours of recent meals into one tint. eatEntity only adds an entry, and
 * update ages, fades and drops the entries and works out the tint that the getters return, so a
 * meal shows from the next update on.
 */
#include "entities/look/EntityColourModifier.h"

#include "core/time/Timer.h"
#include "entities/ElementEntity.h"

#include <algorithm>

// A meal of a third of the eater's area tints it fully.
void EntityColourModifier::eatEntity(const ElementEntity& eater, const ElementEntity& prey)
{
    const BGUI::Colour colour = prey.getFinalEffectColour();
    tints.push_back(
        {colour.r, colour.g, colour.b, 3 * prey.getActualArea() / eater.getActualArea()});
}

void EntityColourModifier::update()
{
    constexpr double fadeIn = 0.15; // seconds
    constexpr double fadeOut = 1;
    constexpr double lifetime = 2.5;

    double total = 0;
    TintEntry sum = {0, 0, 0, 0};
    for (TintEntry& tint : tints) {
        tint.age += BGUI::Timer::dt;
        // The smaller of the two ramps counts: the fade is 0.5 at an age of 0.075 and again at 2.
        const double fade = std::min(tint.age / fadeIn, (lifetime - tint.age) / fadeOut);
        const double weight = tint.weight * std::clamp(fade, 0.0, 1.0);
        total += weight;
        sum.red += weight * tint.red;
        sum.green += weight * tint.green;
        sum.blue += weight * tint.blue;
    }
    std::erase_if(tints, [](const TintEntry& tint) { return tint.age > lifetime; });

    // White makes up whatever the weights lack of 1.
    const double white = std::max(1 - total, 0.0);
    // The divisor is at least 1, so without meals the tint is plain white. A total of 0.6 is
    // filled up with 0.4 of white, while a total of 3 leaves no white and is averaged.
    red = (sum.red + white) / (total + white);
    green = (sum.green + white) / (total + white);
    blue = (sum.blue + white) / (total + white);
}
