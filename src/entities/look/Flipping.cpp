/*
 * Runs the 0.2-second squash: start() arms it, update() counts the time and mirrors the entity
 * after the midpoint, and drawUpdate() only reads that state to distort the transform.
 */
#include "entities/look/Flipping.h"

#include "core/time/Timer.h"
#include "entities/ElementEntity.h"

#include <algorithm>

namespace {

constexpr double duration = 0.2; // seconds

}

void Flipping::start(double middle, double end)
{
    active = true;
    flipped = false;
    middleAngle = middle;
    endAngle = end;
    elapsed = 0;
}

void Flipping::update(ElementEntity& entity)
{
    elapsed += BGUI::Timer::dt;
    if (!active)
        return;

    // Comes before active is cleared, so one long frame that covers the whole flip still mirrors
    // the entity.
    if (!flipped && elapsed > duration / 2) {
        flipped = true;
        if (flipType == turn && !entity.getStaticBody()) {
            entity.setAngularVel(0);
            entity.setBodyTransform(entity.getBodyPos(), endAngle);
        }
        entity.mirror();
    }
    active = elapsed < duration;
}

void Flipping::drawUpdate(BGUI::Matrix2d& transform) const
{
    constexpr double deepestSquash = 0.35;

    if (!active)
        return;

    // Rises from 0 to 1 at 0.1 seconds and falls back to 0 at 0.2. At 0.05 seconds the depth is
    // 0.5, which scales the height by 0.825.
    const double depth = std::max(1 - std::abs(2 * elapsed / duration - 1), 0.0);
    const double across = flipType == turn ? middleAngle : 0;
    transform.rotate(-across);
    transform.scaleY(1 - deepestSquash * depth);
    transform.rotate(across);
}
