/*
 * Owns the pools of a level and passes each question or effect to the right one. Level regions
 * become pool settings, and a pool is built from them at once. Queries about a point first choose
 * a pool by position, then ask that pool, with a fallback where there is none. Updates and drawing
 * passes go through the pools in the order they were added, and the visuals flag gives late pools
 * the same state as the others.
 */
#include "effects/water/WaveEngine.h"

#include "core/math/Geometry.h"
#include "effects/PlayView.h"
#include "effects/Swimmer.h"
#include "graphics/TransferLevelInfo.h"
#include "profile/Options.h"
#include "world/EntitySearcher.h"
#include "world/Level.h"
#include "world/elements/ElementWater.h"
#include "world/elements/LevelEntity.h"
#include "world/physics/LookAhead.h"

using BGUI::Matrix2d;
using BGUI::Vector2d;

namespace {

constexpr double defaultWaterLevel = 1000;

}

// The cast gives null both for a level without water and for another kind of LevelWater.
WaveEngine* waveEngineOf(const Level& level)
{
    return dynamic_cast<WaveEngine*>(level.getWaveEngine());
}

std::unique_ptr<LevelWater> WaveEngine::create()
{
    return std::make_unique<WaveEngine>();
}

// Gathers all that a pool needs from the region, the options and the level before the pool exists,
// because its constructor already sizes the columns and the debris from these values. Designated
// initialisers must keep the order in which WavePoolSettings declares its fields.
void WaveEngine::addElementWater(const ElementWater& region, Level& level)
{
    const Options& options = Options::instance();
    WavePoolSettings settings = {
        .topLeft = region.getWorldTopLeft(),
        .bottomRight = region.getWorldBottomRight(),
        .waterType = region.getWaterType(),
        .drawSkyBackground = region.getDrawSkyBackground(),
        .delayDrawBackground = region.getDelayDrawBackground(),
        .skyBottomOffsetY = region.getSkyBottomOffsetY(),
        .skyHeightWorld = region.getSkyHeightWorld(),
        .drawWaterBackground = region.getDrawWaterBackground(),
        .waterDepthWorld = region.getWaterDepthWorld(),
        .drawFrontWater = region.getDrawFrontWater(),
        .drawBackWater = region.getDrawBackWater(),
        .fadeEdges = region.getFadeEdges(),
        .waveSize = region.getWaveSize(),
        .debrisScale = region.getDebrisScale(),
        .lightRay1 = region.getLightRay1(),
        .lightRay2 = region.getLightRay2(),
        .debrisVisible = {region.getDebrisVisible(0), region.getDebrisVisible(1),
                          region.getDebrisVisible(2)},
        .screenWidth = options.getWidth(),
        .screenHeight = options.getHeight(),
        .levelWidth = level.edges.right - level.edges.left,
        .lotsOfDebris = options.getEffectLotsOfDebris(),
        .lotsOfLightRays = options.getEffectLotsOfLightRays(),
        .isPhone = Options::isIPodIPhone(),
    };
    // Without a play view, the zoom and the number of cameras keep the defaults of
    // WavePoolSettings.
    if (playView) {
        settings.maxZoomOut = playView->getMaxZoomOut();
        settings.numCameras = playView->getNumCameras();
    }
    addPool(settings, &level);
}

// The pools are held by pointer, so the returned reference stays valid when more pools are added.
// It ends with clearPools or with the engine.
WavePool& WaveEngine::addPool(const WavePoolSettings& settings, const Level* level)
{
    WavePool& pool = *pools.emplace_back(std::make_unique<WavePool>(settings, level));
    if (visualsActive)
        pool.activateVisuals();
    return pool;
}

void WaveEngine::activateVisuals()
{
    // The flag is for pools that addPool makes later. A pool that already has its engines keeps
    // them, so a repeated call changes nothing.
    visualsActive = true;
    for (const auto& pool : pools)
        pool->activateVisuals();
}

void WaveEngine::deactivateVisuals()
{
    visualsActive = false;
    for (const auto& pool : pools)
        pool->deactivateVisuals();
}

void WaveEngine::initialize(const Matrix2d& worldToScreen)
{
    // One line, from the first pool that draws back water, serves every pool here. In update, each
    // pool works out its own.
    const double farBackLine = getHorizonY(worldToScreen, {});
    for (const auto& pool : pools)
        pool->initialize(worldToScreen, farBackLine);
    setCameraCenterX(WavePool::getScreenCentre(worldToScreen).x);
}

void WaveEngine::update(const Matrix2d& worldToScreen, const Vector2d& cameraCentre)
{
    // Blood changes pools only after every pool has been updated. In a single loop, a drop handed
    // to a later pool could be updated twice in one step.
    for (const auto& pool : pools)
        pool->update(worldToScreen);
    for (const auto& pool : pools)
        if (BloodParticleEngine* const blood = pool->getBloodParticleEngine())
            handOverBlood(*blood);
    setCameraCenterX(cameraCentre.x);
}

// Empties the queue of drops that are leaving this pool. A drop whose position lies in no pool, or
// in one without visuals, is taken from the queue and lost.
void WaveEngine::handOverBlood(BloodParticleEngine& from)
{
    while (const std::optional<BloodParticle> drop = from.popNewPool()) {
        if (BloodParticleEngine* const to = getBloodParticleEngine(drop->pos))
            to->copyFromAnotherPool(*drop);
    }
}

void WaveEngine::setCameraCenterX(double x)
{
    for (const auto& pool : pools)
        pool->setCameraCenterX(x);
}

