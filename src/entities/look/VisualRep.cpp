/*
 * Keeps the speed settings that the looks share: a range that tells whether a rep suits a speed,
 * and a normal speed from which setMoveSpeed() works out the multiplier for the virtual
 * setScaleMultiplier().
 */
#include "entities/look/VisualRep.h"

#include "core/math/Numbers.h"
#include "graphics/sprites/Sprite.h"

void VisualRep::setMoveSpeedBounds(double least, double most)
{
    moveSpeedMin = least;
    moveSpeedMax = most;
}

bool VisualRep::inMoveSpeedBounds(double speed) const
{
    return speed >= moveSpeedMin && speed <= moveSpeedMax;
}

void VisualRep::setScaleToMoveSpeed(bool on, double normalSpeed, double leastMultiplier,
                                    double mostMultiplier)
{
    scaleToMoveSpeed = on;
    normalMoveSpeed = normalSpeed;
    minScaleMultiplier = leastMultiplier;
    maxScaleMultiplier = mostMultiplier;
}

void VisualRep::setMoveSpeed(double speed)
{
    if (!scaleToMoveSpeed)
        return;

    // A normal speed of 0 gives a multiplier of 1 instead of a division by zero. With a normal
    // speed of 2, moving at 3 gives 1.5, before the limits apply.
    double multiplier = normalMoveSpeed != 0 ? speed / normalMoveSpeed : 1;
    BGUI::clampDouble(multiplier, minScaleMultiplier, maxScaleMultiplier);
    setScaleMultiplier(multiplier);
}

void VisualRep::drawShadowOf(BGUI::Sprite& sprite, const SpriteToScreen& mapping,
                             const BGUI::Colour& colour, const BGUI::Vector2d& offset)
{
    // The sprite is moved for this one draw and then put back, so the shadow doesn't disturb its
    // real position.
    const BGUI::Vector2d pos = sprite.getPos();
    sprite.setPos(pos + offset);
    sprite.drawForceColour(mapping, colour);
    sprite.setPos(pos);
}
