#pragma once

#include "effects/particles/ParticleEngine.h"

// A group of flames or smoke clouds within a ready-made effect. Each particle draws its values from
// the ranges.
struct Puffs {
    enum Look { whiteSmoke, darkSmoke, fire };
    struct Range {
        float low;
        float high;
    };

    // Adds the particles. `place` is given each one's velocity and returns its position. The scale
    // multiplies sizes and speeds.
    template <class Place>
    void emit(ParticleEngine& engine, const Place& place, float scale = 1) const
    {
        for (int i = 0; i < count; ++i) {
            Particle* const puff = engine.popInactive();
            if (!puff)
                return;
            fillIn(*puff, scale);
            puff->pos = place(puff->vel);
            engine.pushActive(puff);
        }
    }

    void emitAt(ParticleEngine& engine, const BGUI::Vector2d& pos, float scale = 1) const
    {
        emit(engine, [&](const BGUI::Vector2d&) { return pos; }, scale);
    }

    void fillIn(Particle& puff, float scale) const;

    int count;
    Look look;
    Range size, alpha, lifetime, speed, direction;
    float fadeInTime = 0; // seconds; 0 shows it at once
    float mostSpin = 100; // degrees a second, either way
    ParticleType type = ParticleType::puff;
};
