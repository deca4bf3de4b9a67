/*
 * Keeps a fixed number of light rays alive around the camera and draws them as long quads that
 * lean away from a sun above the water. An update shifts the rays against the camera's movement,
 * fills the free slots with new rays, and then ages and moves them all. Positions are relative to
 * the camera centre stored by the last update, and drawing adds that same centre back, so update
 * must run before draw for each camera position.
 */
#include "effects/water/LightRayEngine.h"

#include "core/math/RandomNumbers.h"
#include "effects/water/WavePool.h"
#include "graphics/images/ImageMap.h"

using BGUI::randomDouble;
using BGUI::Vector2d;

// Where there are fewer rays, they are brighter.
LightRayEngine::LightRayEngine(const WavePool& pool, const Layer& layer)
    : ParticlePool(Drifter::boundedCount(pool.getMaxVisibleWorldAndPoolWidth() / layer.spacing /
                                         (pool.getSettings().lotsOfLightRays ? 1 : 4))),
      pool(pool),
      layer(layer),
      alphaBoost(pool.getSettings().lotsOfLightRays ? 1 : 2)
{}

void LightRayEngine::update(const Vector2d& cameraCentre, bool initialising)
{
    constexpr double startDepth = 5;
    constexpr float fadeTime = 0.5f;

    const double dt = BGUI::Timer::dt;
    const WorldBox window = pool.getViewWindow(cameraCentre);
    const double surfaceY = pool.getWaterLevel() - cameraCentre.y;
    const Vector2d cameraMove = cameraCentre - lastCentre;
    lastCentre = cameraCentre;

    // If the camera moves 10 to the right, a ray with a parallax of 0.5 shifts 5 to the left.
    // Vertically the full movement applies, which keeps the rays at the surface. This must precede
    // the refill, since new rays are already placed around the new centre.
    changeEach([&](LightRay& ray) { ray.pos -= {cameraMove.x * ray.parallax, cameraMove.y}; });
    // Ends when no slot is free. That relies on recyclesOldest being false: a kind that recycles
    // would go on giving up its oldest ray and the loop would not end.
    while (LightRay* const ray = popInactive()) {
        ray->start(1.1f, 2.2f, initialising);
        ray->vel = {randomDouble(-40, 40), 0};
        ray->pos = {randomDouble(window.left, window.right), surfaceY + startDepth};
        ray->width = BGUI::randomFloat(120, 140);
        ray->length = BGUI::randomFloat(900, 1500);
        ray->parallax = randomDouble(layer.parallaxMinimum, layer.parallaxMaximum);
        pushActive(ray);
    }

    changeEach([&](LightRay& ray) {
        if (!ray.fade(fadeTime))
            return;
        ray.vel.x += randomDouble(-30, 30) * dt;
        // Wrapping brings a ray that leaves one side of the window in at the other, so the number
        // in view holds while the camera travels.
        ray.pos.x =
            Drifter::wrapped(ray.pos.x + ray.vel.x * dt * ray.parallax, window.left, window.right);
    });
}

void LightRayEngine::draw(const BGUI::Matrix2d& worldToScreen, float opacity) const
{
    BGUI::Matrix2d raysToScreen = worldToScreen;
    raysToScreen.translate(lastCentre);
    // Over a width of 1200, the back layer has 40 rays with a boost of 1, or 10 rays with a boost
    // of 2.
    drawNormal(raysToScreen, alphaBoost * opacity);
}

void LightRayEngine::drawNormal(const BGUI::Matrix2d& raysToScreen, float opacity) const
{
    constexpr double sunHeight = 1000;

    const EffectCell::Found picture = getPicture(0).select();
    if (!picture.map)
        return;
    picture.map->setNormalBlending();
    picture.map->setBlitColour(1, 1, 1, 1);

    // The sun is in the rays' coordinates, hence the subtraction of lastCentre.y. Its x follows
    // the middle of the screen that this matrix draws to.
    const Vector2d sun = {WavePool::getScreenCentre(raysToScreen).x,
                          pool.getWaterLevel() - sunHeight - lastCentre.y};

    // The scale applies twice: rays recede quickly as the camera zooms out.
    const double scale = raysToScreen.getScale();
    const BGUI::Cell& cell = *picture.cell;
    forEachActive([&](const LightRay& ray) {
        BGUI::Matrix2d toScreen = raysToScreen;
        toScreen.translate(ray.pos);
        // The quad's origin is the middle of its upper end, so the ray turns about its own
        // position. Rays start 1005 below the sun, so one that is 300 to the side leans by about
        // 17 degrees.
        toScreen.rotate(-90 - (ray.pos - sun).getTheta());
        // At a scale of 0.5, a ray 1000 long is drawn 250 long.
        toScreen.scale(scale * ray.width, scale * ray.length);
        picture.map->blitAlphaQuadFxFMat(cell.x1, cell.y1, cell.x2, cell.y2, toScreen, -0.5f, 0,
                                         0.5f, 0, 0.5f, 1, -0.5f, 1, 1, 1, 1,
                                         ray.opacity * layer.alphaFactor * opacity);
    });
}
