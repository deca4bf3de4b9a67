#pragma once

#include "effects/particles/ParticlePool.h"
#include "effects/water/Drifter.h"

class WavePool;

struct WaterDebris : Drifter {
    static constexpr const char* pictures[] = {"particle1"};
};

// One layer of specks that drift in a pool. They show the player how fast the camera moves.
class WaterDebrisEngine : public ParticlePool<WaterDebris> {
public:
    // Behind the surface, among the creatures, or close to the viewer.
    enum class Depth { far, middle, near };

    WaterDebrisEngine(const WavePool& pool, Depth depth);

    // Specks are invisible above the reference line and fade in below it.
    void update(const BGUI::Vector2d& cameraCentre, double referenceY, bool initialising);
    void draw(const BGUI::Matrix2d& worldToScreen, float opacity) const;

    // Draws through a matrix that starts from the specks' own coordinates, around the camera's centre.
    void drawNormal(const BGUI::Matrix2d& specksToScreen, float opacity) const;

    Depth getDepth() const { return depth; }
    float getSizeScale() const { return sizeScale; }

private:
    const WavePool& pool;
    Depth depth;
    float sizeScale;
    BGUI::Vector2d lastCentre;
};