// World y grows downwards, so the smallest water level is the highest surface: of two pools at 800
// and 600 that both hold the point, the one at 600 wins. The comparison is strict, so the earlier
// pool wins a tie.
int WaveEngine::getInPool(const Vector2d& point) const
{
    int best = -1;
    for (int i = 0; i < std::ssize(pools); ++i)
        if (pools[i]->isPointInPool(point) &&
            (best < 0 || pools[i]->getWaterLevel() < pools[best]->getWaterLevel()))
            best = i;
    return best;
}

WavePool* WaveEngine::getPoolAt(const Vector2d& point) const
{
    const int index = getInPool(point);
    return index >= 0 ? pools[index].get() : nullptr;
}

// Ignores the waves, so the answer for a fixed point does not change from step to step. At y =
// 1050 it is 50 in a pool whose level is 1000, and also outside every pool.
double WaveEngine::getDistUnderwater(const Vector2d& point) const
{
    const WavePool* const pool = getPoolAt(point);
    return point.y - (pool ? pool->getWaterLevel() : defaultWaterLevel);
}

// Follows the waves inside a pool; outside, there are none, and the result equals that of
// getDistUnderwater.
double WaveEngine::getDistUnderwaterExact(const Vector2d& point) const
{
    const WavePool* const pool = getPoolAt(point);
    return pool ? pool->getDistUnderwater(point) : point.y - defaultWaterLevel;
}

BloodParticleEngine* WaveEngine::getBloodParticleEngine(const Vector2d& point) const
{
    const WavePool* const pool = getPoolAt(point);
    return pool ? pool->getBloodParticleEngine() : nullptr;
}

AirParticleEngine* WaveEngine::getAirParticleEngine(const Vector2d& point) const
{
    const WavePool* const pool = getPoolAt(point);
    return pool ? pool->getAirParticleEngine() : nullptr;
}

SpeedDebrisEngine* WaveEngine::getSpeedDebrisEngine(const Vector2d& point) const
{
    const WavePool* const pool = getPoolAt(point);
    return pool ? pool->getSpeedDebrisEngine() : nullptr;
}

void WaveEngine::splashPosition(const Vector2d& point, float strength, const Vector2d& velocity,
                                const Swimmer& entity)
{
    // The whole point chooses the pool, but only its x goes on, since the splash happens at the
    // surface. A point in no pool makes no splash.
    if (WavePool* const pool = getPoolAt(point))
        pool->splashPositionWithParticles(point.x, strength, velocity, entity);
}

void WaveEngine::createSurfaceFoam(const Swimmer& entity)
{
    if (WavePool* const pool = getPoolAt(entity.getPos()))
        pool->createSurfaceFoam(entity);
}

// Tests each side ray of the look-ahead against the still surface of each pool and keeps the
// crossing nearest to the entity. The searcher must have an entity; one without a body gives no
// result.
std::optional<WaveEngine::Crossing>
WaveEngine::intersectFuture(const EntitySearcher& searcher, double seconds, double minimum) const
{
    if (!searcher.getEntity()->getB2Body())
        return std::nullopt;

    const LookAhead ahead(searcher, seconds, minimum);
    std::optional<Crossing> nearest;
    for (const LookAhead::Ray& ray : ahead.getSideRays()) {
        LookAhead::show(ray);
        for (const auto& pool : pools) {
            const double y = pool->getWaterLevel();
            Vector2d point;
            // The surface is a level segment between the pool's side edges, so a ray that passes
            // beside the pool does not count. The point is filled in by the call and read only
            // after a hit.
            const bool crosses = BGUI::lineSegmentIntersectPoint(
                ray.from.x, ray.from.y, ray.to.x, ray.to.y, pool->getTopLeft().x, y,
                pool->getBottomRight().x, y, point.x, point.y);
            // If crossings lie 40 and 25 units away, the one at 25 stays, whatever the order of
            // rays and pools.
            if (crosses && (!nearest || ahead.distanceTo(point) < ahead.distanceTo(nearest->point)))
                nearest = Crossing{point};
        }
    }
    if (nearest)
        LookAhead::showHit(nearest->point, nearest->normal);
    return nearest;
}

// The order of the pools decides here, not their height or their distance from the camera.
double WaveEngine::getHorizonY(const Matrix2d& worldToScreen,
                               const TransferLevelInfo& transfer) const
{
    for (const auto& pool : pools)
        if (pool->getDrawBackWater())
            return pool->getPosY5(pool->getCamDiff(worldToScreen, transfer));
    return 0;
}

// Each drawing pass covers one layer of all pools, so a caller can put other things between the
// layers. Within a pass, later pools are drawn after earlier ones.
void WaveEngine::drawSky(const SpriteToScreen& mapping, const TransferLevelInfo& transfer)
{
    for (const auto& pool : pools)
        pool->drawSky(mapping, transfer);
}

void WaveEngine::drawFarBack(const SpriteToScreen& mapping, const TransferLevelInfo& transfer)
{
    for (const auto& pool : pools)
        pool->drawFarBack(mapping, transfer);
}

void WaveEngine::drawBack(const SpriteToScreen& mapping, const TransferLevelInfo& transfer)
{
    for (const auto& pool : pools)
        pool->drawBack(mapping, transfer);
}

void WaveEngine::drawParticles(const SpriteToScreen& mapping)
{
    for (const auto& pool : pools)
        pool->drawParticles(mapping);
}

void WaveEngine::drawFront(const SpriteToScreen& mapping, const TransferLevelInfo& transfer)
{
    for (const auto& pool : pools)
        pool->drawFront(mapping, transfer);
}

void WaveEngine::testChangeWaterTextureSize(double factor)
{
    for (const auto& pool : pools)
        pool->testChangeWaterTextureSize(factor);
}
