#pragma once

#include "core/Singleton.h"
#include "effects/particles/AirParticle.h"
#include "effects/particles/BloodParticleEngine.h"
#include "effects/particles/SpeedDebris.h"
#include "effects/particles/WaterParticle.h"

#include <deque>
#include <memory>
#include <vector>

// The four particle engines that a pool borrows together while its visuals are active.
struct LentEngines {
    explicit LentEngines(const WavePool* pool)
        : water(pool, 2000),
          blood(pool, 500),
          air(pool, 1000),
          speedDebris(pool, 200)
    {}

    WaterParticleEngine water;
    BloodParticleEngine blood;
    AirParticleEngine air;
    SpeedDebrisEngine speedDebris;
};

// Owns the particle engines of all pools and lends them out, so that one level after another uses
// the same thousands of particles. Delete it after the last level.
class WavePoolEngines : public BGUI::Singleton<WavePoolEngines> {
public:
    LentEngines& lend(const WavePool& pool); // without active particles
    void takeBack(LentEngines* engines);     // does nothing unless they are lent

private:
    friend class BGUI::Singleton<WavePoolEngines>;
    WavePoolEngines() = default;
    ~WavePoolEngines() = default;

    std::deque<std::unique_ptr<LentEngines>> idle; // first in, first out
    std::vector<std::unique_ptr<LentEngines>> lent;
};
