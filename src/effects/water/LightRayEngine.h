#pragma once

#include "effects/particles/ParticlePool.h"
#include "effects/water/Drifter.h"

class WavePool;

// A shaft of light. Its position is the middle of its upper end.
struct LightRay : Drifter {
    static constexpr const char* pictures[] = {"lightray2"};

    float width = 1; // world units
    float length = 1;
};

// One layer of light rays that hang from the surface of a pool and fan out from a sun above the
// view that draws them, so each half of a split screen has its own sun.
class LightRayEngine : public ParticlePool<LightRay> {
public:
    struct Layer {
        double spacing; // world units for each ray
        double parallaxMinimum;
        double parallaxMaximum;
        float alphaFactor;
    };
    static constexpr Layer backLayer = {30, 0.5, 1, 0.025f};
    static constexpr Layer frontLayer = {150, 1, 1.5, 0.035f};

    LightRayEngine(const WavePool& pool, const Layer& layer);

    void update(const BGUI::Vector2d& cameraCentre, bool initialising);
    void draw(const BGUI::Matrix2d& worldToScreen, float opacity) const;

    // Draws through a matrix that starts from the rays' own coordinates, around the camera's centre.
    void drawNormal(const BGUI::Matrix2d& raysToScreen, float opacity) const;

private:
    const WavePool& pool;
    Layer layer;
    float alphaBoost;
    BGUI::Vector2d lastCentre;
};
