#include "effects/water/LightRayEngine.h"

#include "core/math/RandomNumbers.h"
#include "effects/water/WavePool.h"
#include "graphics/images/ImageMap.h"

using BGUI::randomDouble;
using BGUI::Vector2d;

LightRayEngine::LightRayEngine(const WavePool& pool, const Layer& wanted)
    : pool(pool),
      layer(wanted)
{
    double count = pool.getMaxVisibleWorldAndPoolWidth() / layer.spacing;
    if (!pool.getSettings().lotsOfLightRays) {
        count /= 4;
        layer.alphaFactor *= 2;
    }
    rays.resize(Drifter::boundedCount(count));
}

void LightRayEngine::update(const Vector2d& cameraCentre, bool initialising)
{
    constexpr double startDepth = 5;
    constexpr float fadeTime = 0.5f;

    const double dt = BGUI::Timer::dt;
    const WorldBox window = pool.getViewWindow(cameraCentre);
    const double surfaceY = pool.getWaterLevel() - cameraCentre.y;
    const Vector2d cameraMove = cameraCentre - lastCentre;
    lastCentre = cameraCentre;

    for (LightRay& ray : rays) {
        if (ray.dead) {
            ray.restart(1.1f, 2.2f, initialising);
            ray.vel = {randomDouble(-40, 40), 0};
            ray.pos = {randomDouble(window.left, window.right), surfaceY + startDepth};
            ray.width = BGUI::randomFloat(120, 140);
            ray.length = BGUI::randomFloat(900, 1500);
            ray.parallax = randomDouble(layer.parallaxMinimum, layer.parallaxMaximum);
        } else {
            ray.pos -= {cameraMove.x * ray.parallax, cameraMove.y};
        }
        if (!ray.growOlder(fadeTime))
            continue;

        ray.vel.x += randomDouble(-30, 30) * dt;
        ray.pos.x =
            Drifter::wrapped(ray.pos.x + ray.vel.x * dt * ray.parallax, window.left, window.right);
    }
}

void LightRayEngine::draw(const BGUI::Matrix2d& worldToScreen, float opacity) const
{
    constexpr double sunHeight = 1000;

    const auto [map, cell] = picture.select();
    if (!map)
        return;
    map->setNormalBlending();
    map->setBlitColour(1, 1, 1, 1);

    const Vector2d sun = {WavePool::getScreenCentre(worldToScreen).x,
                          pool.getWaterLevel() - sunHeight};

    // The scale applies twice: rays recede quickly as the camera zooms out.
    const double scale = worldToScreen.getScale();
    for (const LightRay& ray : rays) {
        if (ray.dead)
            continue;
        const Vector2d top = lastCentre + ray.pos;
        BGUI::Matrix2d toScreen = worldToScreen;
        toScreen.translate(top);
        toScreen.rotate(-90 - (top - sun).getTheta());
        toScreen.scale(scale * ray.width, scale * ray.length);
        map->blitAlphaQuadFxFMat(cell->x1, cell->y1, cell->x2, cell->y2, toScreen, -0.5f, 0, 0.5f,
                                 0, 0.5f, 1, -0.5f, 1, 1, 1, 1,
                                 ray.alpha * layer.alphaFactor * opacity);
    }
}
