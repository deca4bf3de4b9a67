/*
 * Keeps a set of drifting specks around the camera for one layer of a pool. The constructor fixes
 * their number and scale from the pool's settings; each update revives the inactive ones, moves
 * them all and fades them near a reference line. Positions are relative to the camera's centre, so
 * draw adds the centre kept by the last update.
 */
#include "effects/water/WaterDebrisEngine.h"

#include "core/math/RandomNumbers.h"
#include "effects/water/WavePool.h"

using BGUI::randomDouble;
using BGUI::Vector2d;

namespace {

struct DebrisLayer {
    double spacing; // between specks, in world units
    double parallax;
    float alphaFactor;
    float sizeScale;
    double lineOffsetY; // from the reference line down to where specks begin to show
};

// The rows must stay in the order of Depth, whose value is the index.
const DebrisLayer& layerAt(WaterDebrisEngine::Depth depth)
{
    static constexpr DebrisLayer layers[] = {
        {150, 0.5, 0.15f, 0.75f, 0},
        {200, 1, 0.25f, 1, 20},
        {300, 2, 0.15f, 2, 20},
    };
    return layers[static_cast<int>(depth)];
}

void renew(WaterDebris& speck, const DebrisLayer& layer, const WorldBox& window, bool initialising)
{
    speck.start(4, 8, initialising);
    const double speed = randomDouble(10, 40);
    speck.vel.setPolar(speed, randomDouble(0, 360));
    speck.pos = {randomDouble(window.left, window.right), randomDouble(window.top, window.bottom)};
    speck.size = BGUI::randomFloat(10, 15);

    // One random value ties speed to size: in the near layer, 0.5 gives a parallax of 1 instead of
    // 2 and about 0.71 of the size.
    const double nearness = randomDouble(0.5, 1);
    speck.parallax = layer.parallax * nearness;
    speck.size *= static_cast<float>(std::sqrt(nearness));
}

int countSpecks(const WavePool& pool, double spacing)
{
    // A visible area of 1200 by 900 with a spacing of 200 gives 4.5 * 6 = 27 specks, 9 without
    // lotsOfDebris, and then 2 with two cameras. Rounding up keeps at least one speck in any area
    // that is not empty.
    double count = std::ceil(std::max(pool.getMaxVisibleWorldAndPoolHeight(), 0.0) / spacing *
                             (pool.getMaxVisibleWorldAndPoolWidth() / spacing));
    if (!pool.getSettings().lotsOfDebris)
        count = std::ceil(count / 3);
    if (pool.getSettings().numCameras >= 2)
        count = std::ceil(count / 6);
    return Drifter::boundedCount(count);
}

}

WaterDebrisEngine::WaterDebrisEngine(const WavePool& pool, Depth depth)
    : ParticlePool(countSpecks(pool, layerAt(depth).spacing)),
      pool(pool),
      depth(depth),
      sizeScale(layerAt(depth).sizeScale * static_cast<float>(pool.getSettings().debrisScale))
{
    // Where there are fewer specks, they are larger.
    const WavePoolSettings& settings = pool.getSettings();
    // The factors multiply: a phone with two cameras and few specks gets 1.5 * 1.8 * 1.25 = 3.375
    // times the size.
    if (!settings.lotsOfDebris)
        sizeScale *= 1.5f;
    if (settings.numCameras >= 2)
        sizeScale *= 1.8f;
    if (settings.isPhone)
        sizeScale *= 1.25f;
}

void WaterDebrisEngine::update(const Vector2d& cameraCentre, double referenceY, bool initialising)
{
    constexpr float fadeTime = 1;
    constexpr double fadeDistance = 100;

    const DebrisLayer& layer = layerAt(depth);
    const WorldBox window = pool.getViewWindow(cameraCentre);
    const double lineY = layer.lineOffsetY + referenceY - cameraCentre.y;
    const Vector2d cameraMove = cameraCentre - lastCentre;
    lastCentre = cameraCentre;

    while (WaterDebris* const speck = popInactive()) {
        renew(*speck, layer, window, initialising);
        speck->size *= sizeScale;
        pushActive(speck);
    }

    changeEach([&](WaterDebris& speck) {
        if (!speck.fade(fadeTime))
            return;

        speck.vel += randomPush(30);
        // Subtracting the camera's move keeps a speck with parallax 1 at its place in the world,
        // apart from its own drift. With parallax 0.5, a camera move of 10 shifts it by only 5 on
        // the way back, so it seems farther away.
        speck.pos += (speck.vel * BGUI::Timer::dt - cameraMove) * speck.parallax;
        speck.pos = {Drifter::wrapped(speck.pos.x, window.left, window.right),
                     Drifter::wrapped(speck.pos.y, window.top, window.bottom)};
        // Zero at the line and above, full from 100 units below. With a reference of 1000, a
        // camera at 900 and an offset of 20, lineY is 120, and a speck at 170 gets half its
        // opacity.
        speck.opacity *=
            static_cast<float>(std::clamp((speck.pos.y - lineY) / fadeDistance, 0.0, 1.0));
    });
}

void WaterDebrisEngine::draw(const BGUI::Matrix2d& worldToScreen, float opacity) const
{
    BGUI::Matrix2d specksToScreen = worldToScreen;
    specksToScreen.translate(lastCentre);
    drawNormal(specksToScreen, opacity);
}

void WaterDebrisEngine::drawNormal(const BGUI::Matrix2d& specksToScreen, float opacity) const
{
    ParticlePool::draw(specksToScreen, layerAt(depth).alphaFactor * opacity);
}
