#pragma once

#include "graphics/SpriteCamera.h"

class ElementWater;
class Level;

// The water of one level, which the level owns and draws between its layers. The effects module
// implements it.
class LevelWater : public ViewedLevel {
public:
    virtual ~LevelWater() = default;

    // Creates a body of water from the region, and keeps no reference to the region.
    virtual void addElementWater(const ElementWater& region, Level& level) = 0;
    virtual void clearPools() = 0;

    virtual void deactivateVisuals() = 0; // play has left the level; may be called again

    // The passes, back to front.
    virtual void drawSky(const SpriteToScreen& mapping, const TransferLevelInfo& transfer) = 0;
    virtual void drawFarBack(const SpriteToScreen& mapping, const TransferLevelInfo& transfer) = 0;
    virtual void drawBack(const SpriteToScreen& mapping, const TransferLevelInfo& transfer) = 0;
    virtual void drawParticles(const SpriteToScreen& mapping) = 0;
    virtual void drawFront(const SpriteToScreen& mapping, const TransferLevelInfo& transfer) = 0;
};
