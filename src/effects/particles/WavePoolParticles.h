#pragma once

#include "effects/particles/ParticlePool.h"

class WavePool;

// An engine whose particles live in one body of water. WavePoolEngines lends it to one pool after
// another.
template <class P>
class WavePoolParticles : public ParticlePool<P> {
public:
    WavePoolParticles(const WavePool* pool, int capacity) : ParticlePool<P>(capacity), pool(pool) {}

    void setWavePool(const WavePool* newPool)
    {
        pool = newPool;
        this->forgetPictures();
    }
    const WavePool* getWavePool() const { return pool; }

    void update()
    {
        this->changeEach([this](P& particle) { particle.update(*pool); });
    }

private:
    const WavePool* pool;
};
