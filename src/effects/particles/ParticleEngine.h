#pragma once

#include "effects/particles/Particle.h"
#include "effects/particles/ParticlePool.h"

class SpriteToScreen;
struct lua_State;

// The general particles. The window manager has two engines that draw in screen pixels, and the play
// window has two that draw in the level. When all particles are in use, the oldest one gives way.
class ParticleEngine : public ParticlePool<Particle> {
public:
    // The flag only tells the two engines of an owner apart: drawing reads each particle's own.
    explicit ParticleEngine(int capacity, bool additive = false)
        : ParticlePool(capacity),
          additive(additive)
    {}

    bool isAdditive() const { return additive; }

    void update();
    void draw(const SpriteToScreen* mapping) const; // null draws in screen pixels
    void convertOldToCurrentLevel(const MultiLevel& levels);

    // Ready-made effects at x, y, for scripts, though no script function is bound to them. The cannon faces left if
    // its third argument is true.
    int luaCreateCannonParticles(lua_State* state);
    int luaCreateInventorExplosionParticles(lua_State* state);
    int luaCreateBuilding1ExplosionParticles(lua_State* state);

private:
    bool additive;
};
