#pragma once

#include "effects/water/WavePool.h"
#include "world/LevelWater.h"

#include <memory>
#include <optional>
#include <vector>

class EntitySearcher;

// The water of one sub-level: its pools, in the order of the level's file. Entities ask it about the
// water at a point. When a sub-level becomes current, the play window calls activateVisuals and
// initialize, and from then on update once a step.
class WaveEngine final : public LevelWater {
public:
    static std::unique_ptr<LevelWater> create(); // for levelServices.createWater

    void addElementWater(const ElementWater& region, Level& level) override;
    WavePool& addPool(const WavePoolSettings& settings, const Level* level = nullptr);
    void clearPools() override { pools.clear(); }

    // Pools have particles only between these two calls, including pools added in between.
    void activateVisuals();
    void deactivateVisuals() override;

    void initialize(const BGUI::Matrix2d& worldToScreen);
    void update(const BGUI::Matrix2d& worldToScreen, const BGUI::Vector2d& cameraCentre);
    void setCameraCenterX(double x);

    // A pool also holds the sky above it. Of several pools, the one with the highest surface wins.
    int getInPool(const BGUI::Vector2d& point) const;       // an index, or -1 for none
    WavePool* getPoolAt(const BGUI::Vector2d& point) const; // or null

    // The depth below the still surface and below the waves; negative in the air. Outside every pool
    // the surface lies at y = 1000.
    double getDistUnderwater(const BGUI::Vector2d& point) const;
    double getDistUnderwaterExact(const BGUI::Vector2d& point) const;
    bool isUnderwater(const BGUI::Vector2d& point) const { return getDistUnderwater(point) > 0; }

    // Null outside every pool and while the visuals are inactive.
    BloodParticleEngine* getBloodParticleEngine(const BGUI::Vector2d& point) const;
    AirParticleEngine* getAirParticleEngine(const BGUI::Vector2d& point) const;
    SpeedDebrisEngine* getSpeedDebrisEngine(const BGUI::Vector2d& point) const;

    // The strength is positive for an entity that goes in and negative for one that comes out.
    void splashPosition(const BGUI::Vector2d& point, float strength, const BGUI::Vector2d& velocity,
                        const Swimmer& entity);
    void createSurfaceFoam(const Swimmer& entity);

    // Returns where the searcher's entity will first cross a still surface within about that time,
    // looking at least `minimum` units ahead.
    struct Crossing {
        BGUI::Vector2d point;
        BGUI::Vector2d normal = {0, -1};
    };
    std::optional<Crossing> intersectFuture(const EntitySearcher& searcher, double seconds,
                                            double minimum) const;

    // The far-back line of the first pool that draws back water; 0 if none does.
    double getHorizonY(const BGUI::Matrix2d& worldToScreen,
                       const TransferLevelInfo& transfer) const override;

    void drawSky(const SpriteToScreen& mapping, const TransferLevelInfo& transfer) override;
    void drawFarBack(const SpriteToScreen& mapping, const TransferLevelInfo& transfer) override;
    void drawBack(const SpriteToScreen& mapping, const TransferLevelInfo& transfer) override;
    void drawParticles(const SpriteToScreen& mapping) override;
    void drawFront(const SpriteToScreen& mapping, const TransferLevelInfo& transfer) override;

    void testChangeWaterTextureSize(double factor); // for developers

private:
    void handOverBlood(BloodParticleEngine& from);

    std::vector<std::unique_ptr<WavePool>> pools;
    bool visualsActive = false;
};

// The one way from a level to its water. Returns null if the level was made without real water, as
// in tools and in some tests.
WaveEngine* waveEngineOf(const Level& level);
