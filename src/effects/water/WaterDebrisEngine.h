#pragma once

#include "core/math/Matrix2d.h"
#include "effects/EffectCell.h"
#include "effects/water/Drifter.h"

#include <span>
#include <vector>

class WavePool;

struct WaterDebris : Drifter {
    float size = 1; // the drawn width before the layer's scale
};

// One layer of specks that drift in a pool. They show the player how fast the camera moves.
class WaterDebrisEngine {
public:
    // Behind the surface, among the creatures, or close to the viewer.
    enum class Depth { far, middle, near };

    WaterDebrisEngine(const WavePool& pool, Depth depth);

    // Specks are invisible above the reference line and fade in below it.
    void update(const BGUI::Vector2d& cameraCentre, double referenceY, bool initialising);
    void draw(const BGUI::Matrix2d& worldToScreen, float opacity) const;

    Depth getDepth() const { return depth; }
    float getSizeScale() const { return sizeScale; }
    std::span<const WaterDebris> getSpecks() const { return specks; }

private:
    const WavePool& pool;
    Depth depth;
    float sizeScale;
    std::vector<WaterDebris> specks;
    BGUI::Vector2d lastCentre;
    EffectCell picture = "particle1";
};
