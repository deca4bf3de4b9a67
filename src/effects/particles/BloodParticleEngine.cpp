#include "effects/particles/BloodParticleEngine.h"

#include "profile/Options.h"

BloodParticleEngine::BloodParticleEngine(const WavePool* pool, int capacity)
    : WavePoolParticles(pool, capacity)
{
    leaving.reserve(std::max(capacity, 0));
}

BloodParticle* BloodParticleEngine::popInactive()
{
    BloodParticle* const particle = WavePoolParticles::popInactive();
    if (particle)
        particle->pool = getWavePool();
    return particle;
}

void BloodParticleEngine::update()
{
    leaving.clear();
    changeEach([this](BloodParticle& particle) {
        particle.update();
        if (particle.leftPool)
            leaving.push_back(particle);
    });
}

void BloodParticleEngine::draw(const BGUI::Matrix2d& worldToScreen, float opacity) const
{
    if (Options::instance().isBloodOn())
        WavePoolParticles::draw(worldToScreen, opacity);
}

std::optional<BloodParticle> BloodParticleEngine::popNewPool()
{
    if (leaving.empty())
        return std::nullopt;
    const BloodParticle particle = leaving.back();
    leaving.pop_back();
    return particle;
}
