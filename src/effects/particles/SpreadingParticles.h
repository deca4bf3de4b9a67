#pragma once

#include "effects/particles/WavePoolParticles.h"

#include <optional>

// The engine for a kind of SpreadingParticle in one pool. Particles that fly out of the pool wait
// for the engine's owner, who hands them to the pool that they have reached.
template <class P>
class SpreadingParticles : public WavePoolParticles<P> {
public:
    SpreadingParticles(const WavePool* pool, int capacity) : WavePoolParticles<P>(pool, capacity)
    {
        leaving.reserve(std::max(capacity, 0));
    }

    void update()
    {
        leaving.clear();
        this->changeEach([this](P& particle) {
            particle.update();
            if (particle.leftPool)
                leaving.push_back(particle);
        });
    }

    // Returns null when all are in use.
    P* popInactive()
    {
        P* const particle = WavePoolParticles<P>::popInactive();
        if (particle)
            particle->pool = this->getWavePool();
        return particle;
    }

    // Removes and returns one of the particles that left the pool in the last update.
    std::optional<P> popNewPool()
    {
        if (leaving.empty())
            return std::nullopt;
        const P particle = leaving.back();
        leaving.pop_back();
        return particle;
    }

    // Lets such a particle go on with its life in this pool, if there is space for it.
    void copyFromAnotherPool(const P& other)
    {
        P* const particle = popInactive();
        if (!particle)
            return;
        *particle = other;
        particle->pool = this->getWavePool();
        particle->finished = particle->leftPool = false;
        this->pushActive(particle);
    }

private:
    std::vector<P> leaving;
};
