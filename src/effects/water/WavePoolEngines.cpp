/*
 * Moves sets of engines between an idle queue and a lent list. Only the unique_ptr moves, so the
 * pointer that a pool holds stays valid until the set is destroyed.
 */
#include "effects/water/WavePoolEngines.h"

LentEngines& WavePoolEngines::lend(const WavePool& pool)
{
    if (idle.empty())
        return *lent.emplace_back(std::make_unique<LentEngines>(&pool));

    LentEngines& engines = *lent.emplace_back(std::move(idle.front()));
    idle.pop_front();
    // takeBack leaves the old pool and its particles in the engines, so both are replaced here.
    const auto reuse = [&](auto& engine) {
        engine.setWavePool(&pool);
        engine.clearActive();
    };
    reuse(engines.water);
    reuse(engines.blood);
    reuse(engines.air);
    reuse(engines.speedDebris);
    return engines;
}

void WavePoolEngines::takeBack(LentEngines* engines)
{
    const auto found = std::ranges::find(lent, engines, &std::unique_ptr<LentEngines>::get);
    if (found == lent.end())
        return;
    idle.push_back(std::move(*found));
    lent.erase(found);
}
